#!/usr/bin/env bash
# tour.sh SECONDS: writes a script for ./play, by which one game plays the first seconds of every level, and of
# every mode.
set -euo pipefail

cat <<'END'
until scene is MainMenu
first-start: press Accept
first-start: press Done
first-start: until scene is f0f2e17e-c61c-4277-a6c1-40ea7f5a2d8d
first-start: leave
END
while read -r mode level; do
    cat <<END
press "Custom game"
press Modes/$mode
press Cards/$level
press Right/Play
until scene is $level
until health > 0
wait 4
press Start
until state is GameInProgress
draw
patience $(($1 + 20))
fight until duration >= $1
patience 20
leave
END
done <<'END'
Defense DesertIntro
Protect DesertProtect
Defense Desert
Protect DesertProtectVuxo
Defense SnowCaves
Domination SnowHill
Protect SnowProtect
Protect SnowRescue
Domination ZephyrShield
Conquer PerovskiteMountains
Survival ZephyrTemple
Conquer ZephyrCore
CaptureTheFlag Quarry
DeathMatch Quarry
TeamDeathMatch Quarry
Supremacy Icefield
Conquer Frontier
Roguelite Derelict
END
