# Shared by ./play and ./test: stops with one clear line, installs missing packages, builds.
set -euo pipefail
cd "$(dirname "${BASH_SOURCE[0]}")/.."

fail() {
  echo "$(basename "$0"): $*" >&2
  exit 1
}

missing_packages() {
  local wanted installed
  wanted=$(grep -v '^#' packages | sort -u)
  # shellcheck disable=SC2086
  installed=$(dpkg-query -W -f '${db:Status-Status} ${Package}\n' $wanted 2>/dev/null | sed -n 's/^installed //p' | sort -u)
  comm -23 <(grep . <<<"$wanted") <(grep . <<<"$installed") | xargs
}

# Runs a command as root: at once, by sudo without a word, or by sudo as it is when there's a person to ask.
as_root() {
  if [ "$(id -u)" = 0 ]; then
    "$@"
  elif sudo -n true 2>/dev/null || [ -t 0 ]; then
    sudo "$@"
  else
    return 1
  fi
}

install_packages() {
  local missing log
  command -v dpkg-query >/dev/null || fail "this needs Debian 12 or a system with its packages"
  missing=$(missing_packages)
  [ -n "$missing" ] || return 0
  if [ "$(id -u)" != 0 ]; then
    command -v sudo >/dev/null && as_root true || fail "packages are missing, and only root can install them: apt-get install $missing"
  fi
  echo "Installing packages: $missing"
  log=$(mktemp)
  as_root apt-get update >"$log" 2>&1 || true
  # shellcheck disable=SC2086
  if ! as_root env DEBIAN_FRONTEND=noninteractive apt-get install -y --no-install-recommends \
    -o DPkg::Lock::Timeout=300 $missing >>"$log" 2>&1 </dev/null; then
    fail "the packages can't be installed; is there a network? apt-get said: $(grep -m1 '^E:' "$log") (all of it: $log)"
  fi
  rm "$log"
}

# Whether a build folder was set up here. In a copy of a checkout it would go on building the original's sources.
is_set_up() {
  [ -f "$1/build.ninja" ] && [ "$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "$1/CMakeCache.txt")" -ef . ]
}

# After `sudo ./play` some or all of the build belongs to root, and nobody else can go on with it.
check_owner() {
  local place=.
  [ ! -d build ] || place=$(find build ! -user "$(id -u)" ! -writable -print -quit)
  [ -n "$place" ] && [ ! -w "$place" ] || return 0
  [ -w . ] || fail "this folder belongs to $(stat -c %U .), and nobody else can build in it"
  fail "what is built here belongs to $(stat -c %U "$place"); remove it first: sudo rm -r $(printf %q "$PWD/build")"
}

# build PRESET [TARGET]
build() {
  local folder=build/$1 cache
  check_owner
  # Who has no home has no place for a cache either.
  { cache=$(ccache --get-config cache_dir) && mkdir -p "$cache" && [ -w "$cache" ]; } 2>/dev/null ||
    export CCACHE_DISABLE=1
  is_set_up "$folder" || cmake --fresh --preset "$1" >/dev/null || fail "the build can't be set up"
  cmake --build "$folder" ${2:+--target "$2"} || fail "the build failed"
}
