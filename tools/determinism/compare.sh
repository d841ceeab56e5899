#!/usr/bin/env bash
# Builds the match with each compiler at each optimisation level, plays the same two minutes with each build, and fails
# if any of them ends differently. Since this takes eight builds, it isn't one of the tests; run it after changing how
# the simulation calculates.
set -euo pipefail
cd "$(dirname "$0")/../.."
cmake --preset release > /dev/null
cmake --build --preset release --target content -- --quiet

values=()
for compiler in g++ clang++; do
    for level in O0 O1 O2 O3; do
        folder=build/determinism/$compiler-$level
        cmake -S . -B "$folder" -G Ninja -DCMAKE_BUILD_TYPE=Release -DCMAKE_UNITY_BUILD=ON \
            -DCMAKE_CXX_COMPILER="$compiler" -DCMAKE_CXX_FLAGS=-w -DCMAKE_CXX_FLAGS_RELEASE="-$level" > /dev/null
        cmake --build "$folder" --target determinism -- --quiet
        ln -sfn ../../release/PackagedAssets "$folder/PackagedAssets"
        values+=("$("$folder/tools/determinism/determinism")")
        echo "$compiler -$level: ${values[-1]}"
    done
done
[[ $(printf '%s\n' "${values[@]}" | sort -u | wc -l) == 1 ]] || { echo "The results differ."; exit 1; }
