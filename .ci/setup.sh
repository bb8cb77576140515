# What ./play and ./test share: packages that are missing, the build, a virtual screen. Quiet unless there is something to do.

need_package() {    # name, test that succeeds when it is there
    bash -c "$2" >/dev/null 2>&1 && return
    command -v apt-get >/dev/null || return 0       # another system: it may have the thing under another name
    echo "Installing $1 ..."
    local as=""
    [ "$(id -u)" = 0 ] || as=sudo
    { $as apt-get install -y -q --no-install-recommends "$1" \
        || { $as apt-get update -q && $as apt-get install -y -q --no-install-recommends "$1"; }; } >/dev/null 2>&1 \
        || { echo "Could not install $1. Please install it and try again." >&2; exit 1; }
}

build_if_older() {  # the program: built again only when a source is newer
    [ -x "$1" ] && [ -z "$(find "$root/src" "$root/Directory.Build.props" "$root/Directory.Packages.props" \
        \( -name bin -o -name obj \) -prune -o -type f -newer "$1" -print -quit)" ] && return
    echo "Building ..."
    dotnet build "$root/src/Desktop" -c Release -v q --nologo || exit 1
    touch "$1"
}

start_virtual_screen() {
    echo "No display: running on a virtual screen."
    local number
    exec {screen}< <(exec setsid Xvfb -displayfd 1 -screen 0 1280x720x24 -nolisten tcp 2>/dev/null)
    screen_pid=$!
    trap 'kill $screen_pid' EXIT
    read -r number <&"$screen"
    export DISPLAY=":$number"
}
