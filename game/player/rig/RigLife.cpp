/*
 * Takes the player from death back into play, and places the rig in a map. CharacterDied disables
 * movement and weapons, then either starts the ReSpawn routine or calls StayDead when the allowed
 * deaths are used up. ReSpawn and RevivePlayer are the two ways back: both run Awaken, a placement
 * and Welcome, and respawning ends a second later in RespawnCompleted. Blink darkens the view
 * while the rig drops to the ground, and the shared looksAway can make it close again. Where a
 * heading is set, that comes before the placement.
 */
#include "game/player/rig/RigLife.h"

#include <algorithm>

#include "engine/maths/Numbers.h"
#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/ragdolls/SolidGround.h"
#include "engine/scenery/Vignette.h"
#include "engine/time/Routine.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/command_ui/hud/PlayerHUDController.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/foundation/utilities/Dice.h"
#include "game/interaction/haptics/KeltarsBhapticsPlayer.h"
#include "game/match/GameControllerBase.h"
#include "game/match/modes/MatchMode.h"
#include "game/player/PersonalInventoryController.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/avatar/LocomotionAvatarController.h"
#include "game/player/flat/FPSController.h"
#include "game/player/movement/JetPack.h"
#include "game/player/movement/RigTravel.h"
#include "game/player/rig/StartRing.h"
#include "game/world/WorldBuilder.h"

namespace {

/// So long the fallen of a squad see where they lie, before they rise above the field.
constexpr float SecondsBeforeRising = 2;

/// Whatever ends the routine that has shut them, they open.
struct Lids {
    Ref<Vignette> view;

    ~Lids() {
        if (view)
            view->darkness = 0;
    }
};

Quaternion UprightPart(const Transform& place) {
    return Quaternion::Euler(0, place.Rotation().ToEuler().y, 0);
}

/// Where players come into a map: three steps before its menu, or at the stage that the others have reached.
Vector3 StartOfMap(const Transform& menu) {
    constexpr float BeforeMenu = 3, Uphill = 2.5f, AnyDepth = 10000;
    Vector3 start = menu.Position() + menu.Forward() * BeforeMenu;
    if (MatchMode::played && AppSettings::instance->gameState == GameState::GameInProgress)
        start = MatchMode::played->PlaceOfNewcomers().value_or(start);
    // The ray starts 2.5 above the start, so ground that rises by less than that is still found.
    // Without a hit the point is used as it is.
    const std::optional<Hit> ground =
        physics->Ray(start + Vector3::Up * Uphill, -Vector3::Up, AnyDepth, LayersForRays, Triggers::Skip);
    return ground ? ground->point : start;
}

}  // namespace

// ---- Death

void RigLife::CharacterDamaged() {
    if (HUD && !IsDead())
        HUD->ShowDamage();
}

void RigLife::CharacterDied() {
    movementEnabled = fireWeaponsEnabled = false;
    // A death within a second of the last return would otherwise still get that RespawnCompleted,
    // which clears respawning and resets the HUD in the middle of the new wait.
    CancelDelays(&RigLife::RespawnCompleted);
    if (const Ref<JetPack> jetPack = object.Get<JetPack>())
        jetPack->ForceLand();
    LayDownCommands();
    // Others can help it up there.
    PutDown();
    if (gameController)
        TellOfDeath();
    if (HUD)
        HUD->ShowPlayerDied();

    // CountDeath raises the counter, so it must run just once for a death. Without a
    // gameController nothing is counted and ReSpawn starts.
    if (gameController && !CountDeath())
        StayDead();
    else
        respawn = Start(ReSpawn());
}

void RigLife::CatchFallOutOfWorld() {
    constexpr int Fatal = 1000;
    // A limit of 0 means none, and a missing gameController gives 0 too, so below the return there
    // is one.
    const float limit = gameController ? gameController->lowerHeightLimit : 0;
    if (limit == 0 || climbingEnabled || transform.Position().y >= limit)
        return;
    if (const Ref<JetPack> jetPack = object.Get<JetPack>())
        jetPack->ForceLand();
    const Ref<SceneObject> start = gameController->GetPlayerSpawnTransform(0, object);
    // If the spawn is the rig itself, its position is the one under the world, so the origin is
    // taken instead. Moving comes before the damage, so that the player dies there and not below
    // the limit.
    PlaceAt(start.Get() == &object ? Vector3::Zero : start->transform.Position());
    if (myCharacter)
        myCharacter->TakeDamage(Fatal, DamageType::KillVolume, 0, myCharacter->object, myCharacter->object);
}

void RigLife::TellOfDeath() {
    GameControllerBase& hub = *gameController;
    const AppSettings& settings = *AppSettings::instance;
    hub.AddPlayerDeath();
    if (settings.IsPlayingInVersusMode()) {
        hub.AddPlayerAvatarKill(*myCharacter);
        if (HUD)
            HUD->ShowKiller(myCharacter->KilledById);
    }
    if (hub.players.size() > 1 && (hub.SquadModeActive() || ModeNow().helpsUpFallen))
        myCharacter->InstantiateDeathBeaconBase();
}

bool RigLife::CountDeath() {
    GameControllerBase& hub = *gameController;
    const std::optional<int> last = hub.LastDeath();
    // With a last death of 3 and a counter at 0, the first two deaths give 1 and 2 and return
    // true, and the third gives 3 and returns false. Without a last death there is no limit.
    ++hub.currentRespawnNumber;
    return !last || hub.currentRespawnNumber < *last;
}

void RigLife::StayDead() {
    // A ghost may look around.
    movementEnabled = true;
    repairEnabled = respawning = false;
    myCharacter->UnparentBody();
    if (HUD) {
        HUD->ShowPlayerDiedWithOutRespawns();
        HUD->ShowYouDied();
    }
    // The hub sees to the end of a whole team.
    const auto isDead = [](const Ref<ZelvorCharacter>& one) { return one->IsDead; };
    if (ModeNow().IsFreeForAll() && std::ranges::count_if(FindAll<ZelvorCharacter>(), isDead) == 1)
        gameController->SetGameEnded(false);
}

// ---- Coming back

Routine RigLife::ReSpawn() {
    respawning = true;
    const Ref<GameControllerBase> hub = gameController;
    const float wait = hub ? hub->GetPlayerRespawnTime(false) : AppSettings::instance->playerRespawnDelay;
    // In squad mode a wait of 10 s becomes 2 s on the ground and 8 s above, so the total stays the
    // same. A wait of 2 s or less is spent lying.
    const bool rises = hub && hub->SquadModeActive() && wait > SecondsBeforeRising;
    co_await Seconds(rises ? SecondsBeforeRising : 0);
    if (rises && IsDead() && AppSettings::instance->gameState != GameState::GameEnded)
        SetEditorClimber(true);
    co_await Seconds(rises ? wait - SecondsBeforeRising : wait);
    // The death may have ended during the wait, and then nobody is placed again.
    if (!IsDead()) {
        respawning = false;
        co_return;
    }

    // Only now, since rivals and gates have moved or fallen meanwhile.
    const Ref<SceneObject> spawn =
        hub ? hub->GetPlayerSpawnTransform(myCharacter->teamId, myCharacter->object) : myCharacter->object;
    const Vector3 position = spawn->transform.Position();
    const Quaternion heading = UprightPart(spawn->transform);
    Awaken();
    LoadWeapons();
    if (IsGiant()) {
        MoveGiantsBody(position, heading);
    } else {
        // Keys can't fight from above, as a giant's hands can.
        if (const Ref<FPSController> flat = *FPSController::active)
            flat->ShowFromAbove(false);
        Face(heading);
        MovePlayerToPosition(position);
    }
    Welcome();
}

void RigLife::RevivePlayer() {
    if (!myCharacter)
        return;
    // Stopped first, or the old ReSpawn would run on and could act on a later death with what is
    // left of its wait. Unlike ReSpawn, this way back keeps the place and refills no weapons.
    respawn.Stop();
    SetEditorClimber(false);
    repairEnabled = true;
    isOnVehicle = false;
    currentVehicle = nullptr;
    Awaken();
    transform.SetRotation(UprightPart(transform));
    MovePlayerToPosition(transform.Position());
    Welcome();
}

void RigLife::Awaken() {
    failedLanding = false;
    movementEnabled = fireWeaponsEnabled = true;
    myCharacter->ActorRespawn();
}

void RigLife::Welcome() {
    SoundManager::instance->PlayRespawn();
    if (const Ref<KeltarsBhapticsPlayer> vest = KeltarsBhapticsPlayer::Worn())
        vest->PlayEffect(KeltarsBhapticsPlayer::Effect::Healing, false, false);
    myCharacter->TeleportCompleted();
    if (HUD)
        HUD->ShowRespawned();
    Delay(1, &RigLife::RespawnCompleted);
}

void RigLife::RespawnCompleted() {
    respawning = false;
    if (HUD)
        HUD->ResetHUD();
}

// ---- Out of the air

float RigLife::HeightInTheAir() const {
    constexpr float Knee = 0.5f, Deepest = 500;
    if (isOnVehicle || isJumping || climbingEnabled)
        return 0;
    // The search starts 0.5 above the feet, so a floor slightly over them is found as well. That
    // gives a negative height, which counts as 0 like anything under 0.5. Feet at 3 over ground at
    // 1 give 2.
    const Vector3 feet = RigTravel::Feet(*ZelvorPlayerController::instance);
    const auto ground = LocalAvatar->Get<SolidGround>()->Below(feet + Vector3::Up * Knee, Deepest);
    const float height = ground ? feet.y - ground->point.y : 0;
    return height < Knee ? 0 : height;
}

void RigLife::PutDown(bool isTurned) {
    const bool isFlat = AppSettings::instance->FPSMode;
    // Only one blink runs at a time. While one is on, looksAway makes it close again, and it then
    // measures the height anew.
    if (!isFlat && blink.IsDone())
        blink = Start(Blink(isTurned));
    else
        // Eyes that are just opening shut again.
        looksAway = !isFlat;
    // With keys the dead fall by themselves.
    if (isFlat && !IsDead())
        object.Get<JetPack>()->Fall();
}

void RigLife::LookAway() {
    looksAway = !AppSettings::instance->FPSMode;
    if (looksAway && blink.IsDone())
        blink = Start(Blink(false));
}

Routine RigLife::Blink(bool isTurned) {
    constexpr float FadeSeconds = 0.15f;
    Lids lids{trackingSpaceRoot->GetBelow<Vignette>()};
    float& darkness = lids.view->darkness;
    if (isTurned)
        darkness = 1;
    // A floor that is about to go still bears until then.
    co_await NextFrame();
    if (!isTurned && !looksAway && HeightInTheAir() == 0) {
        // On this path the darkness hasn't been touched, so the destructor of Lids must leave it
        // alone, which it does for a null view.
        lids.view = nullptr;
        co_return;
    }
    for (bool isDown = false; !isDown || darkness > 0 || looksAway; co_await NextFrame()) {
        // A menu that is opened meanwhile has to be seen, also when it stops the game.
        const float step = Game::Current()->clock.RealFrameTime() / FadeSeconds;
        // Read before the step, so that the rig moves only in a frame after the view has become
        // fully dark. At 0.015 s a frame each step is 0.1, and closing takes about ten frames.
        const bool wasDark = darkness >= 1;
        darkness = MoveToward(darkness, isDown ? 0 : 1, step);
        // A new request sends the lids back to closing, and with isDown false the drop below is
        // done again.
        if (std::exchange(looksAway, false)) {
            isDown = false;
        } else if (!isDown && wasDark) {
            isDown = true;
            transform.SetPosition(transform.Position() - Vector3::Up * HeightInTheAir());
            ZelvorPlayerController::instance->OnSnapTurnCompleted();
        }
    }
}

// ---- Placement

void RigLife::MovePlayerToPosition(Vector3 position) {
    constexpr float Elbowroom = 1, Aside = 1.5f;
    constexpr int PlacesAside = 8;
    // Only bots and actors with a ZelvorCharacter make a place taken. The player's own is left
    // out, or it would block itself.
    const auto isAnother = [&](const Ref<Collider>& collider) {
        const Ref<ZelvorActor> actor = collider->object.GetAbove<ZelvorActor>();
        return actor && actor != myCharacter &&
               (actor->actorType == ZelvorActor::ActorType::Bot || actor->object.Get<ZelvorCharacter>());
    };
    const auto isTaken = [&](Vector3 place) {
        return std::ranges::any_of(physics->InSphere(place, Elbowroom, LayersNamed({"Alive"})), isAnother);
    };
    if (isTaken(position)) {
        // Eight places 1.5 away are asked for and judged by the same rule. If none is free, a
        // random step aside is taken unchecked.
        std::vector<Vector3> free = GetPlayerSpawnPositions(PlacesAside, Aside, position);
        std::erase_if(free, isTaken);
        // Any of them, since others may be looking for one in the same frame.
        position = free.empty() ? position + dice->InSphere().Flat() * Aside : dice->Pick(free);
    }
    PlaceAt(position);
    if (LocalAvatar)
        LocalAvatar->Get<LocomotionAvatarController>()->ResetAvatar();
}

void RigLife::MovePlayerTo(const Transform& place) {
    Face(place.Rotation());
    PlaceAt(place.Position());
}

// Takes the head's own turn out, so that the look and not the rig ends up at the heading: for 90
// degrees and a head turned by 30, the rig gets 60.
void RigLife::Face(Quaternion heading) {
    // In a headset the head stays turned to whatever was pressed last, such as the panel that led here.
    transform.SetRotation(heading * RigTravel::Heading(*ZelvorPlayerController::instance).Inverse());
}

void RigLife::MovePlayerToPositionDelayed() {
    // The target is where the rig already is, so the point is that MovePlayerToPosition steps
    // aside from others there. The master and giants are left alone.
    if (!network->Room().IsMaster() && !IsGiant())
        MovePlayerToPosition(transform.Position());
}

void RigLife::OnWorldBuilt() {
    constexpr float RingRadius = 2;
    // Where sides fight, the mode has put a newcomer among its own by now.
    const bool isPlaced = GameControllerBase::IsRunning() && AppSettings::instance->IsPlayingInVersusMode();
    if (const Ref<SceneObject> menu = WorldBuilder::instance->gameUI; menu && !isPlaced) {
        const Vector3 front = StartOfMap(menu->transform);
        Vector3 start = front;
        const auto& players = network->Room().Players();
        const auto rank =
            std::size_t(std::distance(players.begin(), players.find(network->Room().Me().number)));
        // The first player keeps the front, and rank 1 gets ring[0]. With a ring of four, rank 5
        // finds no place in it and stays with the front, where MovePlayerToPosition looks for
        // room.
        if (rank > 0) {
            const int places = AppSettings::instance->IsPlayingInVersusMode() ? 8 : 4;
            if (const std::vector<Vector3> ring = GetPlayerSpawnPositions(places, RingRadius, start);
                rank <= ring.size())
                start = ring[rank - 1];
        }
        Face(Quaternion::Euler(0, 180, 0) * UprightPart(menu->transform));
        MovePlayerToPosition(start);
        // Every peer has its own, so each player finds it right ahead, wherever there was room. Down a slope
        // it would be out of sight.
        const Vector3 feet = RigTravel::Feet(*ZelvorPlayerController::instance);
        // Keeps the menu as far from the feet as it was from the front: if the player has ended up
        // 2 to the side, the menu goes 2 to the side as well.
        Vector3 place = menu->transform.Position() + feet - front;
        place.y = std::max(place.y, feet.y);
        menu->transform.SetPosition(place);
    }
    if (myCharacter)
        myCharacter->TeleportCompleted();
    if (inventoryController)
        inventoryController->RefreshInventory();
}
