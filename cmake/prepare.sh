# Sourced by ./run and ./test: installs what packages.txt lists and the machine lacks, then builds. One at a time, however
# many were started.
# usage: [preset=NAME] prepare TARGET...
prepare() {
  local preset=${preset:-dev} kept=${CCACHE_DIR:-${XDG_CACHE_HOME:-$HOME/.cache}/ccache}
  if ! mkdir -p build 2>/dev/null || [ ! -w build ]; then
    echo "The game is built in $PWD/build, which $(id -un) can't write to. Start it from a copy: cp -r $PWD ~" >&2
    return 1
  fi
  # Where nothing can be kept for the next build, this one does without.
  if ! mkdir -p "$kept" 2>/dev/null || [ ! -w "$kept" ]; then export CCACHE_DISABLE=1; fi
  {
    flock -n 9 || { echo "Another start is building: waiting for it." && flock 9; }
    install_packages 9>&- || return
    if [ ! -f "build/$preset/build.ninja" ] ||
      ! grep -qxF "CMAKE_HOME_DIRECTORY:INTERNAL=$PWD" "build/$preset/CMakeCache.txt"; then  # or it was moved
      cmake --fresh --preset "$preset" >/dev/null || return
    fi
    cmake --build --preset "$preset" --target "$@" || return
  } 9>build/lock
}

missing_packages() {
  comm -23 <(grep -v '^#' packages.txt | sort) \
    <(dpkg-query -W -f '${db:Status-Abbrev} ${Package}\n' 2>/dev/null | sed -n 's/^ii *//p' | sort -u)
}

install_packages() {
  local missing as_root=
  missing=$(missing_packages)
  [ -n "$missing" ] || return 0
  echo "Installing" $missing
  [ "$(id -u)" = 0 ] || as_root=sudo
  trap 'echo "Stopped. The next start installs what is still missing." >&2; exit 130' INT
  # shellcheck disable=SC2086
  $as_root apt-get update -q >/dev/null &&
    $as_root env DEBIAN_FRONTEND=noninteractive apt-get install -qy --no-install-recommends $missing >/dev/null || true
  trap - INT
  missing=$(missing_packages)
  [ -n "$missing" ] || return 0
  echo "That didn't work. Somebody who may install packages has to do it, with this line:" >&2
  echo "  apt-get install --no-install-recommends" $missing >&2
  return 1
}
