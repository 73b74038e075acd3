# What ./play and ./test share: the packages they need, and the build. To be sourced, with $root set.

# Runs a command whose output is worth reading only when it fails.
Quietly() {
    local output
    output=$("$@" 2>&1) && return
    printf '%s\n' "$output" "Failed: $*" >&2
    return 1
}

# Installs what is missing of packages.txt. Asks no server when all is there.
InstallPackages() {
    local wanted=$root/tools/packages.txt installed missing
    # Fails when one is unknown, which is no failure here.
    installed=$(xargs dpkg-query --show --showformat '${db:Status-Status} ${Package}\n' <"$wanted" 2>/dev/null) || true
    missing=$(sed -n 's/^installed //p' <<<"$installed" |
        grep --invert-match --line-regexp --fixed-strings --file=- "$wanted") || return 0

    local run=(env DEBIAN_FRONTEND=noninteractive apt-get --yes --option DPkg::Lock::Timeout=600)
    echo "Installing" $missing
    if ((EUID != 0)); then
        if ! sudo --validate; then
            echo "Only root may install these packages, and no sudo lets you. Ask who looks after this computer." >&2
            return 1
        fi
        run=(sudo "${run[@]}")
    fi
    Quietly "${run[@]}" update
    Quietly "${run[@]}" install --no-install-recommends $missing
}

# Build PRESET [TARGET...]: says nothing while all is well, but shows its progress on a terminal.
Build() {
    local folder=$root/build/$1
    Configure "$1"
    shift
    cd "$folder"
    DropOldHeaders
    # Two at once would spoil each other's files.
    if [[ -t 1 ]]; then
        flock . ninja "$@"
        printf '\e[A\e[K'  # its last word is of no use any more
    else
        flock . ninja --quiet "$@" | sed '/^ninja: no work to do/d'
    fi
    cd "$OLDPWD"
}

# An updated package or compiler brings files with old dates. Ninja notices nothing, and then nothing can be compiled,
# because precompiled headers are refused once they don't fit. When a file came to this computer tells.
DropOldHeaders() {
    local headers oldest
    headers=$(find . -name '*.pch' -printf '%T@ %P\n' | sort --numeric-sort | cut -d ' ' -f 2-)
    [[ -n $headers ]] || return 0
    oldest=${headers%%$'\n'*}
    if { xargs --delimiter '\n' ninja -t deps <<<"$headers" | sed -n 's|^ *\(/usr/\)|\1|p'; readlink -f /usr/bin/clang++-19; } |
        # Not --quiet: that would end the search at its first find, which counts as a failure.
        sort --unique | xargs --delimiter '\n' sh -c 'find "$@" -cnewer "$0" 2>&1' "$oldest" | grep . >/dev/null; then
        xargs --delimiter '\n' rm <<<"$headers"
    fi
}

# Configure PRESET: brings the build files up to date, and with them the list of tests.
Configure() {
    local folder=$root/build/$1 fresh=()
    if [[ -n $(find "$root/build" ! -writable -print -quit 2>/dev/null) ]]; then
        echo "Not all in $root/build is yours, perhaps since a start with sudo. This gives it back to you:" >&2
        echo "    sudo chown --recursive $(id --user --name) ${root@Q}/build" >&2
        return 1
    fi
    # With one of these in their names, ninja can't tell which headers have changed.
    local unreadable=$'\'"\\&;*?<>|^`'
    if [[ $root == *["$unreadable"]* ]]; then
        echo "Each start builds all anew here, until the path of this folder has none of $unreadable in it: $root" >&2
    fi
    mkdir -p "$folder"
    # A folder that was moved, renamed or copied holds the paths of where it was.
    if [[ -e $folder/CMakeCache.txt ]] && ! grep --quiet --line-regexp --fixed-strings \
        "CMAKE_HOME_DIRECTORY:INTERNAL=$root" "$folder/CMakeCache.txt"; then
        fresh=(--fresh)
    elif [[ $folder/build.ninja -nt $root/CMakePresets.json ]]; then
        (cd "$folder" && Quietly flock . ninja build.ninja)
        return
    fi
    # CMake would write down the name of a link by which one came here.
    (cd "$root" && Quietly flock "$folder" cmake --preset "$1" "${fresh[@]}")
}
