# Sourced by run, test and bench: installs what is missing and builds. On a machine that has everything it takes a moment.
set -euo pipefail

packages=(
    clang-16 clang-format-16 libclang-rt-16-dev g++ cmake ninja-build ccache mold pkg-config
    libsdl2-dev libsdl2-image-dev libfreetype-dev libharfbuzz-dev libvorbis-dev
    libbox2d-dev libboost-dev libsimdjson-dev libpugixml-dev libzip-dev libcurl4-openssl-dev libssl-dev zlib1g-dev
    libzstd-dev libsqlite3-dev libfmt-dev libspdlog-dev libgtest-dev libgmock-dev libbenchmark-dev
    fonts-noto-cjk fonts-noto-color-emoji ca-certificates
)

install_packages() {
    local missing=()
    for package in "${packages[@]}"; do
        [[ $(dpkg-query -W -f '${db:Status-Status}' "$package" 2>/dev/null) == installed ]] || missing+=("$package")
    done
    ((${#missing[@]})) || return 0
    echo "installing: ${missing[*]}"
    local root=()
    ((EUID == 0)) || root=(sudo)
    "${root[@]}" apt-get -q update
    "${root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get -qq -o DPkg::Lock::Timeout=300 install \
        --no-install-recommends "${missing[@]}"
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

# build FOLDER CMAKE-OPTIONS -- TARGETS
build() {
    local folder=$1 options=()
    shift
    while [[ $1 != -- ]]; do options+=("$1"); shift; done
    shift
    if [[ ! -f $folder/build.ninja ]]; then
        echo "building $folder for the first time, which takes some minutes"
        cmake -S . -B "$folder" -G Ninja "${options[@]}" >/dev/null
    fi
    if [[ -t 1 ]]; then
        ninja -C "$folder" "$@"
    else
        ninja -C "$folder" "$@" | tell_progress
    fi
}

build_release() { build build/release -DCMAKE_BUILD_TYPE=Release -- "$@"; }
build_sanitized() { build build/sanitize -DCMAKE_BUILD_TYPE=Debug -DSANITIZE=ON -- "$@"; }
