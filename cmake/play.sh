#!/bin/sh
# Starts the installed game. The player's data is kept in a folder of their own, since the game's may be read-only.
set -e
game=$(dirname "$(readlink -f "$0")")
data=${XDG_DATA_HOME:-$HOME/.local/share}/drevan
mkdir -p "$data"
ln -sfn "$game/resources" "$data/resources"
[ -t 0 ] || exec 2> "$data/log.txt" # the game was started with a click, so there is no terminal for its messages
exec "$game/drevan" "$@" "$data"
