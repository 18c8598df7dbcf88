# Sourced by ./run, ./test and ./bench: installs the Debian packages that are missing and builds what is asked for.
cd "$(dirname "${BASH_SOURCE[0]}")/.." || exit 1

libraries=(libprotobuf-dev libegl-dev libgles-dev libgl1-mesa-dri libegl1 libgles2)
build_packages=(cmake ninja-build ccache g++ protobuf-compiler libeigen3-dev libhalide14-0-dev liblensfun-data-v1
  openjdk-17-jdk-headless "${libraries[@]}")

# install PACKAGE[:ARCHITECTURE]...: quiet and quick when nothing is missing
install() {
  local missing=() package machine
  machine=$(dpkg --print-architecture)
  for package in "$@"; do
    dpkg-query -W -f='${db:Status-Status} ${Architecture}\n' "$package" 2>/dev/null |
      grep -qE "^installed (all|$machine|${package#*:})$" || missing+=("$package")
  done
  ((${#missing[@]})) || return 0
  local root=()
  if ((EUID)); then
    command -v sudo >/dev/null || { echo "Please install as root: apt-get install ${missing[*]}" >&2; exit 2; }
    root=(sudo)
  fi
  echo "Installing ${missing[*]}"
  local log
  log=$(mktemp)
  for package in "${missing[@]}"; do
    [[ $package != *:* ]] || "${root[@]}" dpkg --add-architecture "${package#*:}"
  done
  if ! { "${root[@]}" apt-get update &&
         "${root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y --no-install-recommends "${missing[@]}"
       } >"$log" 2>&1 </dev/null; then
    tail -n 20 "$log" >&2
    echo "These packages could not be installed: ${missing[*]}" >&2
    exit 2
  fi
  rm -f "$log"
  reconfigure=yes
}

# build PRESET TARGET...: one line of progress on a terminal, the compiler's words only when something fails
build() {
  local preset=$1 log=build/$1/build.log
  shift
  mkdir -p "build/$preset"
  if [[ -n ${reconfigure-} || ! -f build/$preset/build.ninja ]]; then
    cmake --preset "$preset" >"$log" 2>&1 || { cat "$log" >&2; exit 1; }
  fi
  local status
  if [[ -t 1 ]]; then
    ninja -C "build/$preset" "$@" 2>&1 | tee "$log" | while IFS= read -r line; do
      [[ $line == \[* ]] && printf '\r\e[KBuilding %.70s' "$line"
    done
    status=${PIPESTATUS[0]}
    printf '\r\e[K'
  else
    ninja -C "build/$preset" "$@" >"$log" 2>&1
    status=$?
  fi
  ((status == 0)) || { grep -v '^\[' "$log" >&2; exit 1; }
}
