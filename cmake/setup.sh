# Shared by ./play, ./test and ./serve: installs what they need on a Debian machine, and builds. Sourced, not run.

needed_packages=(g++ cmake ninja-build pkg-config libsdl2-dev libsdl2-image-dev
  libfreetype-dev libharfbuzz-dev libfontconfig-dev libcurl4-openssl-dev libpugixml-dev libmosquitto-dev)
test_packages=(libgtest-dev libbenchmark-dev libssl-dev mosquitto)

# install_packages PACKAGE...: quick when nothing is missing.
install_packages() {
  command -v dpkg-query >/dev/null || return 0  # not Debian: CMake names what is missing
  local missing=() package
  for package in "$@"; do
    dpkg-query -W -f='${Status}' "$package" 2>/dev/null | grep -q 'install ok installed' || missing+=("$package")
  done
  [ ${#missing[@]} -eq 0 ] && return 0
  local as_root=()
  if [ "$(id -u)" -ne 0 ]; then
    if ! command -v sudo >/dev/null || ! { sudo -n true 2>/dev/null || [ -t 0 ]; }; then
      echo "Please install these packages first: ${missing[*]}" >&2
      return 1
    fi
    as_root=(sudo)
  fi
  echo "Installing packages: ${missing[*]}"
  local log
  log=$(mktemp)
  if ! { "${as_root[@]}" apt-get update && "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive \
      apt-get install -y --no-install-recommends "${missing[@]}"; } >"$log" 2>&1; then
    tail -n 20 "$log" >&2
    rm -f "$log"
    echo "Could not install: ${missing[*]}" >&2
    return 1
  fi
  rm -f "$log"
}

# build PRESET [TARGET...]: configures where it must, then builds what changed. Whoever names targets only wants to play:
# then a new folder is made without the tests, which need more packages. The first one who wants everything adds them.
build() {
  local preset=$1 made_for log options=() target_options=()
  shift
  # Moved or copied with its project, a build folder would go on with the files of the old place.
  made_for=$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "build/$preset/CMakeCache.txt" 2>/dev/null || true)
  [ "$made_for" -ef . ] || rm -rf "build/$preset"
  if [ $# -gt 0 ]; then
    target_options=(--target "$@")
    [ -f "build/$preset/build.ninja" ] || options=(-DBUILD_TESTING=OFF)
  elif ! grep -qs '^BUILD_TESTING:BOOL=ON' "build/$preset/CMakeCache.txt" || [ ! -f "build/$preset/build.ninja" ]; then
    options=(-DBUILD_TESTING=ON)
  fi
  [ -z "${CI:-}" ] || options+=(-DWARNINGS_AS_ERRORS=ON)
  if [ ${#options[@]} -gt 0 ]; then
    log=$(mktemp)
    if ! cmake --preset "$preset" "${options[@]}" >"$log" 2>&1; then
      cat "$log" >&2
      rm -f "$log"
      return 1
    fi
    rm -f "$log"
    echo "Building ($preset); the first time takes a few minutes."
  fi
  cmake --build "build/$preset" "${target_options[@]}"
}
