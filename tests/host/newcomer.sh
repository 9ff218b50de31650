#!/usr/bin/env bash
# usage: newcomer.sh BUILD FOLDER
# Installs the library, then builds and runs the host that the README shows, and the smallest example in its place.
set -euo pipefail
repository=$(cd "$(dirname "$0")/../.." && pwd)
build=$1 host=$2

block() {
  awk -v start='```'"$1" '$0 == "```" { inside = 0 } inside { print } $0 == start { inside = 1 }' "$repository/README.md"
}

# usage: finds LINE, among what the host prints of the bracket.
finds() {
  cmake --build "$host/build"
  "$host/build/host" "$repository/examples/parts/bracket.step" | tee "$host/holes.txt"
  grep -q "$1" "$host/holes.txt"
}

rm -rf "$host"
mkdir -p "$host"
cmake --install "$build" --prefix "$host/installed" > "$host/install.log"
block cmake > "$host/CMakeLists.txt"
block cpp > "$host/host.cpp"
cmake -S "$host" -B "$host/build" -DCMAKE_PREFIX_PATH="$host/installed"
finds '^24 mm$'
cp "$repository/examples/holes.cpp" "$host/host.cpp"
finds '^through hole: 15 9$'
