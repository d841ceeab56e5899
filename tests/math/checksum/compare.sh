#!/usr/bin/env bash
# Checks that the simulation's arithmetic gives the same bits with every compiler and all options. If the checksum has
# to change, this build is no longer compatible with stored replays and older clients.
set -euo pipefail
cd "$(dirname "$0")/../../.."
expected=1f6ddb31d7b920e0

work=$(mktemp -d)
trap 'rm -rf "$work"' EXIT
ccache=$(command -v ccache || true)

check() {
    local program sum
    program=$(mktemp -p "$work")
    $ccache "$@" -std=c++20 -Isrc -c tests/math/checksum/Checksum.cpp -o "$program.o"
    "$@" "$program.o" -lfmt -o "$program"
    sum=$("$program")
    [[ $sum == "$expected" ]] || { echo "$*: $sum instead of $expected"; return 1; }
}

builds=()
for compiler in g++ clang++; do
    for options in -O0 -O2 -O3 "-O1 -fsanitize=address,undefined -fno-sanitize-recover=undefined"; do
        check $compiler $options &
        builds+=($!)
    done
done
failed=0
for build in "${builds[@]}"; do wait "$build" || failed=1; done
exit $failed
