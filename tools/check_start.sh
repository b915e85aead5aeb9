#!/usr/bin/env bash
# tools/check_start.sh BUILD_FOLDER
# Plays the game as a new player does, by mouse, with the real server and on a screen of its own, up to the first shot of
# the first duel. Fails when a step does not come about, either log has an error, or the server outlives the game.
set -euo pipefail
[ -n "${ON_OWN_SCREEN:-}" ] || ON_OWN_SCREEN=1 exec xvfb-run -a -s "-screen 0 540x960x24" "$0" "$@"

patience=${PATIENCE:-180} # seconds for one step, on a machine that may be busy
home=$(mktemp -d)
log=$home/brickvolley/logs/game.log
server=$home/brickvolley-server
XDG_DATA_HOME=$home XDG_CACHE_HOME=$home/cache ALSOFT_DRIVERS=null "$1/brickvolley" --size 540x960 &
game=$!
trap 'kill $game 2>/dev/null || true; rm -rf "$home"' EXIT

fail() {
    echo "$1" >&2
    tail -n 40 "$log" "$server/server.log" >&2
    exit 1
}

# await LOG_LINE [DEED...]: does the deed again and again until the game has logged that line.
await() {
    local line=$1 end=$((SECONDS + patience))
    shift
    until grep -qsF "$line" "$log"; do
        kill -0 $game 2>/dev/null || fail "The game ended before \"$line\"."
        [ $SECONDS -lt $end ] || fail "Waited in vain for \"$line\"."
        "$@"
        sleep 0.2
    done
}
# In pixels of the window, which fills the screen.
tap_guest_button() { xdotool mousemove 270 770 sleep 0.1 click 1; }
pull_slider() { xdotool mousemove 270 840 sleep 0.1 mousedown 1 sleep 0.3 mousemove 310 840 sleep 0.3 mouseup 1; }

await "title news initialized" # the last thing that a start asks for
await "TUTORIAL PVP started" tap_guest_button
await "COMPLETED: hand_over_slider"
await "COMPLETED: player_shoot_1" pull_slider # when the last ball is back

kill $game
wait $game || fail "The game did not end in order."
flock --timeout "$patience" "$server" true || fail "The server outlives its last player."
if grep "error: " "$log" "$server/server.log"; then fail "Errors were logged."; fi
echo "The game plays up to its first shot."
