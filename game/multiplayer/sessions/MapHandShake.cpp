/*
 * Brings a room from the lobby to a level in step. The master's copy of the rules, `choice`, goes
 * out with the question; the guests load the map and report, and `Judge` weighs their reports
 * until `Go` raises `AllReady`. `phase` guards the methods: reports count while it is Asked, and
 * nothing is judged once it is Loading. A cancel, a change of master or leaving the room brings it
 * back to Idle.
 */
#include "game/multiplayer/sessions/MapHandShake.h"

#include <algorithm>

#include "engine/network/Network.h"
#include "game/multiplayer/replication/NetUtils.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/multiplayer/sessions/SessionProperties.h"
#include "game/online/maps/CommunityMapsUIController.h"

namespace {

constexpr float SecondsBeforeAsking = 0.5f;
/// Enough for a large map on a slow line. A stranger who never answers would else keep all others in the
/// lobby.
constexpr float MostSecondsToWait = 90;

}  // namespace

void MapHandShake::Describe(ClassOf<MapHandShake>& it) {
    it.Remote("SetChoiceNetworked", &MapHandShake::SetChoiceNetworked, From::Master);
    it.Remote("GetRoomProptertiesFromMasterNetworked", &MapHandShake::GetRoomProptertiesFromMasterNetworked,
              From::Master);
    it.Remote("CancelPreloadNetworked", &MapHandShake::CancelPreloadNetworked, From::Master);
    it.Remote("SendMapReady", &MapHandShake::SendMapReady, From::Anyone);
    it.Remote("SendMapFailed", &MapHandShake::SendMapFailed, From::Anyone);
}

void MapHandShake::OnCreated() {
    network->PlayerInScene.Add(*this, &MapHandShake::AskNewcomer);
    network->PropertiesChanged.Add(*this, &MapHandShake::KeepChoice);
    network->SceneChanged.Add(*this, &MapHandShake::OnSceneChanged);
    network->PlayerLeft.Add(*this, &MapHandShake::OnPlayerLeft);
    network->MasterChanged.Add(*this, &MapHandShake::CancelPreloadNetworked);
    network->RoomLeft.Add(*this, &MapHandShake::CancelPreloadNetworked);
}

// ---- The master

void MapHandShake::PreloadMap() {
    if (!network->Room().IsMaster() || IsUnderWay())
        return;
    choice = NetUtils::RoomProperties();
    // Keeps what the list of rooms shows, without the host's name. Other properties may change
    // during the start without `KeepChoice` writing them back.
    std::erase_if(choice, [](const auto& property) {
        return property.first == RoomKeys::PlayerName.name ||
               !std::ranges::count(ListedKeys(), property.first);
    });
    phase = Phase::Announced;
    asking = Start(PreloadMapDelayed());
    // Alone in the room, 0 + 1 is not less than 1, so this goes on at once and `AllReady` is
    // raised before the method returns. `asking` has to be set by then, or `Judge` could not stop
    // it.
    Judge();
}

Routine MapHandShake::PreloadMapDelayed() {
    co_await RealSeconds(SecondsBeforeAsking);
    Ask(To::All);
    co_await RealSeconds(MostSecondsToWait);
    Go();
}

void MapHandShake::Ask(const Receivers& players) {
    // The order matters: the second call takes rules and map from the `choice` that the first one
    // delivers.
    Call(players, &MapHandShake::SetChoiceNetworked, ValueTable(choice));
    Call(players, &MapHandShake::GetRoomProptertiesFromMasterNetworked);
}

void MapHandShake::Cancel() {
    // Once loading has begun there is no way back by this button.
    if (network->Room().IsMaster() && phase != Phase::Loading)
        Call(To::All, &MapHandShake::CancelPreloadNetworked);
}

// Not when they enter: the lobby's own hand-shake has to be there to hear it.
void MapHandShake::AskNewcomer(int player) {
    if (network->Room().IsMaster() && phase == Phase::Asked && player != network->Room().Master())
        Ask(Receivers::Player(player));
}

// For the list of rooms, for later joiners, and for a master who takes over on the way.
void MapHandShake::KeepChoice() {
    if (!network->Room().IsMaster() || !IsUnderWay())
        return;
    const ValueTable& room = NetUtils::RoomProperties();
    const bool isKept = std::ranges::all_of(choice, [&](const auto& property) {
        return room.contains(property.first) && room.at(property.first) == property.second;
    });
    if (!isKept)
        network->Client().SetRoomProperties(choice);
}

void MapHandShake::OnPlayerLeft(const RoomPlayer& player, Ending) {
    std::erase(playersReady, player.number);
    std::erase(playersFailed, player.number);
    Judge();
}

void MapHandShake::SendMapReady(int player) {
    Note(player, playersReady);
}

void MapHandShake::SendMapFailed(int player) {
    Note(player, playersFailed);
}

void MapHandShake::Note(int player, std::vector<int>& list) {
    const KnownRoom& room = network->Room();
    // Players speak for themselves alone. The master is left out, as `Judge` adds 1 for it.
    const bool isAnotherPlayersOwn =
        player == network->Caller().player && player != room.Master() && room.FindPlayer(player);
    if (!room.IsMaster() || phase != Phase::Asked || !isAnotherPlayersOwn || std::ranges::count(list, player))
        return;
    // A later report replaces an earlier one, so a player is in one list at most.
    std::erase(playersReady, player);
    std::erase(playersFailed, player);
    list.push_back(player);
    Judge();
}

void MapHandShake::Judge() {
    if (!network->Room().IsMaster() || phase == Phase::Idle || phase == Phase::Loading)
        return;
    Changed.Raise();
    // Of 3 players 2 have to be ready. Failed ones do not count, so they hold up the start until
    // they leave or the time is over.
    if (playersReady.size() + 1 < network->Room().Players().size())
        return;
    asking.Stop();
    Go();
}

void MapHandShake::Go() {
    phase = Phase::Loading;
    AllReady.Raise();
}

// ---- All players

void MapHandShake::GetRoomProptertiesFromMasterNetworked() {
    // The master's own call arrives here too, and opens the phase in which it accepts reports.
    phase = Phase::Asked;
    TakeRules(choice);
    if (network->Room().IsMaster())
        return;
    Changed.Raise();
    // A second question ends the load of the first, which could otherwise report on an outdated
    // map.
    download.Stop();
    download = Start(GetMapAndReport());
}

Routine MapHandShake::GetMapAndReport() {
    const std::string uid = RoomKeys::MapUID.In(choice).value_or("");
    MapDownload map;
    if (!uid.empty() && CommunityMapsUIController::instance) {
        map = CommunityMapsUIController::instance->LoadMapForRoom(uid, VersionOfMap(choice));
        co_await map;
    }
    // Without a map's UID there is nothing to fetch, and the player is ready at once.
    Call(To::Master,
         uid.empty() || map.HasArrived() ? &MapHandShake::SendMapReady : &MapHandShake::SendMapFailed,
         network->Room().Me().number);
}

// The lobby's panels take the rules from the room until the last moment.
void MapHandShake::OnSceneChanged() {
    if (IsUnderWay() && network->Room().Players().size() > 1)
        TakeRules(choice);
}

void MapHandShake::CancelPreloadNetworked() {
    // One ending can arrive by several ways, such as the master's call and leaving the room. The
    // first resets the phase, so `Cancelled` is raised once for it.
    if (!IsUnderWay())
        return;
    phase = Phase::Idle;
    asking.Stop();
    download.Stop();
    playersReady.clear();
    playersFailed.clear();
    Changed.Raise();
    Cancelled.Raise();
}
