#pragma once

#include <optional>
#include <string>

#include "engine/rooms/RoomData.h"
#include "game/world/map/MapFolder.h"

/// What a listed room says about its session, fit for use. Strangers have written it: what is missing or of
/// the wrong kind has a default here, and texts are one short line.
struct ListedSession {
    explicit ListedSession(const ListedRoom& room);

    std::string level, mapUID, mapTitle;
    /// The nick of who has created it.
    std::string creator;
    // Usually names of a mode, a `Difficulty` and a `GameState`.
    std::string mode, difficulty, state;
    std::optional<int> planetId;
    /// Which one of the players' map its master plays, where it says so.
    std::optional<MapVersion> mapVersion;
    bool hasPassword;
    bool hasCoopMods;
    bool isFull;
};
