# Sourced by ./run and ./test: installs what packages.txt lists and the machine lacks, then builds.
# usage: [preset=NAME] prepare TARGET...
prepare() {
  local missing
  missing=$(comm -23 <(grep -v '^#' packages.txt | sort) \
    <(dpkg-query -W -f '${db:Status-Abbrev} ${Package}\n' 2>/dev/null | sed -n 's/^ii *//p' | sort -u))
  if [ -n "$missing" ]; then
    echo "Installing" $missing
    local sudo=
    [ "$(id -u)" = 0 ] || sudo=sudo
    $sudo apt-get update -q >/dev/null
    # shellcheck disable=SC2086
    $sudo env DEBIAN_FRONTEND=noninteractive apt-get install -qy --no-install-recommends $missing >/dev/null
  fi
  local preset=${preset:-dev}
  [ -f "build/$preset/build.ninja" ] || cmake --preset "$preset" >/dev/null
  cmake --build --preset "$preset" --target "$@"
}
