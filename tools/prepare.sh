# Sourced by run, test and bench: installs what is missing and builds. On a machine that has everything it takes a moment.
set -euo pipefail

packages=(  # and clang, which find_missing chooses
    g++ cmake ninja-build ccache mold pkg-config
    libsdl2-dev libsdl2-image-dev libfreetype-dev libharfbuzz-dev libvorbis-dev
    libbox2d-dev libboost-dev libsimdjson-dev libpugixml-dev libzip-dev libcurl4-openssl-dev libssl-dev zlib1g-dev
    libzstd-dev libsqlite3-dev libfmt-dev libspdlog-dev libgtest-dev libgmock-dev libbenchmark-dev
    fonts-noto-cjk fonts-noto-color-emoji ca-certificates
)

is_installed() { [[ $(dpkg-query -W -f '${db:Status-Status}' "$1" 2>/dev/null) == installed ]]; }
is_offered() { apt-cache show "$1" >/dev/null 2>&1; }

# first CHECK PACKAGES: prints the first of the packages that passes the check.
first() {
    local package
    for package in "${@:2}"; do
        if "$1" "$package"; then echo "$package"; return; fi
    done
    return 1
}

# Sets `missing` to the packages that are still to be installed.
find_missing() {
    local clang package
    clang=$(first is_installed clang-{16..29} || first is_offered clang-{16..29} || echo clang-16)
    local needed=("$clang" "libclang-rt-${clang#clang-}-dev" "${packages[@]}")
    [[ $clang != clang-16 ]] || needed+=(clang-format-16)  # for .ci/run; other versions format differently
    missing=()
    for package in "${needed[@]}"; do is_installed "$package" || missing+=("$package"); done
}

install_packages() {
    [[ ${INSTALL-} != no ]] || return 0
    local missing root=()
    find_missing
    ((${#missing[@]})) || return 0
    ((EUID == 0)) || root=(sudo)
    if ! can_install; then
        cat >&2 <<END
These packages are missing, and they can't all be installed from here:
    ${missing[*]}
These are their names in Debian 12. Install them yourself, or what takes their place on your system; a newer clang will do.
This command then builds with what it finds:
    INSTALL=no $0
END
        exit 1
    fi
    echo "installing: ${missing[*]}"
    "${root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get -qq -o DPkg::Lock::Timeout=300 install \
        --no-install-recommends "${missing[@]}"
}

# Renews the lists of packages and tells whether they offer all that is missing.
can_install() {
    type apt-get "${root[@]}" >/dev/null 2>&1 || return
    "${root[@]}" apt-get -q update
    find_missing
    apt-get -s install "${missing[@]}" >/dev/null 2>&1
}

# For a log in place of a terminal: a line for each twentieth of a build, and all that the compiler says.
tell_progress() {
    local line told=-1
    while IFS= read -r line; do
        if [[ $line =~ ^\[([0-9]+)/([0-9]+)\] ]]; then
            local part=$((20 * BASH_REMATCH[1] / BASH_REMATCH[2]))
            ((part != told)) || continue
            told=$part
        fi
        printf '%s\n' "$line"
    done
}

# After `sudo ./run` the build belongs to root, and one without sudo would fail halfway.
check_owner() {
    local owner
    owner=$(mkdir -p build && find build ! -writable -printf %u -quit 2>/dev/null || stat -c %U .)
    [[ $owner && $owner != "$(id -un)" ]] || return 0
    echo "Files in $PWD belong to $owner, so the game can't be built. To take them over:" >&2
    echo "    sudo chown -R $(id -un) ${PWD@Q}" >&2
    exit 1
}

# build FOLDER CMAKE-OPTIONS -- TARGETS
build() {
    local folder=$1 options=() sources
    check_owner
    shift
    while [[ $1 != -- ]]; do options+=("$1"); shift; done
    shift
    # In a project that was moved or copied, the build still knows the sources of the old place.
    sources=$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "$folder/CMakeCache.txt" 2>/dev/null || true)
    if [[ ! -f $folder/build.ninja || ! $sources -ef . ]]; then
        echo "building all of $folder, which takes some minutes"
        cmake --fresh -S . -B "$folder" -G Ninja "${options[@]}" >/dev/null
    fi
    if [[ -t 1 ]]; then
        ninja -C "$folder" "$@"
    else
        ninja -C "$folder" "$@" | tell_progress
    fi
}

build_release() { build build/release -DCMAKE_BUILD_TYPE=Release -- "$@"; }
build_debug() { build build/debug -DCMAKE_BUILD_TYPE=Debug -- "$@"; }
build_sanitized() { build build/sanitize -DCMAKE_BUILD_TYPE=Debug -DSANITIZE=ON -- "$@"; }
