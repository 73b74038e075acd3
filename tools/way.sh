#!/usr/bin/env bash
# way.sh WAY SCRIPT [CONTROLLERS]: plays a script with a headset as somebody does who teleports, who sits and is
# left-handed, or who likes all that moves: content/scripts/ways has their settings. With other controllers than
# usual, such as htc/vive_controller, if they are named.
set -euo pipefail
shopt -s nullglob
root=$(dirname "$(dirname "$(readlink -f "$0")")")
way=$root/content/scripts/ways/$1
data=$(mktemp -d)
trap 'rm -r "$data"' EXIT
cp "$way/preferences.json" "$data"
cat "$way"/*.txt "$2" >"$data/script.txt"
"$root/play" --headless --script "$data/script.txt" --with "${3:-headset}" --data "$data"
