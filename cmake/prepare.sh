# Sourced by ./run and ./test: installs what packages.txt lists and the machine lacks, then builds. One at a time, however
# many were started.
# usage: [preset=NAME] [strict=ON] [also=PACKAGES] prepare [TARGET...]    strict: warnings are errors, from now on
prepare() {
  local preset=${preset:-dev} kept=${CCACHE_DIR:-${XDG_CACHE_HOME:-$HOME/.cache}/ccache}
  if ! mkdir -p build 2>/dev/null || [ ! -w build ]; then
    echo "The game is built in $PWD/build, which $(id -un) can't write to. Start it from a copy: cp -r '$PWD' ~" >&2
    return 1
  fi
  # Where nothing can be kept for the next build, this one does without.
  if ! mkdir -p "$kept" 2>/dev/null || [ ! -w "$kept" ]; then export CCACHE_DISABLE=1; fi
  {
    flock -n 9 || { echo "Another start is building: waiting for it." && flock 9; }
    install_packages 9>&- || return
    [ $# -gt 0 ] || return 0
    is_usable "build/$preset" || rm -rf "build/$preset"
    if [ ! -d "build/$preset" ] ||
      { [ "${strict-}" = ON ] && grep -qxF WALKMAP_STRICT:BOOL=OFF "build/$preset/CMakeCache.txt"; }; then
      cmake --preset "$preset" -DWALKMAP_STRICT="${strict:-OFF}" >/dev/null || return
    fi
    cmake --build --preset "$preset" --target "$@" || return
  } 9>build/lock
}

# Whether the folder of a build was finished, and made at this place by this compiler: the system may have been upgraded.
is_usable() {
  [ -f "$1/build.ninja" ] && grep -qxF "CMAKE_HOME_DIRECTORY:INTERNAL=$PWD" "$1/CMakeCache.txt" &&
    [ -z "$(grep -LF "\"$(clang++ -dumpversion)\"" "$1"/CMakeFiles/*/CMakeCXXCompiler.cmake)" ]
}

missing_packages() {
  local installed package
  installed=$(dpkg-query -W -f '${db:Status-Abbrev} ${Package}.\n' 2>/dev/null)
  for package in $(grep -v '^#' packages.txt) ${also-}; do
    [[ $installed = *"i  "$package.* ]] || echo "$package"  # a pattern, for what has its version in its name
  done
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
