#!/usr/bin/env bash
# Names the shipped sounds that neither code nor a scene plays. The two lists of all sounds don't count.
set -euo pipefail
cd "$(dirname "$0")/.."
ids=$(grep -oE '"Id": "[a-z0-9_]+' content/templates/SoundManager.json | cut -d'"' -f4 | sort)
played=$(grep -rhowF "$ids" game content/scenes content/templates --exclude=sound_id.h --exclude=SoundManager.json | sort -u)
! comm -23 <(echo "$ids") <(echo "$played") | sed 's/$/ is never played/' | grep .
