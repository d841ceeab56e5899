#!/usr/bin/env bash
# Installs the packages of tools/packages.txt that this machine lacks. Prints nothing if it has all of them. Of packages
# separated by "|", one is enough: they have different names in different Debian releases.
set -euo pipefail
cd "$(dirname "$0")/.."

missing=()
while read -r line; do
    for package in ${line//|/}; do
        [[ "$(dpkg-query -W -f='${db:Status-Status}' "$package" 2>/dev/null || true)" == installed ]] && continue 2
    done
    missing+=("$line")
done < tools/packages.txt
[[ ${#missing[@]} -eq 0 ]] && exit 0

as_root=()
[[ $EUID -eq 0 ]] || as_root=(sudo)
echo "Installing: ${missing[*]}"
"${as_root[@]}" apt-get update -qq
"${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get satisfy -y -qq --no-install-recommends "${missing[@]}" > /dev/null
