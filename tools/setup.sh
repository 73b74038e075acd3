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
    if ((EUID != 0)); then
        if ! command -v sudo >/dev/null; then
            echo "These packages are missing, and there is no sudo to install them:" $missing >&2
            return 1
        fi
        sudo --validate
        run=(sudo "${run[@]}")
    fi
    echo "Installing" $missing
    Quietly "${run[@]}" update
    Quietly "${run[@]}" install --no-install-recommends $missing
}

# Build PRESET [TARGET...]: says nothing while all is well, but shows its progress on a terminal.
Build() {
    local folder=$root/build/$1
    Configure "$1"
    shift
    cd "$folder"
    # Two at once would spoil each other's files.
    if [[ -t 1 ]]; then
        flock . ninja "$@"
        printf '\e[A\e[K'  # its last word is of no use any more
    else
        flock . ninja --quiet "$@" | sed '/^ninja: no work to do/d'
    fi
    cd "$OLDPWD"
}

# Configure PRESET: brings the build files up to date, and with them the list of tests.
Configure() {
    local folder=$root/build/$1
    mkdir -p "$folder"
    if [[ $folder/build.ninja -nt $root/CMakePresets.json ]]; then
        (cd "$folder" && Quietly flock . ninja build.ninja)
    else
        Quietly flock "$folder" cmake -S "$root" --preset "$1"
    fi
}
