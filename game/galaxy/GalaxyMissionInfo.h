#pragma once

#include <optional>
#include <string>

#include "game/foundation/settings/MatchSettings.h"
#include "game/galaxy/GalaxyConfiguration.h"
#include "game/online/maps/MapList.h"

/// What a planet's page tells of a mission, in the player's language.
struct GalaxyMissionInfo {
    /// Of a map that isn't on this device, little is known until it is fetched.
    static GalaxyMissionInfo Of(const GalaxyMission& mission);
    /// Of any players' map.
    static GalaxyMissionInfo Of(const wsMapInfo& map);

    GalaxyMission mission;
    std::string title, about;
    /// The name of a `GameType`.
    std::string mode;
    /// An icon.
    std::string SignOfMode() const;
    /// What it can be played at, if that isn't for the player to choose.
    std::optional<MatchSettings::Difficulty> only;
};
