#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <vector>

#include "engine/data/Image.h"
#include "game/world/map/MapRecords.h"

struct ModeTraits;

// Maps come from strangers: this is the only way to their files, and to a record that may be built.
//
// There may be several copies of a map: the one in the player's data, another version beside it, and the one
// that comes with the game. Usually the first of them counts. A draft, which is one that somebody still works
// on, is always that first one, and what the web service has lies beside it.

/// Why a map can't be played. `what()` is the key of a text for the player.
class MapRefused : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;

    static constexpr const char *Missing = "MapIsMissing", *OtherVersion = "MapIsOtherVersion",
                                *Damaged = "MapIsDamaged", *TooLarge = "MapIsTooLarge";
    static constexpr const char *NoStarts = "MapLacksStarts", *NoBases = "MapLacksBases",
                                *NoAliens = "MapLacksAliens";
};

namespace MapLimits {

inline constexpr std::size_t RecordBytes = 8 << 20, PictureBytes = 32 << 20;
/// Of what lists and the map page show: thumbnails and minimaps.
inline constexpr std::size_t SmallPictureBytes = 512 << 10;
inline constexpr std::size_t Props = 2000, RoomObjects = 900, Points = 2000, Stages = 16;
inline constexpr int PictureSide = 2048;

}  // namespace MapLimits

/// In the folder of a map whose land has had other sizes: how it was, and where things stood. Only the editor
/// needs them, so the record doesn't name them, and the web service hasn't got them.
namespace OtherSizes {

inline constexpr const char *Ground = "other-sizes.ground", *Places = "other-sizes.places";
inline constexpr const char* Files[] = {Ground, Places};

}  // namespace OtherSizes

/// Which copy of a map is meant.
struct MapVersion {
    MapVersion(int number, std::string hash = "") : number(number), hash(std::move(hash)) {}
    /// Of a map that `ReadMap` or `FindMap` has returned.
    explicit MapVersion(const MapRecords::World& map);

    /// Its author counts it up.
    int number;
    /// Of the record. Without one, any with that number will do.
    std::string hash;

    bool IsThatOf(const MapRecords::World& map) const;
    bool operator==(const MapVersion&) const = default;
};

/// Of the copy that `ReadMap` has read last. None when it isn't there or either name is no plain one. Throws
/// `MapRefused` when it has more bytes.
std::optional<std::string> ReadMapFile(const std::string& uid, const std::string& name,
                                       std::size_t mostBytes);
/// Null when it isn't there. Throws `MapRefused` when it is damaged or too large.
std::shared_ptr<const Image> ReadMapPicture(const std::string& uid, const std::string& name);

/// With its `UID` set to that of its folder, and tamed. With a version, it is the copy that has it. Throws
/// `MapRefused`.
MapRecords::World ReadMap(const std::string& uid, const std::optional<MapVersion>& version = {});
/// None unless it is here and can be read.
std::optional<MapRecords::World> FindMap(const std::string& uid,
                                         const std::optional<MapVersion>& version = {});

/// The ids of those that were made here.
std::vector<std::string> OwnMaps();
/// "Kite Valley 2" after "Kite Valley", and then "Kite Valley 3"; or one that is so many further.
std::string NextTitle(const std::string& title, int step = 1);
/// With the next free number behind it if another of those than `uid` has that title: "Kite Valley 2".
std::string FreeTitle(const std::string& title, const std::string& uid = "");
/// It was made here, or comes with the game: nothing from elsewhere ever takes its place.
bool IsFixed(const std::string& uid);
void NoteOwnMap(const std::string& uid);
/// Others may have it by now, so the web service has to agree before it goes.
void NoteUploadedMap(const std::string& uid);
bool WasUploaded(const std::string& uid);
/// Whether the copy that `ReadMap` has read last is a draft: one of the player's own, or one that the master
/// of an editor has handed over. Others may get an older one.
bool IsDraft(const std::string& uid);
/// What others get of it, if that is here; else its draft.
std::optional<MapRecords::World> FindSharedMap(const std::string& uid);
/// The copy that `ReadMap` has read last is what the web service has. If somebody else's, it is a draft no
/// more; and an older one beside it has had its time.
void NoteShared(const std::string& uid);
/// Puts a copy from the web service in place in one step, as its files by their names; work for a side task.
/// It goes beside one that is fixed, and beside a draft. What came for a room stays only for a while, unless
/// the player has had that map before.
std::function<void(const std::map<std::string, std::string>& files)> PlaceForMap(const std::string& uid,
                                                                                 int version,
                                                                                 bool isForRoom = false);
/// The same for what the master of a room has handed over. What the web service had stays beside it.
std::function<void(const std::map<std::string, std::string>& files)> PlaceForDraft(const std::string& uid,
                                                                                   const MapVersion& version);
/// The same for a map that is made here. Files that it has and doesn't get anew stay.
std::function<void(const std::map<std::string, std::string>& files)> PlaceForOwnMap(const std::string& uid);
/// All that lies on this device, own ones too.
void DeleteMap(const std::string& uid);
/// The folders of the content with maps that can be played. Tests add theirs before any game runs.
std::vector<std::string>& MapFolders();
/// The ids of those that come with the game.
std::vector<std::string> MapsOfGame();
bool IsOfGame(const std::string& uid);
/// Whether the copy that `ReadMap` has read last is the game's, and not one that took its id.
bool ComesWithGame(const std::string& uid);
/// Brings its numbers within what can be built, cuts what menus show to length, and gives all room objects
/// names of their own. Throws `MapRefused` when one is no number, or when it has too much of anything.
void TameMap(MapRecords::World& map);
/// The same for one of its objects.
void TameActor(MapRecords::WorldActor& actor);

/// How many of its stages, from the first on, have a base.
std::size_t StagesWithBases(const MapRecords::World& map);
/// Throws `MapRefused` unless it has what that mode needs. The kinds are those of enemies that the game
/// knows.
void RequirePlayable(const MapRecords::World& map, const ModeTraits& mode,
                     const std::vector<std::string>& enemyKinds);
