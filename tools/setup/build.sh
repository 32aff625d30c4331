# What ./play and ./check share. They source this file from the repository's top folder.

# Installs what packages.txt names and this machine lacks, after one line that says what and why. What only tests need is
# installed --with-tests.
install_packages() {
    command -v dpkg-query >/dev/null || { echo "This is no Debian: tools/setup/packages.txt names what is needed."; return; }
    local list installed purpose packages package lacking why="" missing=() root=() log
    list=$(grep -v '^#' tools/setup/packages.txt)
    [ "${1:-}" = --with-tests ] || list=$(grep -v '^for tests:' <<<"$list")
    installed=$(dpkg-query -W -f ' ${db:Status-Status}:${Package} ' \
        $(sed 's/.*: //' <<<"$list") 2>/dev/null)
    while IFS=: read -r purpose packages; do
        lacking=""
        for package in $packages; do
            [[ $installed == *" installed:$package "* ]] || lacking+=" $package"
        done
        [ -z "$lacking" ] || why+="${why:+;}$lacking $purpose"
        missing+=($lacking)
    done <<<"$list"
    [ ${#missing[@]} -gt 0 ] || return 0

    echo "Installing$why."
    if [ "$(id -u)" != 0 ]; then
        command -v sudo >/dev/null || { echo "That needs root or sudo."; return 1; }
        root=(sudo)
    fi
    log=$(mktemp)
    if { "${root[@]}" apt-get update && "${root[@]}" env DEBIAN_FRONTEND=noninteractive \
        apt-get install -y --no-install-recommends "${missing[@]}"; } >"$log" 2>&1 </dev/null; then
        rm "$log"
        return 0
    fi
    tail -n 20 "$log"
    echo "The packages could not be installed; all that apt-get said is in $log."
    return 1
}

# Prints the names of all C++ sources, separated by zero bytes.
cpp_sources() { find src tools tests bench game/source \( -name '*.h' -o -name '*.cpp' \) -print0; }

# build PRESET TARGET...   is silent when all is up to date, and prints what the compiler said when it fails.
build() {
    local preset=$1 log=build/$1/build.log cache
    shift
    mkdir -p "build/$preset" 2>/dev/null
    [ -w "build/$preset" ] || { echo "Nothing can be built here: $PWD/build is write-protected."; return 1; }
    if [[ $PWD == *[][\"\$\;\#*?\\\<\>]* ]]; then
        echo "CMake cannot build in a folder whose path has one of the characters [ ] \" $ ; # * ? \\ < >, as $PWD does."
        return 1
    fi
    # After the clock was set back, there are files from the future. Ninja would take them for changed each time, or never.
    # All get one time, by which `own-scripts` knows an archive's files.
    if [ -n "$(find . -newermt '1 minute' -print -quit)" ]; then
        find . -newermt '1 minute' -exec touch -h -d now {} +
        rm -f build/*/.ninja_log # without it Ninja builds all anew, most of it from ccache
    fi
    # In a copied or moved repository they would go on building the files of the old one.
    for cache in build/*/CMakeCache.txt; do
        [ "$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "$cache" 2>/dev/null)" -ef . ] ||
            rm -f "$cache" "${cache%/*}/build.ninja"
    done
    if [ ! -f "build/$preset/build.ninja" ]; then
        cmake --fresh --preset "$preset" >"$log" 2>&1 || { cat "$log"; return 1; }
    fi
    cmake --build "build/$preset" --target "$@" 2>&1 | tee "$log" | show_progress "Building"
    [ "${PIPESTATUS[0]}" = 0 ] && return 0
    sed -n '/^FAILED\|Error\|error: /,$p' "$log" | grep -vE '^\[[0-9]+/[0-9]+\]' | head -n 40
    echo "The build failed; all that was said is in $log."
    return 1
}

# On a terminal, keeps one line that tells how far the reports "12/345 ..." have come that are read from standard input.
show_progress() {
    [ -t 1 ] || { cat >/dev/null; return; }
    awk -v doing="$1" '
        match($0, /[0-9]+\/[0-9]+/) && RSTART < 8 {
            printf "\r%s %s ", doing, substr($0, RSTART, RLENGTH); fflush(); shown = 1
        }
        END { if (shown) printf "\r%40s\r", "" }'
}
