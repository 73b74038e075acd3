# Reads the sources of the game and fails when one includes something from a higher floor (game/README.md) that
# tools/upward.txt doesn't list. That list may only shrink: it fails as well when an entry is of no use any more.

BEGIN {
    # From the ground up. What isn't named here stands beside the floors.
    split("foundation multiplayer/replication|actors interaction|player weapons units vehicles bots|" \
          "match multiplayer world online/service|command_ui menu editor effects online galaxy tutorials", floors, "|")
    for (height = 1; height in floors; ++height) {
        count = split(floors[height], names, " ")
        for (i = 1; i <= count; ++i)
            floor[names[i]] = height
    }
    # Where everybody may ask, from a .cpp.
    count = split("match/GameControllerBase match/WaveManager player/ZelvorPlayerController " \
                  "command_ui/hud/PlayerHUDController world/WorldBuilder editor/WorldEditor " \
                  "tutorials/OnBoardingManager menu/MainMenuController", names, " ")
    for (i = 1; i <= count; ++i)
        isHub["game/" names[i] ".h"] = 1
    while ((getline < "tools/upward.txt") > 0)
        isListed[$0] = 1
}

function HeightOf(path,    parts) {
    split(path, parts, "/")
    return floor[(parts[2] "/" parts[3]) in floor ? parts[2] "/" parts[3] : parts[2]]
}

FNR == 1 { height = HeightOf(FILENAME) }

/^#include "game\// {
    header = substr($2, 2, length($2) - 2)
    if (!height || HeightOf(header) <= height || (header in isHub && FILENAME ~ /\.cpp$/))
        next
    entry = FILENAME " " header
    if (entry in isListed) {
        delete isListed[entry]
    } else {
        print FILENAME " includes " header ", which stands on a higher floor. Raise an event for it, or ask a hub."
        failed = 1
    }
}

END {
    for (entry in isListed) {
        print "tools/upward.txt has a line that is of no use any more. Take it out: " entry
        failed = 1
    }
    exit failed
}
