#pragma once

#include <algorithm>
#include <string>

#include "engine/classes/ClassOf.h"
#include "engine/text/Date.h"
#include "game/foundation/settings/PlayerReward.h"
#include "game/galaxy/GalaxyConfiguration.h"

/// An attack on a planet, which players can fight off for a reward.
struct GalaxyBattle {
    std::string id;
    std::string mapId, sceneName, difficulty;
    /// As a `PlayerReward` has them.
    std::string rewardType;
    int rewardValue = 0;
    /// The key of a text.
    std::string name;
    int planetId = 0;
    /// Its level comes with the game.
    bool official = false;
    std::string mapTitle;
    /// The service doesn't tell that of the game's own levels: ask `GalaxyMissionInfo`.
    std::string gameMode;
    /// As `Date::Read` takes it.
    std::string ends;

    bool operator==(const GalaxyBattle&) const = default;

    GalaxyMission Mission() const { return {mapId, official, official ? sceneName : ""}; }
    PlayerReward Reward() const { return {rewardType, rewardValue}; }

    /// Long ago when `ends` is no date.
    Date End() const { return Date::Read(ends).value_or(Date()); }
    bool IsUnderWay() const { return End() > Date::Now(); }
    /// "01:58:12"
    std::string TimeLeft() const {
        const TimeSpan left = std::max(End() - Date::Now(), TimeSpan());
        return ClockText({left.Hours(), left.Minutes(), left.Seconds()});
    }

    static void Describe(ClassOf<GalaxyBattle>& it);
};
