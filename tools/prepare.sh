# Shared by ./run and ./test: installs missing packages, then builds. Says what it does only when it does it.

# removals COMMAND...: what apt-get would remove if it did that.
removals() {
    { apt-get -s "$@" 2>/dev/null || true; } | awk '/^(Remv|Purg) / { print $2 }' | sort
}

# install_packages LIST...: of their lines, each a dependency as apt writes it, those that no package here meets. What
# can't be installed may be here by another name or way, so only a build that fails tells of it.
install_packages() {
    local missing going keep=--no-remove root=
    # A package counts only when dpkg says that it is installed in full.
    missing=$({ dpkg-query -W -f '${db:Status-Status} ${Package}\n' 2>/dev/null || true; } | awk '
        FILENAME == "-" { if ($1 == "installed") has[$2]; next }
        /^#/ { next }
        { for (i = 1; i <= NF; ++i) if ($i in has) next; print }' - "$@" | paste -sd,)
    [ -n "$missing" ] || return 0
    advice="The build wants these, by whatever names they have here: $missing"
    command -v apt-get >/dev/null || return 0
    echo "Installing $missing"
    [ "$(id -u)" = 0 ] || root=sudo
    $root apt-get update -qq || true
    # What apt calls no longer required may make room: nobody chose it, and nothing that is here wants it.
    going=$(removals satisfy --no-install-recommends "$missing")
    if [ -n "$(comm -23 <(echo "$going") <(removals autoremove))" ]; then
        advice="Nothing was installed, because these packages are in the way and would have to go: ${going//$'\n'/ }
If you can do without them, let apt remove them, and then start again:
    ${root:+$root }apt-get satisfy --no-install-recommends '$missing'"
        return 0
    fi
    if [ -n "$going" ]; then
        keep=
        echo "Removing what is in the way and no longer required: ${going//$'\n'/ }"
    fi
    if $root env DEBIAN_FRONTEND=noninteractive \
        apt-get satisfy -y -qq $keep --no-install-recommends "$missing" >/dev/null; then
        advice=
        touch CMakeLists.txt # every build then looks for its libraries anew
    fi
}

# Of ninja's lines "[12/340] ..." one for each twentieth of the work; all others as they are.
thin_out_progress() {
    local line step told=0
    while IFS= read -r line; do
        if [[ $line =~ ^\[([0-9]+)/([0-9]+)\] ]]; then
            step=$((BASH_REMATCH[1] * 20 / BASH_REMATCH[2]))
            ((BASH_REMATCH[2] < 20 || step == told)) || echo "$((step * 5))%"
            told=$step
        elif [[ $line != "ninja: no work to do." ]]; then
            echo "$line"
        fi
    done
}

# build FOLDER [cmake options]
build() {
    local folder=$1 checkout
    shift
    # In a copied or moved checkout, the old build's files and links still lead to the first place.
    checkout=$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "$folder/CMakeCache.txt" 2>/dev/null || true)
    [ "$checkout" -ef . ] || rm -rf "$folder"
    if [ ! -f "$folder/build.ninja" ]; then
        echo "Configuring $folder"
        cmake -G Ninja -B "$folder" "$@" >"$folder.log" 2>&1 || {
            cat "$folder.log"
            echo "${advice:-}"
            return 1
        }
    fi
    echo "Building $folder"
    # One compiler may take 1.3 GB.
    local cores jobs
    cores=$(nproc)
    jobs=$(awk '/^MemAvailable/ { print int($2 / 1300000) + 1 }' /proc/meminfo)
    ((jobs < cores)) || jobs=$cores
    if [ -t 1 ]; then
        NINJA_STATUS='%p (%f of %t) ' cmake --build "$folder" -j "$jobs" # in one line that rewrites itself
    else
        NINJA_STATUS='[%f/%t] ' cmake --build "$folder" -j "$jobs" | thin_out_progress
    fi
}
