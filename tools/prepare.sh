# Shared by ./run and ./test: installs missing packages, then builds. Says what it does only when it does it.

install_packages() {
    local wanted missing
    wanted=$(grep -v '^#' packages.txt)
    # A package counts only when dpkg says that it is installed in full.
    missing=$(comm -23 <(sort <<<"$wanted") \
        <(dpkg-query -W -f '${Package} ${db:Status-Status}\n' 2>/dev/null | sed -n 's/ installed$//p' | sort))
    [ -n "$missing" ] || return 0
    echo "Installing" $missing
    local root=
    [ "$(id -u)" = 0 ] || root=sudo
    $root apt-get update -qq
    DEBIAN_FRONTEND=noninteractive $root apt-get install -y -qq --no-install-recommends $missing >/dev/null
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
    local folder=$1
    shift
    if [ ! -f "$folder/build.ninja" ]; then
        echo "Configuring $folder"
        cmake -G Ninja -B "$folder" "$@" >"$folder.log" 2>&1 || { cat "$folder.log"; return 1; }
    fi
    echo "Building $folder"
    if [ -t 1 ]; then
        NINJA_STATUS='%p (%f of %t) ' cmake --build "$folder" # in one line that rewrites itself
    else
        NINJA_STATUS='[%f/%t] ' cmake --build "$folder" | thin_out_progress
    fi
}
