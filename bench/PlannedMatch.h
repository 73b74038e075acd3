#pragma once

#include <functional>
#include <string>
#include <vector>

#include "bench/PlayedMatch.h"
#include "game/foundation/settings/AppSettings.h"

/// One match of a scripted player on a real level, in a process of its own.
struct PlannedMatch {
    /// Shares of shots that hit.
    static constexpr float UsualAim = 0.6f, GoodAim = 0.8f, PerfectAim = 1;
    /// In the place of a level: what players begin with in the editor.
    static constexpr const char* NewLand = "New map";

    /// A scene of the game, the id of a map, or `NewLand`.
    std::string level;
    AppSettings::Difficulty difficulty;
    Character character;
    int seed = 1;
    float aim = UsualAim;
    /// Seconds in which it only looks.
    float hesitation = 0;
    /// A friend of the same character joins before the match begins.
    bool isWithFriend = false;
    /// The template of a player's own waves, which are played there.
    std::string waves;

    /// The levels that are played together: the twelve of the campaign, in its order, and two more.
    static const std::vector<std::string>& Levels();
    static constexpr int MissionsOfCampaign = 12;

    /// Who plays, and how.
    std::string Player() const;

    /// Plays them, as many at a time as cores that this process may use (`taskset`), and prints how each
    /// went.
    static std::vector<PlayedMatch> PlayAll(const std::vector<PlannedMatch>& plans);
};
