#include "game/online/maps/CommunityMapsUIController.h"

#include <nlohmann/json.hpp>

#include "engine/network/Network.h"
#include "engine/network/SceneGate.h"
#include "engine/panels/Paragraph.h"
#include "engine/text/Strings.h"
#include "engine/text/Utf8.h"
#include "engine/time/SideTask.h"
#include "game/command_ui/hud/PlayerHUDController.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/foundation/utilities/SafeNames.h"
#include "game/multiplayer/replication/NetUtils.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/multiplayer/sessions/SessionProperties.h"
#include "game/online/maps/MapParcel.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/world/WorldBuilder.h"
#include "game/world/map/MapFolder.h"

namespace {

using World = MapRecords::World;
using Files = std::map<std::string, std::string>;

/// An author who saves again and again can't keep others waiting for ever.
constexpr int MostBeginnings = 3;
constexpr float SecondsToLookAround = 2;

std::optional<World> ReadRecord(const std::string& text) {
    try {
        return World::LoadFromJSON(text);
    } catch (const std::exception& error) {
        LogWarning(error.what());
        return std::nullopt;
    }
}

std::string WithId(const std::string& record, const std::string& uid) {
    nlohmann::json json = nlohmann::json::parse(record);
    json["UID"] = uid;
    return json.dump();
}

/// The key of a text that says why not; empty when all is in place.
std::string CheckAndPlace(const Files& files, const std::function<void(const Files&)>& place) {
    for (const auto& [name, bytes] : files)
        if (!name.ends_with(".txt"))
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

/// The key of a text; empty for a map that can be played.
std::string WhyUnplayable(World map) {
    try {
        TameMap(map);
        return "";
    } catch (const MapRefused& refusal) {
        return refusal.what();
    }
}

}  // namespace

void CommunityMapsUIController::OnCreated() {
    if (instance)
        return;
    instance = *this;
    sceneGate->isReady = [me = Ref<CommunityMapsUIController>(*this)](const std::string& scene) {
        return !me || me->HasMapOfRoom(scene);
    };
    network->SceneChanged.Add(*this, &CommunityMapsUIController::OnSceneChanged);
}

// ---- What others ask for

MapDownload CommunityMapsUIController::LoadMapData(const std::string& uid, std::optional<int> version) {
    return Begin({uid, version, uid});
}

MapDownload CommunityMapsUIController::CloneMap(const std::string& uid, const std::string& newUid) {
    return Begin({uid, {}, newUid});
}

MapDownload CommunityMapsUIController::Begin(const Order& order) {
    current.work.Stop();
    current = {};
    current.work = Start(Load(order, current));
    return current;
}

Routine CommunityMapsUIController::Load(Order order, MapDownload download) {
    co_await NextFrame();
    const bool isClone = order.saveUid != order.uid;
    const bool isOwn = !isClone && std::ranges::count(OwnMaps(), order.uid) > 0;
    if ((isOwn || (order.version && !isClone)) && TakeFromHere(order, download))
        co_return;
    co_await Fetch(order, download);
    if (download.state->hasNoAnswer && !order.version && !isClone && TakeFromHere(order, download))
        download.state->problem.clear();
}

bool CommunityMapsUIController::TakeFromHere(const Order& order, MapDownload& download) {
    const std::optional<World> map = FindMap(order.uid, order.version);
    if (map)
        Arrive(*map, download);
    return map.has_value();
}

void CommunityMapsUIController::Arrive(const World& map, MapDownload& download) {
    thisWorld = map;
    download.state->progress = 1;
    download.state->hasArrived = true;
}

Routine CommunityMapsUIController::Fetch(Order order, MapDownload download) {
    const auto fail = [&](const std::string& key) {
        download.state->problem = LocalizationManager::GetText(key);
    };
    if (!IsMapId(order.uid))
        co_return fail(MapRefused::Missing);
    if (WebApi::instance->Host().empty()) {
        download.state->hasNoAnswer = true;
        co_return fail(MapRefused::Missing);
    }

    WebCall call = MapParcel::AskForRecord(order.uid);
    for (int beginnings = 0; beginnings < MostBeginnings; ++beginnings) {
        co_await call;
        const auto record = FetchedText(call.Reply());
        if (!record) {
            const ServiceProblem& problem = record.Problem();
            const bool isGone = problem.status == ServiceProblem::Unknown;
            // Not every service has the maps that come with the game.
            download.state->hasNoAnswer =
                problem.WasSilent() || (isGone && Contains(MapsOfGame(), order.uid));
            co_return fail(isGone ? "MapIsGone" : problem.Text());
        }
        const std::optional<World> map = ReadRecord(*record);
        if (!map)
            co_return fail(MapRefused::Damaged);
        if (const std::string reason = WhyTooNew(map->editorVersion); !reason.empty())
            co_return fail(reason);
        if (order.version && map->version != *order.version)
            co_return fail(MapRefused::OtherVersion);
        // Or one that nobody can play would take the place of one that works.
        if (const std::string reason = WhyUnplayable(*map); !reason.empty())
            co_return fail(reason);
        const bool isClone = order.saveUid != order.uid;
        if (const std::optional<World> here = FindMap(order.uid);
            here && here->version >= map->version && !order.version && !isClone)
            co_return Arrive(*here, download);

        const auto parcel = std::make_shared<MapParcel>(order.uid, *record, map->terrain);
        co_await Until([=] { return download.state->progress = parcel->Progress(), parcel->IsDone(); });
        const auto files = parcel->Files();
        if (!files) {
            download.state->hasNoAnswer = files.Problem().WasSilent();
            co_return fail(files.Problem().Text());
        }
        call = MapParcel::AskForRecord(order.uid);
        co_await call;
        // Its author has saved it meanwhile, so the pictures may belong to either.
        if (call.Reply().body != *record)
            continue;

        Files stored = *files;
        if (isClone) {
            stored.erase(order.uid + ".txt");
            stored[order.saveUid + ".txt"] = WithId(*record, order.saveUid);
        }
        const auto placing = std::make_shared<SideTask<std::string>>(
            [stored, place = PlaceForMap(order.saveUid, map->version)] {
                return CheckAndPlace(stored, place);
            });
        co_await Until([=] { return placing->IsDone(); });
        if (const std::string problem = placing->Take(); !problem.empty())
            co_return fail(problem);
        if (isClone)
            NoteOwnMap(order.saveUid);
        if (!TakeFromHere({order.saveUid, map->version, order.saveUid}, download))
            fail(MapRefused::Damaged);
        co_return;
    }
    fail("MapIsChanging");
}

// ---- The map of a room

bool CommunityMapsUIController::HasMapOfRoom(const std::string& scene) {
    const std::string uid = RoomKeys::MapUID.Read().value_or("");
    const std::optional<int> version = VersionOfMap(NetUtils::RoomProperties());
    if (scene != BuiltLevel || uid.empty() || !fetchingForRoom.IsDone())
        return scene != BuiltLevel || uid.empty();
    // Where nobody could help, the level itself says what is missing.
    if (FindMap(uid, version) || WebApi::instance->Host().empty())
        return true;
    fetchingForRoom = Start(FetchMapOfRoom(uid, version));
    return false;
}

Routine CommunityMapsUIController::FetchMapOfRoom(std::string uid, std::optional<int> version) {
    const MapDownload map = LoadMapData(uid, version);
    co_await map;
    // The player may be somewhere else by now, or the master has put right what a guest had written.
    const bool isStillWanted = sceneGate->IsWaiting(network->Room().Visit()) &&
                               RoomKeys::MapUID.Read() == uid &&
                               VersionOfMap(NetUtils::RoomProperties()) == version;
    if (map.HasFailed() && isStillWanted)
        CoreSceneLoader::FallBackToMenu(map.Problem());
}

void CommunityMapsUIController::OnSceneChanged() {
    warning.Stop();
    const std::string uid = RoomKeys::MapUID.Read().value_or("");
    if (network->Room().Scene() == BuiltLevel && network->Client().IsOnline() && network->Room().IsMaster() &&
        Contains(OwnMaps(), uid))
        warning = Start(WarnUnlessSaved(uid, VersionOfMap(NetUtils::RoomProperties())));
}

Routine CommunityMapsUIController::WarnUnlessSaved(std::string uid, std::optional<int> version) {
    const WebCall call = MapParcel::AskForRecord(uid);
    co_await call;
    const auto record = FetchedText(call.Reply());
    const std::optional<World> saved = record ? ReadRecord(*record) : std::nullopt;
    const bool isMissing = !record && record.Problem().status == ServiceProblem::Unknown;
    if (!isMissing && (!saved || saved->version == version))
        co_return;
    // Before that, the loading screen hides it.
    co_await Until([] { return WorldBuilder::instance && WorldBuilder::instance->worldLoaded; });
    co_await RealSeconds(SecondsToLookAround);
    if (const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance; rig && rig->HUD)
        rig->HUD->ShowMapIsUnsaved();
}

// ---- What is told of maps

std::string CommunityMapsUIController::WhyTooNew(const std::string& editorVersion) {
    constexpr std::size_t LongestVersion = 20;
    if (AppSettings::instance->CanPlayThisVersion(editorVersion))
        return "";
    return Replaced(LocalizationManager::GetText("MapNeedsUpdate"), "$VERSION$",
                    WithoutTags(FirstCharacters(editorVersion, LongestVersion)));
}

std::shared_ptr<const Image> CommunityMapsUIController::GetCommunityMapImage(const std::string& uid) {
    const std::optional<World> map = FindMap(uid);
    if (!map)
        return nullptr;
    try {
        return ReadMapPicture(uid, map->terrain.thumbnailFileName);
    } catch (const MapRefused&) {
        return nullptr;
    }
}
