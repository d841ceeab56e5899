#!/bin/sh
# Starts the installed game. The player's data is kept in a folder of their own, since the game's may be read-only.
set -e
game=$(dirname "$(readlink -f "$0")")
data=${XDG_DATA_HOME:-$HOME/.local/share}/drevan
mkdir -p "$data"
ln -sfn "$game/resources" "$data/resources"
exec "$game/drevan" "$@" "$data"
