#!/usr/bin/env bash
# Plays the same two minutes as built by each compiler at each optimisation, and fails when one ends differently. It
# builds the match eight times, so no test does it; run it after changes to how the simulation calculates.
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
[[ $(printf '%s\n' "${values[@]}" | sort -u | wc -l) == 1 ]] || { echo "They differ."; exit 1; }
