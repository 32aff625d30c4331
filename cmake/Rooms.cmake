# A room is one folder below src/ with its sub-folders; its files are linked into everything that names it.
#
#   add_room(engine NiObject.cpp ... )      in src/engine/CMakeLists.txt
#   room_files(engine NiBox.cpp ... )       in the CMakeLists.txt of a folder below it
#   add_tests(engine ROOMS platform engine FILES NiObjectTest.cpp ... )
#   add_tool(textdb ROOMS ... FILES ... )
#   add_content(data/RKL/Options.rkl FROM source/texts/Options.txt BY textdb build)

set(PROJECT_WARNINGS -Wall -Wextra -Wshadow -Wconversion -Wnon-virtual-dtor -Woverloaded-virtual -Werror)

function(add_room name)
  add_library(${name} OBJECT ${ARGN})
  target_include_directories(${name} PUBLIC ${CMAKE_SOURCE_DIR}/src)
  target_compile_options(${name} PRIVATE ${PROJECT_WARNINGS})
  set_property(GLOBAL APPEND PROPERTY ROOMS ${name})
endfunction()

function(room_files name)
  target_sources(${name} PRIVATE ${ARGN})
endfunction()

# Every test of room X is called X.Suite.Name, so `check X` runs them. Test files may use the same names: each is compiled
# by itself.
function(add_tests room)
  cmake_parse_arguments(PARSE_ARGV 1 T "" "" "ROOMS;FILES")
  add_executable(${room}-tests ${CMAKE_SOURCE_DIR}/tests/TestMain.cpp ${T_FILES})
  target_include_directories(${room}-tests PRIVATE ${CMAKE_SOURCE_DIR})
  target_compile_options(${room}-tests PRIVATE -Wall -Wextra -Werror)
  target_link_libraries(${room}-tests PRIVATE ${T_ROOMS} GTest::gtest)
  set_target_properties(${room}-tests PROPERTIES UNITY_BUILD OFF)
  gtest_discover_tests(${room}-tests TEST_PREFIX ${room}. DISCOVERY_MODE PRE_TEST PROPERTIES TIMEOUT 300
    ENVIRONMENT "SDL_VIDEODRIVER=offscreen")
endfunction()

function(add_tool name)
  cmake_parse_arguments(PARSE_ARGV 1 T "" "" "ROOMS;FILES")
  add_executable(${name} ${T_FILES})
  target_compile_options(${name} PRIVATE ${PROJECT_WARNINGS})
  target_link_libraries(${name} PRIVATE ${T_ROOMS})
endfunction()

# A file of game/ that is built from others there: by the command, which gets the sources and the file and runs in game/.
# The sanitizers' build takes the content as the test build left it. WITH names what else, when changed, makes it out of date.
# ALWAYS is for what is made in no time and seen on every screen: each build makes it, not only that of the content.
add_custom_target(content)
function(add_content file)
  cmake_parse_arguments(PARSE_ARGV 1 T "ALWAYS" "" "FROM;BY;WITH")
  if(SANITIZE)
    return()
  endif()
  set(game ${CMAKE_SOURCE_DIR}/game)
  cmake_path(GET file PARENT_PATH folder)
  list(TRANSFORM T_FROM PREPEND ${game}/ OUTPUT_VARIABLE sources)
  add_custom_command(OUTPUT ${game}/${file} DEPENDS ${sources} ${T_WITH} WORKING_DIRECTORY ${game} VERBATIM
    COMMAND ${CMAKE_COMMAND} -E make_directory ${folder}
    COMMAND ${T_BY} ${T_FROM} ${file})
  string(MAKE_C_IDENTIFIER content_${file} target)
  set(all "")
  if(T_ALWAYS)
    set(all ALL)
  endif()
  add_custom_target(${target} ${all} DEPENDS ${game}/${file})
  add_dependencies(content ${target})
endfunction()
