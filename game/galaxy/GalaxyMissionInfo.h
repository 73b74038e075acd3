#pragma once

#include <optional>
#include <string>

#include "game/foundation/settings/MatchSettings.h"
#include "game/galaxy/GalaxyBattle.h"
#include "game/galaxy/GalaxyConfiguration.h"
#include "game/multiplayer/sessions/SessionProperties.h"
#include "game/online/maps/MapList.h"

/// What pages tell of a mission, in the player's language, and how it is played.
struct GalaxyMissionInfo {
    /// Of a map that isn't on this device, little is known until it is fetched.
    static GalaxyMissionInfo Of(const GalaxyMission& mission);
    /// The service says of an attack only what the game doesn't know.
    static GalaxyMissionInfo Of(const GalaxyBattle& battle);
    /// Of any players' map.
    static GalaxyMissionInfo Of(const wsMapInfo& map);

    GalaxyMission mission;
    std::string title, about;
    /// The name of a mode.
    std::string mode;
    /// An icon.
    std::string SignOfMode() const;
    /// What it can be played at, if that isn't for the player to choose.
    std::optional<MatchSettings::Difficulty> only;
    /// To play it for a planet. A players' map has to be on this device.
    SessionMap SessionFor(int planetId) const;
};
