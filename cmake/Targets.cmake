# How the project's targets are declared. Sources are found by folder, so a new file needs no line anywhere.
#
#   add_subsystem(engine)                           in src/CMakeLists.txt: all of src/engine
#   add_tests(engine LINK platform engine)          in tests/engine/CMakeLists.txt: all of tests/engine
#   add_tool(textdb LINK ... FILES ...)
#   add_content(data/RKL/Options.rkl FROM source/texts/Options.txt BY textdb build)

set(PROJECT_WARNINGS -Wall -Wextra -Wshadow -Wconversion -Wnon-virtual-dtor -Woverloaded-virtual)

# One folder below src/ with its sub-folders, as an object library.
function(add_subsystem name)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/${name}/*.cpp)
  add_library(${name} OBJECT ${sources})
  target_include_directories(${name} PUBLIC ${CMAKE_SOURCE_DIR}/src)
  target_compile_options(${name} PRIVATE ${PROJECT_WARNINGS})
  set_property(GLOBAL APPEND PROPERTY SUBSYSTEMS ${name})

  # Unity builds compile up to ten files of one sub-folder together, so a new file leaves all other batches in the cache.
  set_target_properties(${name} PROPERTIES UNITY_BUILD_MODE GROUP)
  foreach(source ${sources})
    cmake_path(GET source PARENT_PATH folder)
    cmake_path(GET folder FILENAME folder)
    math(EXPR batch "(${seen_${folder}} + 0) / 10")
    math(EXPR seen_${folder} "${seen_${folder}} + 1")
    set_source_files_properties(${source} PROPERTIES UNITY_GROUP ${folder}${batch})
  endforeach()
endfunction()

# The *Test.cpp files of the current folder, and FILES besides. The tests are named <subject>.Suite.Name, so `./check
# <subject>` runs them. They are short and run before all scenarios, hence their high COST. Test files may use the same
# names: each is compiled by itself.
function(add_tests subject)
  cmake_parse_arguments(PARSE_ARGV 1 T "" "" "LINK;FILES")
  file(GLOB tests CONFIGURE_DEPENDS *Test.cpp)
  add_executable(${subject}-tests ${tests} ${T_FILES})
  target_include_directories(${subject}-tests PRIVATE ${CMAKE_SOURCE_DIR})
  target_compile_options(${subject}-tests PRIVATE -Wall -Wextra)
  target_link_libraries(${subject}-tests PRIVATE ${T_LINK} test-main gtest)
  set_target_properties(${subject}-tests PROPERTIES UNITY_BUILD OFF)
  gtest_discover_tests(${subject}-tests TEST_PREFIX ${subject}. DISCOVERY_MODE PRE_TEST DISCOVERY_TIMEOUT 60
    PROPERTIES TIMEOUT 300 COST 2000 ENVIRONMENT "SDL_VIDEODRIVER=offscreen")
endfunction()

function(add_tool name)
  cmake_parse_arguments(PARSE_ARGV 1 T "" "" "LINK;FILES")
  add_executable(${name} ${T_FILES})
  target_compile_options(${name} PRIVATE ${PROJECT_WARNINGS})
  target_link_libraries(${name} PRIVATE ${T_LINK})
endfunction()

# A file of game/ that is built from others there: by the command, which gets the sources and the file and runs in game/.
# WITH names what else, when changed, makes it out of date.
add_custom_target(content)
function(add_content file)
  cmake_parse_arguments(PARSE_ARGV 1 T "" "" "FROM;BY;WITH")
  set(game ${CMAKE_SOURCE_DIR}/game)
  list(TRANSFORM T_FROM PREPEND ${game}/ OUTPUT_VARIABLE sources)
  list(TRANSFORM T_WITH PREPEND ${CMAKE_CURRENT_SOURCE_DIR}/ REGEX "^[^/]")
  list(APPEND sources ${T_WITH})
  list(POP_FRONT T_BY tool)
  add_custom_command(OUTPUT ${game}/${file} DEPENDS ${sources} WORKING_DIRECTORY ${game} VERBATIM
    COMMAND ${CMAKE_SOURCE_DIR}/tools/setup/build-content ${file} ${sources}
      -- $<TARGET_FILE:${tool}> ${T_BY} ${T_FROM} ${file})
  string(MAKE_C_IDENTIFIER content_${file} target)
  add_custom_target(${target} DEPENDS ${game}/${file})
  add_dependencies(content ${target})
endfunction()
