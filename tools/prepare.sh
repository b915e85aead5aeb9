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

# build FOLDER [cmake options]
build() {
    local folder=$1
    shift
    if [ ! -f "$folder/build.ninja" ]; then
        echo "Configuring $folder"
        cmake -G Ninja -B "$folder" "$@" >"$folder.log" 2>&1 || { cat "$folder.log"; return 1; }
    fi
    echo "Building $folder"
    cmake --build "$folder" -- --quiet
}
