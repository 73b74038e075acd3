/*
 * Gives players their avatars by invitation: the master calls NewPlayer on a peer with that
 * player's rank, and the peer picks its spawn point and standing place and creates the avatar
 * itself. Invitations go out when somebody enters, when a scene starts with players already in the
 * room, and when the master changes. One too many does no harm, because NewPlayer returns while
 * ownAvatar exists. The master makes its own avatar without waiting for a call, and the first bot
 * after it. OnCreated has to run first, as it collects the spawn points and subscribes to the
 * network's events.
 */
#include "game/multiplayer/avatars/VS_PlayerManager.h"

#include <algorithm>

#include "engine/network/Network.h"
#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/foundation/user/CoreUser.h"
#include "game/match/MatchRoster.h"
#include "game/multiplayer/avatars/StandingPlace.h"
#include "game/multiplayer/sessions/CorePhotonLauncher.h"
#include "game/multiplayer/sessions/MasterClientController.h"
#include "game/player/ZelvorPlayerController.h"

namespace {

// Leaves this player out, so it is 0 for one who is alone in the room.
int OtherPlayers() {
    return static_cast<int>(network->Room().Players().size()) - 1;
}

/// How many of those in the room have entered it before this player.
int RankOf(int player) {
    // Relies on the players being sorted by number: with 2, 5 and 7 in the room, 5 has rank 1. A
    // number that isn't there gets 3, the count of all.
    const auto& players = network->Room().Players();
    return static_cast<int>(std::distance(players.begin(), players.find(player)));
}

/// Counted from 1, also for the largest index that a peer can send.
std::string Numbered(const std::string& name, int index) {
    // The sum is made in 64 bits, since adding 1 to the largest int would overflow.
    return name + " " + std::to_string(index + 1LL);
}

}  // namespace

void VS_PlayerManager::Describe(ClassOf<VS_PlayerManager>& it) {
    it.Field("playerAvatar", &VS_PlayerManager::playerAvatar);
    it.Field("forceSpawnSameLocation", &VS_PlayerManager::forceSpawnSameLocation);
    it.Field("skipCreateOnStart", &VS_PlayerManager::skipCreateOnStart);
    it.Field("instantiateBot", &VS_PlayerManager::instantiateBot);
    it.Field("standingPlaces", &VS_PlayerManager::standingPlaces);
    it.Remote("NewPlayer", &VS_PlayerManager::NewPlayer, From::Master);
}

void VS_PlayerManager::NewPlayer(int idx) {
    if (ownAvatar || !network->Client().IsInRoom())
        return;
    const KnownRoom& room = network->Room();
    // As the master, a dedicated server gets no avatar. ownAvatar stays empty, so a later
    // invitation to itself ends here again and sets the properties once more.
    if (room.IsMaster() && AppSettings::instance->DedicatedServer) {
        if (const Ref<MasterClientController> console = FindFirst<MasterClientController>())
            console->SetProperties();
        return;
    }
    if (!playerAvatar)
        return;

    const Ref<SceneObject> spawn = GetSpawnTransform(idx);
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    // Without spawn points the scene has said where players start by where it put the rig.
    const Transform& start = rig && !UsesSpawnPoints() ? rig->transform : spawn->transform;
    // Takes the rank from the room and not from `idx`, which callers count in different ways:
    // StartInEnteredRoom passes 0, OnFirstFrame the number of other players.
    const Vector3 place = FindStandingPlace(start, standingPlaces, RankOf(room.Me().number));
    ownAvatar = network->Create(playerAvatar->Name(), place, start.Rotation());
    ownAvatar->SetName(Numbered("Player", idx));
    if (rig)
        rig->MovePlayerTo(ownAvatar->transform);
}

void VS_PlayerManager::CreateNewPlayer(int idx) {
    LogInfo("Auto creating player because of level change with index: " + std::to_string(idx));
    NewPlayer(idx);
}

void VS_PlayerManager::NewBot(int idx) {
    if (!network->Room().IsMaster())
        return;
    const Transform& start = GetSpawnTransform(idx)->transform;
    // A bot has no rank in the room. The count of players and bots before it serves instead, so
    // that it begins its search at another place than they did.
    const Vector3 place = FindStandingPlace(start, standingPlaces, idx);
    newestBot = network->Create("BotAvatar", place, start.Rotation(), OwnedBy::Room);
    newestBot->SetName(Numbered("Bot", idx));
}

Ref<SceneObject> VS_PlayerManager::GetSpawnTransform(int playerIndex) {
    if (!UsesSpawnPoints()) {
        LogInfo("Spawn list is null");
        if (!origin)
            origin = CreateEmpty("Origin");
        return origin;
    }
    // Pulls an index from outside to the nearest end: with 4 points, 0 gives the first and 9 the
    // last. The clamp needs at least one point, which UsesSpawnPoints has made sure of.
    const int index = std::clamp(playerIndex, 1, static_cast<int>(networkSpawns.size())) - 1;
    LogInfo("Player ID: " + std::to_string(network->Room().Me().number) +
            " Spawn Index: " + std::to_string(index));
    return networkSpawns[index];
}

void VS_PlayerManager::OnCreated() {
    if (!playerAvatar)
        LogError("MyNetworkManager is missing a reference to the player avatar prefab!");
    networkSpawns = FindAllByTag("Respawn");
    network->RoomEntered.Add(*this, &VS_PlayerManager::StartInEnteredRoom);
    network->PlayerEntered.Add(*this, &VS_PlayerManager::Greet);
    network->MasterChanged.Add(*this, &VS_PlayerManager::TakeOverInviting);
}

void VS_PlayerManager::OnFirstFrame() {
    const RoomClient& client = network->Client();
    const bool isOffline = client.IsInRoom() && !client.IsOnline();
    if (skipCreateOnStart || (isOffline && AppSettings::instance->DebugMode))
        return;
    if (!client.IsInRoom()) {
        LogInfo("Not Connected");
        return;
    }
    // Read and cleared in one step, before the master is told from the others, so that the flag of
    // this reload can't act again in the next level.
    const bool isReloading = std::exchange(*CoreSceneLoader::ReloadingLevel, false);
    if (!network->Room().IsMaster()) {
        // After a reload a client doesn't wait to be invited; a call that comes later finds its
        // avatar there.
        if (isReloading)
            NewPlayer(OtherPlayers());
        return;
    }
    CorePhotonLauncher::ListRoomUnlessPrivate();
    NewPlayer(OtherPlayers());
    AddFirstBot();
    // Those who came along from the last scene enter no room, and would wait for ever.
    InviteAll();
}

void VS_PlayerManager::StartInEnteredRoom() {
    const bool isAlone = AppSettings::instance->GameMode == AppSettings::GameNetWorkModeTypes::SinglePlayer;
    if (IsMine() && isAlone && !CoreUser::instance->GetNickName().empty())
        network->Client().SetNick(CoreUser::instance->GetNickName());
    // The others stop here and wait for the call that Greet sends from the master.
    if (!network->Room().IsMaster())
        return;
    NewPlayer(0);
    AddFirstBot();
}

void VS_PlayerManager::Greet(const RoomPlayer& newcomer) {
    if (!network->Room().IsMaster())
        return;
    if (SoundManager::instance)
        SoundManager::instance->PlayConnectedToRoom();
    Invite(newcomer.number);
}

void VS_PlayerManager::TakeOverInviting() {
    // The last master may have left before it had invited everybody.
    if (network->Room().IsMaster() && !skipCreateOnStart)
        InviteAll();
}

void VS_PlayerManager::InviteAll() {
    for (const auto& [number, player] : network->Room().Players())
        Invite(number);
}

void VS_PlayerManager::Invite(int player) {
    // The rank is counted at the moment of the call: the third to have entered gets 2 while the
    // two before it are still there.
    Call(Receivers::Player(player), &VS_PlayerManager::NewPlayer, RankOf(player));
}

// Both StartInEnteredRoom and OnFirstFrame can lead here, and newestBot keeps the second call from
// adding another. With two players and one bot in the roster the index is 1 + 1 + 1 = 3.
void VS_PlayerManager::AddFirstBot() {
    if (instantiateBot && !newestBot)
        NewBot(OtherPlayers() + 1 + MatchRoster::BotCount());
}
