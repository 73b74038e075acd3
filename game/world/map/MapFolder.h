#pragma once

#include <memory>
#include <optional>
#include <stdexcept>
#include <string>

#include "engine/data/Image.h"
#include "game/match/GameModes.h"
#include "game/world/map/MapRecords.h"

// Maps come from strangers: this is the only way to their files, and to a record that may be built.

/// Why a map can't be played. `what()` is the key of a text for the player.
class MapRefused : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;

    static constexpr const char *Missing = "MapIsMissing", *Damaged = "MapIsDamaged",
                                *TooLarge = "MapIsTooLarge";
    static constexpr const char *NoStarts = "MapLacksStarts", *NoBases = "MapLacksBases",
                                *NoAliens = "MapLacksAliens";
};

namespace MapLimits {

inline constexpr std::size_t RecordBytes = 8 << 20, PictureBytes = 32 << 20;
inline constexpr std::size_t Props = 2000, RoomObjects = 900, Points = 2000, Stages = 16;
inline constexpr int PictureSide = 2048;

}  // namespace MapLimits

/// From "<id>/<name>" in the player's data or, for the maps that come with the game, in `content/maps`. None
/// when it isn't there or either name is no plain one. Throws `MapRefused` when it has more bytes.
std::optional<std::string> ReadMapFile(const std::string& uid, const std::string& name,
                                       std::size_t mostBytes);
/// Null when it isn't there. Throws `MapRefused` when it is damaged or too large.
std::shared_ptr<const Image> ReadMapPicture(const std::string& uid, const std::string& name);

/// With its `UID` set to that of its folder, and tamed. Throws `MapRefused`.
MapRecords::World ReadMap(const std::string& uid);
/// Brings its numbers within what can be built, and gives all room objects names of their own. Throws
/// `MapRefused` when one is no number, or when it has too much of anything.
void TameMap(MapRecords::World& map);
/// The same for one of its objects.
void TameActor(MapRecords::WorldActor& actor);

/// How many of its stages, from the first on, have a base.
std::size_t StagesWithBases(const MapRecords::World& map);
/// Throws `MapRefused` unless it has what that mode needs. The kinds are those of enemies that the game
/// knows.
void RequirePlayable(const MapRecords::World& map, GameType mode, const std::vector<std::string>& enemyKinds);
