/*
 * Brings players' maps from the web service into the local data, and holds back a room's level
 * until its map is here. Each public request becomes an Order for Begin, which ends the download
 * before it. Load then chooses between the copy here and Fetch, and Store writes files in a side
 * task before Arrive publishes the map. The routine and the caller see the same State through
 * their MapDownload. For rooms, the scene gate asks HasMapOfRoom, which starts a fetch of its own,
 * and a scene change starts a check whether the draft being played can be had from the service.
 */
#include "game/online/maps/CommunityMapsUIController.h"

#include "engine/data/DataFolder.h"
#include "engine/data/Image.h"
#include "engine/network/Network.h"
#include "engine/network/SceneGate.h"
#include "engine/panels/Paragraph.h"
#include "engine/text/Guid.h"
#include "engine/text/Strings.h"
#include "engine/text/Utf8.h"
#include "engine/time/SideTask.h"
#include "game/editor/draft/MapCopies.h"
#include "game/editor/script/MapRule.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/foundation/user/CoreUser.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/foundation/utilities/SafeNames.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/multiplayer/sessions/SessionProperties.h"
#include "game/online/maps/MapUploads.h"
#include "game/online/maps/OwnCopy.h"
#include "game/online/maps/SmallPicture.h"
#include "game/world/WorldBuilder.h"
#include "game/world/map/MapFolder.h"
#include "game/world/map/MapsOfRooms.h"

namespace {

using World = MapRecords::World;
using Files = MapParcel::ByName;

/// An author who saves again and again can't keep others waiting for ever.
constexpr int MostBeginnings = 3;

std::optional<World> ReadRecord(const std::string& text) {
    try {
        return World::LoadFromJSON(text);
    } catch (const std::exception& error) {
        LogWarning(error.what());
        return std::nullopt;
    }
}

/// What was made of it here, and never sent, becomes a map of its own. Returns its id.
std::string KeepAsCopy(const World& map) {
    const std::string uid = NewGuid();
    const Files files = FilesOfOwnCopy(map, uid);
    PlaceForOwnMap(uid)(files);
    return uid;
}

/// The key of a text that says why not; empty when all is in place.
std::string CheckAndPlace(const Files& files, const std::function<void(const Files&)>& place) {
    // All pictures are decoded before anything is placed, so a damaged one is found while the old
    // files are still untouched.
    for (const auto& [name, bytes] : files)
        if (!name.ends_with(".txt") &&
            std::ranges::find(OtherSizes::Files, name) == std::end(OtherSizes::Files))
            try {
                Image::DecodeAtMost(bytes, name, MapLimits::PictureSide);
            } catch (const std::exception&) {
                return MapRefused::Damaged;
            }
    try {
        place(files);
        return "";
    } catch (const std::exception&) {
        return "MapNotStored";
    }
}

/// The key of a text; empty for a map that can be played, and is of that version if one is wanted.
std::string WhyRefused(World map, const std::string& uid, const std::optional<MapVersion>& version) {
    try {
        // The id that was asked for replaces the one in the record, on a copy that belongs to this
        // function. TameMap reports a refusal by throwing, and the catch turns it into the key of
        // a text.
        map.UID = uid;
        TameMap(map);
        return version && !version->IsThatOf(map) ? MapRefused::OtherVersion : "";
    } catch (const MapRefused& refusal) {
        return refusal.what();
    }
}

/// Of one that is not refused.
MapVersion VersionOf(World map, const std::string& uid) {
    map.UID = uid;
    // Done before the version is taken, as in WhyRefused, so that both compare maps prepared in
    // the same way.
    TameMap(map);
    return MapVersion(map);
}

/// Of a map that `FindMap` has just returned.
void NoteOnService(const World& map) {
    NoteShared(map.UID);
    // The answer may have been lost when it was sent.
    if (Contains(OwnMaps(), map.UID) && !MapUploads::HasArrived(map))
        MapUploads::NoteArrival(map);
}

}  // namespace

void CommunityMapsUIController::OnCreated() {
    if (instance)
        return;
    instance = *this;
    // The gate may ask after this component is gone; the Ref is then empty and the scene is let
    // through.
    sceneGate->isReady = [me = Ref<CommunityMapsUIController>(*this)](const std::string& scene) {
        return !me || me->HasMapOfRoom(scene);
    };
    network->SceneChanged.Add(*this, &CommunityMapsUIController::OnSceneChanged);
    network->RoomEntered.Add(*this, [this] {
        // What one room could not get may be there for the next, so a miss counts only until a
        // room is entered.
        wasMissed.clear();
        // What was chosen for another room.
        if (!network->Room().IsMaster())
            CoreSceneLoader::MapOfNextLevel->clear();
    });
}

// ---- What others ask for

MapDownload CommunityMapsUIController::LoadMapData(const std::string& uid,
                                                   const std::optional<MapVersion>& version) {
    return Begin({uid, version, uid});
}

MapDownload CommunityMapsUIController::LoadMapForRoom(const std::string& uid,
                                                      const std::optional<MapVersion>& version) {
    return Begin({.uid = uid, .version = version, .saveUid = uid, .isForRoom = true});
}

MapDownload CommunityMapsUIController::LoadOwnMap(const std::string& uid) {
    return Begin({.uid = uid, .saveUid = uid, .isOwn = true});
}

MapDownload CommunityMapsUIController::LoadMapForAll(const std::string& uid) {
    return Begin({.uid = uid, .saveUid = uid, .isForAll = true});
}

MapDownload CommunityMapsUIController::CloneMap(const std::string& uid, const std::string& newUid) {
    return Begin({uid, {}, newUid});
}

void CommunityMapsUIController::CancelDownload() {
    // This waits for files that are just being written.
    current.work.Stop();
    // Must follow the stop: only when nothing is being written any more can it tell which version
    // is in place.
    EndReplacing();
    if (!current.HasArrived())
        DeleteMap(newCopy);
}

void CommunityMapsUIController::EndReplacing() {
    // Taken out at once, so a second call finds nothing to do. Store calls this after writing, and
    // CancelDownload calls it again for the next order.
    const std::optional<OwnWork> last = std::exchange(replaced, std::nullopt);
    const std::optional<World> now = last ? FindMap(last->map.UID) : std::nullopt;
    if (!now)
        return;
    // The same version as before means that nothing was replaced, and the copy isn't needed.
    // Otherwise the new files are in place, even if the player cancelled while they were being
    // written, and the title of the copy has to be told.
    if (MapVersion(*now) == MapVersion(last->map))
        return DeleteMap(last->copy);
    thisWorld = *now;
    MapUploads::NoteArrival(*now);
    if (const std::optional<World> kept = FindMap(last->copy))
        current.state->copy = kept->title;
}

MapDownload CommunityMapsUIController::Begin(const Order& order) {
    // On a slow line, a match may begin while its map is still on the way.
    if (order == ordered && !current.work.IsDone())
        return current;
    // Has to come before the three fields below change, since it still works with the old
    // download, its state and the id of its clone.
    CancelDownload();
    ordered = order;
    current = {};
    newCopy = order.IsClone() ? order.saveUid : "";
    // The routine gets a copy of `current` that shares its state but has no handle of its own work
    // yet. What it writes there is seen by the download that is returned.
    current.work = Start(Load(order, current));
    return current;
}

Routine CommunityMapsUIController::Load(Order order, MapDownload download) {
    // Even a map that is already here arrives no sooner than the next frame, when the caller has
    // the download in hand.
    co_await NextFrame();
    const std::optional<World> here = FindMap(order.uid, order.version);
    // Maps of the game are taken from here in any case. Unless isOwn or isForAll is set, so are
    // those made here, and a copy of the wanted version if it isn't to be cloned. Somebody else's
    // map without a version goes on to Fetch although a copy is here.
    const bool wasMadeHere = Contains(OwnMaps(), order.uid), isAsked = order.isOwn || order.isForAll;
    const bool isOwn = wasMadeHere || order.isOwn;
    if (here && (IsOfGame(order.uid) || (!isAsked && (wasMadeHere || (order.version && !order.IsClone())))))
        co_return co_await TakeFromHere(*here, order, download);
    if (here && wasMadeHere && order.isForAll && here->status == 0) {
        co_await SendWhatIsMissing(*here);
        // A stranger may have seen its id, and saved something else under it.
        if (!MapUploads::HasArrivedOnce(order.uid))
            co_return co_await TakeFromHere(*here, order, download);
    }
    co_await Fetch(order, download);
    // With a version there is no way back to another copy. Without one, any failure of a map of
    // one's own leads to the copy here, but for others' maps only silence does: if the service
    // answers that the map is gone, that stands.
    if (order.version || !(isOwn ? download.HasFailed() : download.state->hasNoAnswer))
        co_return;
    if (const std::optional<World> last = FindSharedMap(order.uid)) {
        // HasFailed goes by this text, so the download would count as failed and arrived at once
        // if it stayed.
        download.state->problem.clear();
        co_await TakeFromHere(*last, order, download);
    }
}

Routine CommunityMapsUIController::SendWhatIsMissing(World map) {
    if (MapUploads::HasArrived(map) || WebApi::instance->Host().empty())
        co_return;
    // The outcome isn't looked at here; Load asks MapUploads afterwards whether the map has ever
    // arrived.
    const MapUpload upload = MapUploads::instance->Send(map, ModifiersOf(map));
    co_await upload;
}

Routine CommunityMapsUIController::TakeFromHere(World map, Order order, MapDownload download) {
    // Only a clone needs new files. Any other map already lies where it belongs.
    if (!order.IsClone())
        co_return Arrive(map, download);
    Files files = MapParcel::FilesHere(map);
    AddOtherSizes(files, map.UID);
    co_await Store(order, std::move(files), map, download);
}

Routine CommunityMapsUIController::Store(Order order, Files files, World original, MapDownload download) {
    const int version = original.version;
    if (order.IsClone()) {
        const std::optional<std::string> record = RecordOfOwnCopy(files[order.uid + ".txt"], order.saveUid);
        if (!record)
            co_return Fail(MapRefused::Damaged, download);
        // The record is named after its map: for a clone of A as B, the text of "A.txt" is
        // rewritten for the new id and goes into "B.txt", while the pictures keep their names.
        files.erase(order.uid + ".txt");
        files[order.saveUid + ".txt"] = *record;
    }
    // Noted before the writing starts, because EndReplacing compares what is in place afterwards
    // with this. Work that the service doesn't have is copied first, and if that fails, nothing is
    // replaced.
    if (const std::optional<World> here = order.isOwn ? FindMap(order.uid) : std::nullopt)
        try {
            replaced = {*here, MapUploads::HasArrived(*here) ? "" : KeepAsCopy(*here)};
        } catch (const std::exception& error) {
            LogWarning(error.what());
            co_return Fail("MapNotStored", download);
        }
    // The task owns the files and a copy of the terrain, so it needs nothing of this component
    // while it runs. The routine only looks each time whether it is done.
    const auto placing = std::make_shared<SideTask<std::string>>(
        [files = std::move(files), ground = original.terrain,
         place = order.isOwn || order.IsClone()
                     ? PlaceForOwnMap(order.saveUid)
                     : PlaceForMap(order.saveUid, version, order.isForRoom)]() mutable {
            // These two are made small before the check, so what is decoded there is what will be
            // stored.
            for (const std::string& name : {ground.thumbnailFileName, ground.miniMapFileName})
                if (const auto file = files.find(name); file != files.end())
                    file->second = SmallPicture(file->second);
            return CheckAndPlace(files, place);
        });
    co_await Until([=] { return placing->IsDone(); });
    const std::string problem = placing->Take();
    // Comes before the problem is looked at, since a failed write also leaves a copy to be dropped
    // or told of.
    EndReplacing();
    if (!problem.empty())
        co_return Fail(problem, download);
    // The record of a clone has been rewritten, so it is looked up by its version number alone;
    // others are looked up by the full version of the record that was fetched.
    const std::optional<World> map =
        FindMap(order.saveUid, order.IsClone() ? MapVersion(version) : VersionOf(original, order.uid));
    if (!map)
        co_return Fail(MapRefused::Damaged, download);
    if (order.isOwn)
        MapUploads::NoteArrival(*map);
    Arrive(*map, download);
}

void CommunityMapsUIController::Fail(const std::string& key, MapDownload& download) {
    download.state->problem = LocalizationManager::GetText(key);
}

void CommunityMapsUIController::Arrive(const World& map, MapDownload& download) {
    thisWorld = map;
    download.state->progress = 1;
    download.state->hasArrived = true;
    // `ordered` still belongs to this download, because Begin stops the old work before it sets a
    // new order.
    if (ordered.isForRoom)
        DropOldMapsOfRooms();
    else
        KeepMapOfRoom(map.UID);
}

void CommunityMapsUIController::DropOldMapsOfRooms() {
    tidying.Stop();
    tidying = Start(DropOld());
}

Routine CommunityMapsUIController::DropOld() {
    std::vector<std::string> kept;
    Saved::Read(AppSettings::ratedLevelsPrefKey, kept);
    std::ranges::copy(AppSettings::instance->favouriteMaps, std::back_inserter(kept));
    const auto search = std::make_shared<SideTask<std::vector<std::string>>>(SearchForOldMapsOfRooms(kept));
    co_await Until([=] { return search->IsDone(); });
    // Asked only after the search, as the room may have changed while it ran. The map of the room,
    // the one ordered last, the one that arrived last and the one in the world must all stay.
    const std::string played = RoomKeys::MapUID.In(MapOfRoom()).value_or("");
    for (const std::string& folder : search->Take()) {
        // A folder "abc.7" gives the id "abc"; without a dot the whole name is the id.
        const std::string uid = folder.substr(0, folder.find('.'));
        const bool isInUse = uid == played || uid == ordered.uid || uid == thisWorld.UID ||
                             (WorldBuilder::instance && uid == WorldBuilder::instance->currentWorld.UID);
        // Caught for each folder, so that one that can't be deleted doesn't keep the rest.
        try {
            if (!isInUse)
                Game::Current()->files.Delete(folder);
        } catch (const std::exception& error) {
            LogWarning(error.what());
        }
    }
}

bool CommunityMapsUIController::MayRoomsFetch() {
    // At once hundreds of usual maps, and then one in a few seconds. Those that are given up on the way count
    // as such, too.
    constexpr double PerSecond = 200'000, Reserve = 2'500, UsualMap = 1'000'000;
    const double now = Game::Current()->clock.RealNow();
    if (!fetchedForRooms)
        fetchedForRooms.emplace(PerSecond, Reserve, now);
    // The size isn't known yet, so a usual map is asked for: 1,000,000 at 200,000 a second is
    // worth 5 seconds. Fetch also takes the bytes that really came from the same allowance.
    return fetchedForRooms->Spend(UsualMap, now);
}

Routine CommunityMapsUIController::Fetch(Order order, MapDownload download) {
    const auto fail = [&](const std::string& key) { Fail(key, download); };
    // Checked before anything else, since the id goes into a request and into file names.
    if (!IsMapId(order.uid))
        co_return fail(MapRefused::Missing);
    if (WebApi::instance->Host().empty()) {
        // Having no service counts as silence, so Load may fall back to a copy that is here.
        download.state->hasNoAnswer = true;
        co_return fail(MapRefused::Missing);
    }
    if (order.isForRoom && !MayRoomsFetch())
        co_return fail(MapRefused::Missing);

    WebCall call = MapParcel::AskForRecord(order.uid);
    // A turn reads the record, then the pictures, then the record again, and stores them only if
    // both records are equal. If they differ, the second answer serves as the first of the next
    // turn.
    for (int beginnings = 0; beginnings < MostBeginnings; ++beginnings) {
        co_await call;
        const auto record = FetchedText(call.Reply());
        if (!record) {
            const ServiceProblem& problem = record.Problem();
            download.state->hasNoAnswer = problem.WasSilent();
            download.state->isUnknown = problem.status == ServiceProblem::Unknown;
            co_return fail(problem.status == ServiceProblem::Unknown ? "MapIsGone" : problem.Text());
        }
        const std::optional<World> map = ReadRecord(*record);
        if (!map)
            co_return fail(MapRefused::Damaged);
        const std::string refusal = WhyRefused(*map, order.uid, order.version);
        // The service has the map, but not the version that is wanted. An update of the game
        // wouldn't help then, so the hint to update is left out below.
        download.state->isUnknown = refusal == MapRefused::OtherVersion;
        if (const std::string reason = WhyTooNew(map->editorVersion);
            !reason.empty() && !download.state->isUnknown)
            co_return fail(reason);
        // Or one that nobody can play would take the place of one that works.
        if (!refusal.empty())
            co_return fail(refusal);
        // One's own map is found here in whatever version it has, anybody else's only in the
        // version that the service has now.
        const bool mayBeNewer = order.isOwn;
        const std::optional<World> here =
            FindMap(order.uid, mayBeNewer ? std::nullopt : std::optional(VersionOf(*map, order.uid)));
        // With version 5 here and 4 on the service, one's own stays; with 4 here and 5 there, the
        // fetch goes on. Only if both are the same is it noted as being on the service.
        if (here && here->version >= map->version && !order.version && !order.IsClone()) {
            if (MapVersion(*here) == VersionOf(*map, order.uid))
                NoteOnService(*here);
            co_return Arrive(*here, download);
        }

        const auto parcel = std::make_shared<MapParcel>(order.uid, *record, map->terrain);
        co_await Until([=] { return download.state->progress = parcel->Progress(), parcel->IsDone(); });
        const auto files = parcel->Files();
        if (!files) {
            download.state->hasNoAnswer = files.Problem().WasSilent();
            co_return fail(files.Problem().Text());
        }
        // Counted before the second look at the record, so that files thrown away because of a
        // change are paid for, too.
        if (order.isForRoom)
            for (const auto& [name, bytes] : *files)
                fetchedForRooms->Take(double(bytes.size()));
        call = MapParcel::AskForRecord(order.uid);
        co_await call;
        // Its author has saved it meanwhile, so the pictures may belong to either.
        if (call.Reply().body != *record)
            continue;

        co_return co_await Store(order, *files, *map, download);
    }
    fail("MapIsChanging");
}

// ---- The map of a room

bool CommunityMapsUIController::HasMapOfRoom(const std::string& scene) {
    const ValueTable map = MapOfRoom();
    const std::string uid = RoomKeys::MapUID.In(map).value_or("");
    // Other scenes, and levels without a map id, may start at once. A built level has to wait
    // while a fetch is running, which also keeps a second one from being started.
    if (scene != BuiltLevel || uid.empty() || !fetchingForRoom.IsDone())
        return scene != BuiltLevel || uid.empty();
    // Where nobody could help, the level itself says what is missing.
    if (FindMap(uid, VersionOfMap(map)) || (wasMissed == map && !wasMissed.empty()))
        return true;
    fetchingForRoom = Start(FetchMapOfRoom(map));
    return false;
}

Routine CommunityMapsUIController::FetchMapOfRoom(ValueTable map) {
    const MapDownload download = LoadMapForRoom(RoomKeys::MapUID.In(map).value_or(""), VersionOfMap(map));
    co_await download;
    // Its maker may be trying it out with friends, or have published another version since.
    if (download.HasFailed())
        co_await MapCopies::instance->AskForPlayed();
    // Looks for the map itself instead of asking the download, which may have given way to another
    // one, while the map may have come from a player in the room.
    if (FindMap(RoomKeys::MapUID.In(map).value_or(""), VersionOfMap(map)))
        co_return;
    if (WebApi::instance->Host().empty()) {
        // The level itself says what is missing.
        wasMissed = map;
        co_return;
    }
    // The player may be somewhere else by now, or the master has put right what a guest had written.
    if (download.HasFailed() && sceneGate->IsWaiting(network->Room().Visit()) && MapOfRoom() == map)
        CoreSceneLoader::FallBackToMenu(download.Problem());
}

void CommunityMapsUIController::OnSceneChanged() {
    // Or a check begun for the level before could take the draft mark from the new one.
    checking.Stop();
    const ValueTable map = MapOfRoom();
    if (network->Room().Scene() == BuiltLevel && !WebApi::instance->Host().empty())
        checking = Start(CheckDraft(map));
}

Routine CommunityMapsUIController::CheckDraft(ValueTable map) {
    // The mark is read only once the world is loaded, as it says nothing about this map before.
    co_await Until([] {
        return !network->IsLoadingScene() && WorldBuilder::instance && WorldBuilder::instance->worldLoaded;
    });
    if (!WorldBuilder::instance->isDraft)
        co_return;
    const std::string uid = RoomKeys::MapUID.In(map).value_or("");
    const WebCall call = MapParcel::AskForRecord(uid);
    co_await call;
    const auto record = FetchedText(call.Reply());
    const std::optional<World> saved = record ? ReadRecord(*record) : std::nullopt;
    // No answer, a damaged record or another version all leave the draft mark as it is.
    const bool isSame = saved && WhyRefused(*saved, uid, VersionOfMap(map)).empty();
    // Asked for again, because the level may have been left while the request was under way.
    if (isSame && WorldBuilder::instance)
        WorldBuilder::instance->isDraft = false;
}

// ---- What is told of maps

bool CommunityMapsUIController::IsDraftPlayed() {
    const Ref<WorldBuilder> map = WorldBuilder::instance;
    // The mark may be older than the upload: once the map has arrived at the service, it no longer
    // counts as a draft here.
    return map && map->isDraft && !MapUploads::HasArrived(map->currentWorld);
}

std::string CommunityMapsUIController::WhyTooNew(const std::string& editorVersion) {
    constexpr std::size_t LongestVersion = 20;
    if (AppSettings::instance->CanPlayThisVersion(editorVersion))
        return "";
    // The version is text out of somebody's map, so it is cut to 20 characters and loses its tags
    // before it goes into a message.
    return Replaced(LocalizationManager::GetText("MapNeedsUpdate"), "$VERSION$",
                    WithoutTags(FirstCharacters(editorVersion, LongestVersion)));
}
