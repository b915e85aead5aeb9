#!/usr/bin/env bash
# tools/check_start.sh BUILD_FOLDER
# Starts the game as a new player does, with the real server and on a screen of its own. Fails unless the start
# finishes without an error in either log, and the server ends after the game.
set -euo pipefail
[ -n "${ON_OWN_SCREEN:-}" ] || ON_OWN_SCREEN=1 exec xvfb-run -a -s "-screen 0 600x1000x24" "$0" "$@"

home=$(mktemp -d)
log=$home/brickvolley/logs/game.log
server=$home/brickvolley-server
XDG_DATA_HOME=$home XDG_CACHE_HOME=$home/cache ALSOFT_DRIVERS=null "$1/brickvolley" &
game=$!
trap 'kill $game 2>/dev/null || true; rm -rf "$home"' EXIT

fail() {
    echo "$1" >&2
    tail -n 40 "$log" "$server/server.log" >&2
    exit 1
}

# The news are the last thing that a start asks for.
until grep -qs "title news initialized" "$log"; do
    kill -0 $game 2>/dev/null || fail "The game ended during its start."
    [ $SECONDS -lt 60 ] || fail "The game's start did not finish."
    sleep 0.2
done
kill $game
wait $game || fail "The game did not end in order."
flock --timeout 60 "$server" true || fail "The server outlives its last player."
if grep "error: " "$log" "$server/server.log"; then fail "The start logged errors."; fi
echo "The game starts."
