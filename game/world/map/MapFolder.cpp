/*
 * Finds the copies of a map on this device, reads their records, bounds what they contain and
 * decides where a new copy goes. Reading goes through `ReadAnyCopy`, which parses and tames a
 * record and notes in `copiesInUse` which copy it was. `ReadMapFile`, `IsDraft`, `ComesWithGame`
 * and `NoteShared` depend on that note, so a read has to come before them. The placing functions
 * choose their folder when they are called and return a function that does the writing later.
 * Small marker files in a folder tell drafts, own maps and copies fetched for a room apart.
 */
#include "game/world/map/MapFolder.h"

#include <sodium.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <filesystem>
#include <fstream>
#include <set>
#include <span>

#include "engine/Game.h"
#include "engine/PerGame.h"
#include "engine/content/Content.h"
#include "engine/data/DataFolder.h"
#include "engine/data/PendingFolder.h"
#include "engine/data/Records.h"
#include "engine/log/Log.h"
#include "engine/text/Hex.h"
#include "engine/text/NumberText.h"
#include "engine/text/Utf8.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/foundation/settings/Saved.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/foundation/utilities/SafeNames.h"
#include "game/world/map/MapSearch.h"
#include "game/world/map/OwnMaps.h"

namespace {

using World = MapRecords::World;
using WorldStage = MapRecords::WorldStage;

constexpr float FarthestPlace = 2000, SmallestScale = 0.01f, LargestScale = 50;
constexpr int LargestLand = 5;
/// Those of room objects travel to every player.
constexpr std::size_t LongestId = 64, LongestParams = 256;
/// Menus show these whole, and no line of them may take a frame to shape.
constexpr std::size_t LongestTitle = 100, LongestDescription = 1000, MostAllowed = 200;

void RefuseUnless(bool holds, const char* reason) {
    if (!holds)
        throw MapRefused(reason);
}

// Infinity and NaN are refused first, because NaN compares false with both bounds and would pass
// through `clamp` unchanged.
void Tame(float& number, float low, float high) {
    RefuseUnless(std::isfinite(number), MapRefused::Damaged);
    number = std::clamp(number, low, high);
}

void TamePlace(Vector3& position, Vector3& rotation) {
    for (float* way : {&position.x, &position.y, &position.z})
        Tame(*way, -FarthestPlace, FarthestPlace);
    // `fmod` of an infinite angle gives NaN, so this check has to come first. The remainder keeps
    // its sign: 725 becomes 5, and -370 becomes -10.
    RefuseUnless(rotation.IsFinite(), MapRefused::Damaged);
    rotation = {std::fmod(rotation.x, 360.0f), std::fmod(rotation.y, 360.0f), std::fmod(rotation.z, 360.0f)};
}

/// It may mirror. One that was never set leaves things as they are.
void TameScale(Vector3& scale) {
    // This has to happen before the axes are treated one by one, or an unset scale would end as
    // 0.01 on each of them. A single zero axis does end that way.
    if (scale == Vector3::Zero)
        scale = Vector3::One;
    for (float* way : {&scale.x, &scale.y, &scale.z}) {
        // The clamp limits the large end, and the next line lifts the small end without losing the
        // sign: -80 becomes -50, and -0.001 becomes -0.01.
        Tame(*way, -LargestScale, LargestScale);
        *way = std::copysign(std::max(std::abs(*way), SmallestScale), *way);
    }
}

/// They stay as many as they can be: an empty list would allow everything.
void TameAllowed(std::vector<std::string>& names) {
    // The minimum makes this shrink only; a plain `resize` to 200 would pad a shorter list with
    // empty names.
    names.resize(std::min(names.size(), MostAllowed));
    for (std::string& name : names)
        name = FirstCharacters(name, LongestId);
}

void TameRules(MapRecords::WorldGamePlayParameters& rules) {
    constexpr int Most = 1000000, FastestEscort = 20, MostNests = 20;
    // -1 passes for each of these. `extraInitialSpawners` is capped a second time below, so it
    // ends between -1 and 20.
    for (int* number :
         {&rules.playerHealth, &rules.initialMinerals, &rules.mineralRate, &rules.timeBetweenWaves,
          &rules.respawnTime, &rules.dropshipFrequency, &rules.respawnLimit, &rules.extraInitialSpawners,
          &rules.larvaSpawnTime, &rules.conquerCollectionRate, &rules.minAttackPeriodRange,
          &rules.maxAttackPeriodRange, &rules.payloadBombTimer, &rules.survivalExtractionTimer,
          &rules.escortCheckpointTime})
        *number = std::clamp(*number, -1, Most);
    rules.escortMinerSpeed = std::min(rules.escortMinerSpeed, FastestEscort);
    // A generated land looks for a place for each.
    rules.extraInitialSpawners = std::min(rules.extraInitialSpawners, MostNests);
    Tame(rules.maxSupply, 0, Most);
    Tame(rules.counterAttack, 0, 100);
    TameAllowed(rules.allowedUnits);
}

void TameEnvironment(MapRecords::WorldEnvironment& environment) {
    constexpr float Brightest = 8;
    environment.skyBoxName = FirstCharacters(environment.skyBoxName, LongestDescription);
    Tame(environment.fogDensity, 0, 1);
    Tame(environment.ambientIntensity, -1, Brightest);
    Tame(environment.sunLightIntensity, -1, Brightest);
    TameScale(environment.LandscapeScale);
}

// Changes the map as well as listing its points: attack groups without spawns are dropped. The
// pointers lead into the map's own lists, so they hold only until one of those lists grows or
// shrinks.
std::vector<MapRecords::WorldSpawnPoint*> PointsOfMap(World& map) {
    std::vector<MapRecords::WorldSpawnPoint*> points{&map.startPoint};
    const auto add = [&](std::vector<MapRecords::WorldSpawnPoint>& list) {
        for (MapRecords::WorldSpawnPoint& point : list)
            points.push_back(&point);
    };
    for (WorldStage& stage : map.stages) {
        for (auto* list : {&stage.PlayerSpawns, &stage.DropPoints, &stage.MinerWayPoints})
            add(*list);
        // Comes before pointers are taken into the groups that stay. `RequirePlayable` relies on
        // it too: after this, any group that is left has at least one spawn, so a list that isn't
        // empty means a lane.
        std::erase_if(stage.AttackGroups, [](const auto& group) { return group.EnemySpawns.empty(); });
        for (MapRecords::WorldAttackGroup& group : stage.AttackGroups)
            add(group.EnemySpawns);
    }
    return points;
}

/// The targets come first, so that they keep their ids.
std::vector<MapRecords::WorldActor*> RoomActorsOfMap(World& map) {
    // The order decides who keeps an id that occurs twice, since `TameMap` lets the first holder
    // keep it. All stages give their targets before any gives its mineral spots, then come the
    // path indicators, and the network actors are last.
    std::vector<MapRecords::WorldActor*> actors;
    for (const auto list : {&WorldStage::Targets, &WorldStage::MineralSpots, &WorldStage::PathIndicators})
        for (WorldStage& stage : map.stages)
            for (MapRecords::WorldActor& actor : stage.*list)
                actors.push_back(&actor);
    for (MapRecords::WorldActor& actor : map.networkActors)
        actors.push_back(&actor);
    return actors;
}

// Team 0 is the first side, and any other number counts as the second. Only the first stage
// matters here, and `front()` needs it to exist, so callers must check for an empty list
// beforehand.
bool HasStartsFor(const World& map, bool isFirstSide) {
    return std::ranges::any_of(map.stages.front().PlayerSpawns,
                               [&](const auto& point) { return (point.Team == 0) == isFirstSide; });
}

bool HasBaseOf(const World& map, int team) {
    return std::ranges::any_of(map.stages, [&](const WorldStage& stage) {
        return std::ranges::count(stage.Targets, team, &MapRecords::WorldActor::Team) > 0;
    });
}

constexpr const char* UploadedMapsPrefKey = "UploadedMaps";

std::vector<std::string> UploadedMaps() {
    std::vector<std::string> ids;
    Saved::Read(UploadedMapsPrefKey, ids);
    return ids;
}

// ---- Copies

/// Usual is in the player's data or, if it isn't there, with the game.
enum class Copy { Usual, Beside, OfGame };

// Written only by `ReadAnyCopy`, after a copy has passed every check; a refused read leaves the
// earlier entry. A map without an entry counts as `Usual`.
PerGame<std::map<std::string, Copy>> copiesInUse;

// The folders of a copy in the order in which they are searched. The first is also where
// `PlaceFor` writes. For `Usual` that is the player's data only if the id isn't one of the game's,
// so whoever places a copy there has to rule that out first.
std::vector<std::string> PathsOf(Copy copy, const std::string& uid) {
    const Game& game = *Game::Current();
    if (copy == Copy::Beside)
        return {game.files.PathOf(uid + BesideEnding)};
    std::vector<std::string> paths;
    for (const std::string& folder : MapFolders())
        paths.push_back(game.content.PathOf(folder + "/" + uid));
    if (copy == Copy::Usual && !IsOfGame(uid))
        paths.insert(paths.begin(), game.files.PathOf(uid));
    return paths;
}

Copy CopyInUse(const std::string& uid) {
    const auto known = copiesInUse->find(uid);
    return known == copiesInUse->end() ? Copy::Usual : known->second;
}

/// In the player's data.
std::string FolderOf(Copy copy, const std::string& uid) {
    return copy == Copy::Beside ? uid + BesideEnding : uid;
}

bool IsHandedOver(Copy copy, const std::string& uid) {
    return IsMapId(uid) && Game::Current()->files.Exists(FolderOf(copy, uid) + "/" + HandedOverMark);
}

// A file whose size can't be had counts as absent, while one that is there but can't be read whole
// is refused. The size is checked before memory is taken for it. An empty file gives an empty
// string, not none.
std::optional<std::string> ReadFileAt(const std::string& path, std::size_t mostBytes) {
    std::error_code error;
    const std::uintmax_t size = std::filesystem::file_size(path, error);
    if (error)
        return {};
    RefuseUnless(size <= mostBytes, MapRefused::TooLarge);
    std::string bytes(size, 0);
    RefuseUnless(bool(std::ifstream(path, std::ios::binary).read(bytes.data(), std::ssize(bytes))),
                 MapRefused::Damaged);
    return bytes;
}

std::optional<std::string> ReadFileOfCopy(Copy copy, const std::string& uid, const std::string& name,
                                          std::size_t mostBytes) {
    if (!MapFile(uid, name))
        return {};
    // Only an absent file leads on to the next folder; one that is too large or damaged throws and
    // ends the search. For `Usual`, a file that the player's folder lacks may thus come from the
    // game's content.
    for (const std::string& folder : PathsOf(copy, uid))
        if (std::optional<std::string> bytes = ReadFileAt(folder + "/" + name, mostBytes))
            return bytes;
    return {};
}

constexpr Copy AllCopies[] = {Copy::Usual, Copy::Beside, Copy::OfGame};

// Tries the copies in order and returns the first that fits. With version 3 wanted, 4 in `Usual`
// and 3 in `Beside`, the first is passed over and the second is returned and noted. Without a
// version, the first record found decides. A record that can't be parsed, or that `TameMap`
// refuses, throws at once, even if a later copy would be good.
World ReadAnyCopy(const std::string& uid, const std::optional<MapVersion>& version,
                  std::span<const Copy> copies = AllCopies) {
    const char* reason = MapRefused::Missing;
    for (const Copy copy : copies) {
        const std::optional<std::string> text =
            ReadFileOfCopy(copy, uid, uid + ".txt", MapLimits::RecordBytes);
        if (!text)
            continue;
        World map;
        try {
            map = World::LoadFromJSON(*text);
        } catch (const std::exception& error) {
            LogWarning(error.what());
            throw MapRefused(MapRefused::Damaged);
        }
        // From here on a record has been found, so if no copy fits, the player learns that the
        // version is wrong and not that the map is missing.
        reason = MapRefused::OtherVersion;
        // Checked before taming, so that an oversized copy of another version doesn't keep a later
        // one from being tried.
        if (version && map.version != version->number)
            continue;
        // The id and the taming have to come before the hash is compared, since a `MapVersion` is
        // made from a map that has been through both. Hashing the raw record could give another
        // value for the same map.
        map.UID = uid;
        TameMap(map);
        if (version && !version->IsThatOf(map))
            continue;
        (*copiesInUse)[uid] = copy;
        return map;
    }
    throw MapRefused(reason);
}

/// Of the record as the game understands it, so that another order of its keys changes nothing.
std::string HashOf(const World& map) {
    // The hash is 16 bytes long, so 32 hex digits. It covers the exact text that `ToJSON` writes,
    // so a change to that output changes the hash of maps that are otherwise the same, and peers
    // that differ in it won't agree on a version.
    const std::string text = World::ToJSON(map);
    std::string hash(crypto_generichash_BYTES_MIN, 0);
    crypto_generichash(reinterpret_cast<unsigned char*>(hash.data()), hash.size(),
                       reinterpret_cast<const unsigned char*>(text.data()), text.size(), nullptr, 0);
    return Hex(hash);
}

using Files = std::map<std::string, std::string>;

/// The player has it, and not only because a room wanted it.
bool IsOfPlayer(Copy copy, const std::string& uid) {
    const DataFolder& files = Game::Current()->files;
    const std::string folder = FolderOf(copy, uid) + "/";
    return files.Exists(folder + uid + ".txt") && !files.Exists(folder + ForRoomMark);
}

/// No mark comes from elsewhere.
std::function<void(const Files&)> PlaceFor(Copy copy, const std::string& uid,
                                           const std::vector<const char*>& marks = {}) {
    // The path is worked out now, so the returned function doesn't need the current game. Marks
    // among the incoming files are skipped, and only those that the caller asked for are written,
    // as empty files.
    return [path = PathsOf(copy, uid).front(), marks](const Files& files) {
        PendingFolder folder(path);
        for (const auto& [name, bytes] : files)
            if (name != OwnMapMark && name != HandedOverMark && name != ForRoomMark)
                folder.Write(name, bytes);
        for (const char* mark : marks)
            folder.Write(mark, "");
        folder.Finish();
    };
}

std::function<void(const Files&)> PlaceForRoom(Copy copy, const std::string& uid,
                                               std::vector<const char*> marks = {}) {
    // Asked before anything is written: a record that lies there without the mark is the player's,
    // and its successor stays unmarked too. With no record there, the copy counts as the room's.
    if (!IsOfPlayer(copy, uid))
        marks.push_back(ForRoomMark);
    return PlaceFor(copy, uid, marks);
}

}  // namespace

MapVersion::MapVersion(const World& map) : MapVersion(map.version, HashOf(map)) {}

bool MapVersion::IsThatOf(const World& map) const {
    // The number is compared first, so the record is only serialised and hashed when the number
    // fits and a hash was given.
    return number == map.version && (hash.empty() || hash == HashOf(map));
}

std::optional<std::string> ReadMapFile(const std::string& uid, const std::string& name,
                                       std::size_t mostBytes) {
    // Stays with the copy whose record was read, so that a picture never comes from another
    // version lying beside it.
    return ReadFileOfCopy(CopyInUse(uid), uid, name, mostBytes);
}

std::vector<std::string>& MapFolders() {
    // Shared by all games in the process, unlike `copiesInUse`. The order of the list is the order
    // of the search.
    static std::vector<std::string> folders{"maps"};
    return folders;
}

bool IsOfGame(const std::string& uid) {
    // Looks only in "maps", not in other folders that `MapFolders` may list, so a map from one of
    // those isn't fixed by this.
    return IsMapId(uid) && std::filesystem::exists(Game::Current()->content.PathOf("maps/" + uid));
}

bool ComesWithGame(const std::string& uid) {
    // For an id of the game, `PathsOf` leaves the player's folder out of `Usual`, so both `Usual`
    // and `OfGame` lead to the content. Only `Beside` can be a copy from elsewhere.
    return IsOfGame(uid) && CopyInUse(uid) != Copy::Beside;
}

std::shared_ptr<const Image> ReadMapPicture(const std::string& uid, const std::string& name) {
    // Stands outside the `try`, so that a refusal for size keeps its own reason. Only what
    // decoding throws is turned into `Damaged`.
    const std::optional<std::string> bytes = ReadMapFile(uid, name, MapLimits::PictureBytes);
    try {
        return bytes ? std::make_shared<Image>(
                           Image::DecodeAtMost(*bytes, uid + "/" + name, MapLimits::PictureSide))
                     : nullptr;
    } catch (const std::exception& error) {
        LogWarning(error.what());
        throw MapRefused(MapRefused::Damaged);
    }
}

World ReadMap(const std::string& uid, const std::optional<MapVersion>& version) {
    LogInfo("Loading world from " + uid);
    try {
        return ReadAnyCopy(uid, version);
    } catch (const MapRefused& refusal) {
        // Made a string so that the texts are compared; two plain `const char*` would compare
        // addresses.
        if (refusal.what() == std::string(MapRefused::Missing))
            LogWarning("World doesn't exist in the file path. Please download it before baking it.");
        throw;
    }
}

// A success changes the copy in use just as `ReadMap` does, so files read afterwards belong to the
// map found here.
std::optional<World> FindMap(const std::string& uid, const std::optional<MapVersion>& version) {
    try {
        return ReadAnyCopy(uid, version);
    } catch (const MapRefused&) {
        return std::nullopt;
    }
}

// The paths are gathered now, and the returned function touches neither the current game nor
// `copiesInUse`, so it can run elsewhere. It doesn't make its find the copy in use. The first
// record that exists decides: if it is damaged, the result is none, and later copies aren't tried.
std::function<std::optional<World>()> SearchForMap(const std::string& uid) {
    std::vector<std::string> records;
    if (IsMapId(uid))
        for (const Copy copy : AllCopies)
            for (const std::string& folder : PathsOf(copy, uid))
                records.push_back(folder + "/" + uid + ".txt");
    return [=]() -> std::optional<World> {
        try {
            for (const std::string& record : records)
                if (const std::optional<std::string> text = ReadFileAt(record, MapLimits::RecordBytes)) {
                    World map;
                    std::ignore = FromJson(map, *text, record);
                    map.UID = uid;
                    TameMap(map);
                    return map;
                }
        } catch (const std::exception&) {
            // Whoever opens it is told why.
        }
        return std::nullopt;
    };
}

std::string NextTitle(const std::string& title, int step) {
    constexpr int Highest = 1'000'000;
    const std::size_t end = title.rfind(' ');
    const int last = end == std::string::npos ? 0 : ReadInt(title.substr(end)).value_or(0);
    // A number counts only from 1 to 999999, which also keeps the sum small. "Kite Valley 2" with
    // step 1 gives "Kite Valley 3", and "Kite Valley" with step 3 gives "Kite Valley 4". "Kite
    // Valley 0" is taken as a title without a number and becomes "Kite Valley 0 2".
    const bool isNumbered = last > 0 && last < Highest;
    return title.substr(0, isNumbered ? end : title.size()) + " " +
           std::to_string((isNumbered ? last : 1) + step);
}

std::string FreeTitle(const std::string& title, const std::string& uid) {
    std::vector<std::string> taken;
    // The map itself is left out, or it would clash with its own title. Each `FindMap` here also
    // sets the copy in use of the map it finds.
    for (const std::string& other : OwnMaps())
        if (const std::optional<World> map = other == uid ? std::nullopt : FindMap(other))
            taken.push_back(map->title);
    std::string free = title;
    while (Contains(taken, free))
        free = NextTitle(free);
    return free;
}

bool IsFixed(const std::string& uid) {
    return IsOfGame(uid) || Contains(OwnMaps(), uid);
}

void NoteUploadedMap(const std::string& uid) {
    std::vector<std::string> ids = UploadedMaps();
    if (!IsMapId(uid) || Contains(ids, uid))
        return;
    ids.push_back(uid);
    Saved::Write(UploadedMapsPrefKey, ids);
}

bool WasUploaded(const std::string& uid) {
    return Contains(UploadedMaps(), uid);
}

bool IsDraft(const std::string& uid) {
    const Copy copy = CopyInUse(uid);
    // An own map is a draft only in its usual place; a copy beside it came from elsewhere. For
    // other maps the mark in the folder of the copy in use decides.
    return IsHandedOver(copy, uid) || (copy == Copy::Usual && Contains(OwnMaps(), uid));
}

std::optional<World> FindSharedMap(const std::string& uid) {
    if (IsHandedOver(Copy::Usual, uid))
        try {
            // Only `Beside` is tried, since the usual copy is known to be the draft. On success it
            // becomes the copy in use, so `ReadMapFile` then gives the files that belong to it.
            return ReadAnyCopy(uid, {}, std::array{Copy::Beside});
        } catch (const MapRefused&) {
            // The draft is better than none.
        }
    return FindMap(uid);
}

void NoteShared(const std::string& uid) {
    if (!IsMapId(uid) || IsOfGame(uid) || CopyInUse(uid) != Copy::Usual)
        return;
    try {
        DataFolder& files = Game::Current()->files;
        files.Delete(FolderOf(Copy::Usual, uid) + "/" + HandedOverMark);
        // Has to come before the folder beside it is deleted, because that folder tells whether
        // the player had the map. If so, the copy that remains loses its room mark and counts as
        // the player's too.
        if (IsOfPlayer(Copy::Beside, uid))
            files.Delete(FolderOf(Copy::Usual, uid) + "/" + ForRoomMark);
        files.Delete(FolderOf(Copy::Beside, uid));
    } catch (const std::exception& error) {
        LogWarning(error.what());
    }
}

std::function<void(const Files&)> PlaceForMap(const std::string& uid, int version, bool isForRoom) {
    if (!IsMapId(uid))
        throw MapRefused(MapRefused::Damaged);
    const auto placeFor = [&](Copy copy) {
        return isForRoom ? PlaceForRoom(copy, uid) : PlaceFor(copy, uid);
    };
    if (IsFixed(uid) || IsHandedOver(Copy::Usual, uid))
        return placeFor(Copy::Beside);
    const std::optional<World> usual = FindMap(uid);
    // `CopyInUse` is asked only after `FindMap`, which has just set it. If the usual copy is
    // absent, can't be read or isn't newer, the new one takes its place. With 5 here and 4
    // arriving, the one here is taken for a draft and kept; with 5 arriving, it is replaced.
    if (!usual || CopyInUse(uid) != Copy::Usual || usual->version <= version)
        return placeFor(Copy::Usual);
    // Drafts once had no mark, but the web service never goes back to an older version.
    try {
        // If the mark can't be written, the new copy still goes beside the draft, and the next
        // call decides by the version numbers again.
        Game::Current()->files.Write(FolderOf(Copy::Usual, uid) + "/" + HandedOverMark, "");
    } catch (const std::exception& error) {
        LogWarning(error.what());
    }
    return placeFor(Copy::Beside);
}

std::function<void(const Files&)> PlaceForDraft(const std::string& uid, const MapVersion& version) {
    if (!IsMapId(uid))
        throw MapRefused(MapRefused::Damaged);
    // Nothing may replace a fixed map, so here the draft itself goes beside it, and its mark lets
    // `IsDraft` recognise it there.
    if (IsFixed(uid))
        return PlaceForRoom(Copy::Beside, uid, {HandedOverMark});
    const std::optional<World> usual = FindMap(uid);
    const bool isShared = usual && CopyInUse(uid) == Copy::Usual && !IsHandedOver(Copy::Usual, uid);
    // The same record as the shared one is no draft, so it gets no mark. Both number and hash have
    // to be equal here: a version without a hash never matches, and its copy is treated as a
    // draft.
    if (isShared && MapVersion(*usual) == version)
        return PlaceForRoom(Copy::Usual, uid);
    if (!isShared)
        return PlaceForRoom(Copy::Usual, uid, {HandedOverMark});
    // The shared copy moves aside with its marks, and the draft takes its place. The room mark is
    // given outright because `PlaceForRoom` would still see the shared copy in that folder and
    // might take the draft for the player's. `NoteShared` removes the mark later if the copy
    // beside it is the player's.
    return [place = PlaceFor(Copy::Usual, uid, {HandedOverMark, ForRoomMark}),
            from = PathsOf(Copy::Usual, uid).front(),
            to = PathsOf(Copy::Beside, uid).front()](const Files& files) {
        // Without it, the web service has to be asked once more.
        std::error_code error;
        // A folder can't be renamed onto one that has files in it, so the older copy has to go
        // first.
        std::filesystem::remove_all(to, error);
        std::filesystem::rename(from, to, error);
        place(files);
    };
}

std::function<void(const std::map<std::string, std::string>&)> PlaceForOwnMap(const std::string& uid) {
    if (!IsMapId(uid))
        throw MapRefused(MapRefused::Damaged);
    // The mark's text is fetched now, along with the path, and unlike the other marks this one
    // isn't an empty file.
    return [path = PathsOf(Copy::Usual, uid).front(), mark = MarkOfOwnMap(uid)](const auto& files) {
        PendingFolder folder(path);
        for (const auto& [name, bytes] : files)
            folder.Write(name, bytes);
        folder.Write(OwnMapMark, mark);
        folder.KeepOthers();
        folder.Finish();
    };
}

void DeleteMap(const std::string& uid) {
    if (!IsMapId(uid))
        return;
    // Until the last of them is gone, the player can delete it again.
    for (const char* ending : {BesideEnding, ""})
        Game::Current()->files.Delete(uid + ending);
    // Reached only if neither deletion has thrown. Copies in the game's content are not touched.
    ForgetOwnMap(uid);
    if (std::vector<std::string> ids = UploadedMaps(); std::erase(ids, uid) > 0)
        Saved::Write(UploadedMapsPrefKey, ids);
}

std::vector<std::string> MapsOfGame() {
    std::vector<std::string> ids;
    std::error_code error;
    // If the folder can't be opened, the loop has nothing to go through and the list stays empty.
    // The ids are sorted afterwards because a directory is listed in no particular order.
    for (const auto& folder :
         std::filesystem::directory_iterator(Game::Current()->content.PathOf("maps"), error))
        if (const std::string id = folder.path().filename().string(); IsMapId(id))
            ids.push_back(id);
    std::ranges::sort(ids);
    return ids;
}

void TameActor(MapRecords::WorldActor& actor) {
    constexpr int Aliens = 5;
    TamePlace(actor.Position, actor.Rotation);
    TameScale(actor.Scale);
    actor.Team = std::clamp(actor.Team, -1, Aliens);
    actor.SpawnParams = FirstCharacters(actor.SpawnParams, LongestParams);
}

void TameMap(World& map) {
    const std::vector<MapRecords::WorldSpawnPoint*> points = PointsOfMap(map);
    const std::vector<MapRecords::WorldActor*> roomActors = RoomActorsOfMap(map);
    // The counts are checked before any object is changed. `startPoint` is one of the points, so a
    // map may have 1999 others.
    RefuseUnless(map.stages.size() <= MapLimits::Stages && map.standardActors.size() <= MapLimits::Props &&
                     roomActors.size() <= MapLimits::RoomObjects && points.size() <= MapLimits::Points,
                 MapRefused::TooLarge);
    for (MapRecords::WorldSpawnPoint* point : points)
        TamePlace(point->Position, point->Rotation);
    for (MapRecords::WorldActor& actor : map.standardActors)
        TameActor(actor);
    std::set<std::string> names;
    for (MapRecords::WorldActor* actor : roomActors) {
        TameActor(*actor);
        // The loop ends once `insert` succeeds, which also reserves the name. If "gate" occurs
        // twice and is the only name so far, the second becomes "Map object 1", or "Map object 2"
        // if that is taken. Room objects refer to their ids in bytes, so the limit here is 64
        // bytes, not characters.
        for (std::size_t number = names.size();
             actor->UID.empty() || actor->UID.size() > LongestId || !names.insert(actor->UID).second;
             ++number)
            actor->UID = "Map object " + std::to_string(number);
    }
    map.title = FirstCharacters(map.title, LongestTitle);
    map.description = FirstCharacters(map.description, LongestDescription);
    map.createdBy = FirstCharacters(map.createdBy, LongestId);
    map.terrain.size = std::clamp(map.terrain.size, 0, LargestLand);
    TameAllowed(map.allowedWeapons);
    TameRules(map.gameplayParameters);
    TameEnvironment(map.environment);
}

std::size_t StagesWithBases(const World& map) {
    // Stops at the first stage without targets: with 2, 0 and 3 targets the result is 1, and the
    // bases of the third stage don't count.
    const auto bare =
        std::ranges::find_if(map.stages, [](const WorldStage& stage) { return stage.Targets.empty(); });
    return std::size_t(bare - map.stages.begin());
}

// Expects a tamed map, and throws for the first thing that is lacking.
void RequirePlayable(const World& map, const ModeTraits& mode, const std::vector<std::string>& enemyKinds) {
    // The check for stages has to stand first, since `HasStartsFor` looks at the first of them
    // without asking.
    RefuseUnless(!map.stages.empty() && HasStartsFor(map, true), MapRefused::NoStarts);
    RefuseUnless(mode.sides != ModeTraits::Sides::Teams || HasStartsFor(map, false), MapRefused::NoStarts);
    RefuseUnless(StagesWithBases(map) >= std::size_t(mode.fewestBases), MapRefused::NoBases);
    RefuseUnless(!mode.isForRivalGate || (HasBaseOf(map, 0) && HasBaseOf(map, 1)), MapRefused::NoBases);
    RefuseUnless(!mode.isThroughRooms || map.dungeonProcedural, MapRefused::NoBases);

    const bool hasWaves = std::ranges::any_of(map.stages, [&](const WorldStage& stage) {
        return !PlayableWaves(stage.Waves.waves, enemyKinds).empty();
    });
    const bool hasLanes =
        std::ranges::any_of(map.stages, [](const WorldStage& stage) { return !stage.AttackGroups.empty(); });
    const bool hasNests = std::ranges::count(map.networkActors, "Spawner", &MapRecords::WorldActor::Type) > 0;
    // Against a hive only a "Spawner" among the network actors counts, and attack groups don't
    // help; in other modes it is the reverse. The waves may belong to another stage than the
    // lanes.
    const bool hasAliens = mode.isAgainstHive ? hasNests : hasLanes;
    RefuseUnless(mode.IsVersus() || mode.isThroughRooms || (hasWaves && hasAliens), MapRefused::NoAliens);
}
