/*
 * Runs one placement from ghost to structure. Begin creates the ghost and its carrier on the
 * network and joins them on the other copies through SetAsChild. While the tool aims, MoveTo,
 * ChangeMaterial and ShowZoneOf keep place, colour and zone up to date on the carrier.
 * MaterializeStructure then builds and pays, or End drops the plan; both ways finish in End, which
 * removes ghost and carrier. MaterializeStructure reads `selected`, so it has to be called on the
 * object that Begin returned.
 */
#include "game/command_ui/placement/Materializer.h"

#include "engine/input/Input.h"
#include "engine/log/Log.h"
#include "engine/maths/Numbers.h"
#include "engine/network/Network.h"
#include "engine/network/NetworkView.h"
#include "engine/physics/Physics.h"
#include "engine/scenery/Camera.h"
#include "engine/scenery/Drawn.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/ZelvorStructure.h"
#include "game/command_ui/multitool/VRRemoteInteractor.h"
#include "game/command_ui/placement/SpawnBlockedController.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/interaction/VRInput.h"
#include "game/interaction/VRInteractor.h"
#include "game/interaction/haptics/KeltarsBhapticsPlayer.h"
#include "game/match/GameControllerBase.h"
#include "game/match/WaveManager.h"
#include "game/player/ZelvorPlayerController.h"

namespace {

/// Where a ghost waits until the beam meets something.
constexpr Vector3 OutOfSight{0, -1000, 0};

}  // namespace

void Materializer::Describe(ClassOf<Materializer>& it) {
    it.Field("validPositionMaterial", &Materializer::validPositionMaterial);
    it.Field("outOfRangeMaterial", &Materializer::outOfRangeMaterial);
    it.Remote("SetAsChild", &Materializer::SetAsChild, From::Owner);
    it.Remote("MaterializeStructureNetwork", &Materializer::MaterializeStructureNetwork, From::Owner);
}

void Materializer::OnCreated() {
    if (SoundManager::instance)
        SoundManager::instance->PlayTeleported();
}

// A beacon may be placed by the dead, and in squad mode so may anything else. Without a local
// character the answer is false; Begin refuses that case by itself.
bool Materializer::HasToWaitForReturn(const StructureData& structure) {
    const Ref<GameControllerBase> hub = GameControllerBase::instance;
    const Ref<ZelvorCharacter> builder = ZelvorCharacter::Local();
    return builder && builder->IsDead && structure.id != StructureData::BeaconId &&
           !(hub && hub->SquadModeActive());
}

Ref<Materializer> Materializer::Begin(const StructureData& structure) {
    const Ref<GameControllerBase> hub = GameControllerBase::instance;
    if (!hub || !hub->waveManager || !ZelvorCharacter::Local() || HasToWaitForReturn(structure))
        return nullptr;

    // The ghost comes first: if it cannot be created, there is no carrier yet to take back.
    const Ref<SceneObject> ghost = network->Create(structure.previsPrefab, OutOfSight, Quaternion::Identity);
    if (!ghost)
        return nullptr;
    const auto made = network->Create("Materializer", OutOfSight, Quaternion::Identity)->Get<Materializer>();
    made->selected = structure;
    // The structure starts out turned the way the player looks; Heading goes on from there.
    made->heading = Camera::Main()->transform.Rotation().ToEuler().y;
    // Buffered, so that a player who joins during the placement also gets the ghost attached to
    // its carrier.
    made->Call(To::AllBuffered, &Materializer::SetAsChild, ghost->Get<NetworkView>()->id);
    return made;
}

void Materializer::End() {
    // The zone's mark is put out first, because it belongs to the scene and would stay lit after
    // the carrier is gone.
    ShowZoneOf(std::nullopt);
    if (previs) {
        // Ghost and carrier are two network objects. The ghost is detached and destroyed by
        // itself, before the carrier that was its parent goes.
        previs->SetParent(nullptr);
        network->Destroy(*previs);
    }
    network->Destroy(object);
}

// The number in a call could name any view, so its owner must be the player who made the call. An
// unknown number gives none as well.
Ref<SceneObject> Materializer::CallersObject(int viewId) {
    const Ref<NetworkView> view = NetworkView::Find(viewId);
    return view && view->Owner() == network->Caller().player ? Ref<SceneObject>(view->object) : nullptr;
}

void Materializer::SetAsChild(int viewId) {
    const Ref<SceneObject> ghost = CallersObject(viewId);
    // An actor would go with the ghost, on this peer alone.
    if (!ghost || ghost->Parent() || ghost->Get<Materializer>() || ghost->Get<ZelvorActor>()) {
        LogError("Materializer. SetAsChild. View is null");
        return;
    }
    previs = ghost;
    previs->SetParent(object);
    // With no offset of its own the ghost stands exactly where the carrier does, which is why
    // MaterializeStructure can build at the carrier's place and rotation.
    previs->transform.SetLocalPlace({}, Quaternion::Identity, Vector3::One);
    // ChangeMaterial acts on changes only, so the first dressing has to happen here, by whatever
    // `inRange` says by now.
    DressGhost();
}

// Wheel and stick add to `heading` for good. The roll is only an offset on top of it, worked out
// afresh in each call.
float Materializer::Heading(const VRRemoteInteractor& tool) {
    constexpr float DegreesANotch = 8, DegreesASecond = 720;
    const AppSettings& settings = *AppSettings::instance;
    if (settings.FPSMode)
        return heading += DegreesANotch * input->mouse.wheel;
    // The stick's turn is scaled by frame time: pushed fully aside at 90 frames a second, it gives
    // 720 / 90 = 8 degrees a frame.
    if (settings.spawnRotateWithJoystick && tool.interactor())
        return heading += DegreesASecond * FrameTime() * tool.interactor()->vrInput->PadPosition().x;
    // Twice the wrist's turn, since no wrist goes all the way round.
    const float roll = tool.pointerTransform->transform.Rotation().ToEuler().z;
    // The roll at the first call counts as zero, so the ghost does not jump to the angle at which
    // the hand happens to be.
    if (!firstRoll)
        firstRoll = roll;
    // A roll that goes from 10 to 40 degrees turns the ghost by 60. Should the angle wrap round by
    // 360, the result shifts by 720, two whole turns, and the ghost looks the same.
    return heading + 2 * (roll - *firstRoll);
}

void Materializer::MoveTo(Vector3 point, const VRRemoteInteractor& tool) {
    // On a grid of 2 m, 5.2 becomes 3 * 2 = 6. A step of zero or less leaves the value alone,
    // which also keeps the division from zero.
    const auto snapped = [&](float value, float step) {
        return tool.snapToGrid && step > 0 ? float(RoundToEven(value / step)) * step : value;
    };
    // Height is never snapped, so the ghost stays on the ground that was hit. `heading` keeps its
    // exact value too: from 0, three notches of 8 degrees make 24, which snaps to 45, while two
    // make 16 and snap to 0.
    transform.SetPlace({snapped(point.x, tool.gridSize), point.y, snapped(point.z, tool.gridSize)},
                       Quaternion::Euler(0, snapped(Heading(tool), tool.snapAngle), 0));
}

void Materializer::Hide() {
    transform.SetPosition(OutOfSight);
}

void Materializer::ChangeMaterial(bool isInRange) {
    // The new state is stored even when no ghost is attached yet, and SetAsChild dresses it
    // accordingly. Repeating the same state touches no materials.
    if (std::exchange(inRange, isInRange) != isInRange && previs)
        DressGhost();
}

void Materializer::DressGhost() const {
    for (const Ref<Drawn>& part : previs->GetAllBelow<Drawn>())
        part->material = inRange ? validPositionMaterial : outOfRangeMaterial;
}

void Materializer::ShowZoneOf(const std::optional<Hit>& hit) {
    const auto zone = hit ? SpawnBlockedController::At(hit->point) : nullptr;
    // Only a change of zone does anything, so this may be called in each frame. Without a hit the
    // zone is none, which puts out the last one.
    if (zone == spawnBlocked)
        return;
    if (spawnBlocked)
        spawnBlocked->UnHover();
    spawnBlocked = zone;
    if (zone)
        zone->Hover();
}

// When there is no local character, or the network creates nothing, nothing is paid or announced,
// but the placement still ends.
void Materializer::MaterializeStructure() {
    const Ref<ZelvorCharacter> builder = ZelvorCharacter::Local();
    const Ref<SceneObject> built =
        builder ? network->Create(selected->prefab, transform.Position(), transform.Rotation()) : nullptr;
    if (built) {
        GameControllerBase& hub = *GameControllerBase::instance;
        // Paid only once the structure exists, so a failed creation costs nothing.
        if (!AppSettings::instance->UnlimitedResources)
            hub.purse.minerals -= float(selected->cost);
        ZelvorPlayerController::instance->currentSupply += selected->supply;
        if (const Ref<ZelvorActor> actor = ZelvorActor::Of(built))
            actor->actorSupply = selected->supply;
        if (selected->id == StructureData::ArmoryId)
            hub.armory = built;

        network->Create("MaterializeSFX", transform.Position(), transform.Rotation());
        const int viewId = built->Get<NetworkView>()->id;
        // Sent before End destroys this object, since the call travels through it. Each copy sets
        // the team and activates the structure for itself.
        Call(To::All, &Materializer::MaterializeStructureNetwork, viewId, builder->teamId);
        // For those who join later.
        hub.SetStructureParameters(builder->teamId, viewId);
        hub.Stats.AddStructureCreate(selected->prefab);
        if (const auto vest = KeltarsBhapticsPlayer::Worn())
            vest->PlayEffect(KeltarsBhapticsPlayer::Effect::Spawn,
                             AppSettings::instance->mainHand == AppSettings::MainHand::Left);
        Built->Raise(selected->id, built);
    }
    End();
}

void Materializer::MaterializeStructureNetwork(int viewId, int teamId) {
    const Ref<SceneObject> built = CallersObject(viewId);
    if (!built)
        return;
    // The team comes before the activation, so the structure already has its side when it starts
    // to work.
    if (const Ref<ZelvorActor> actor = built->Get<ZelvorActor>())
        actor->teamId = teamId;
    if (const Ref<ZelvorStructure> structure = built->Get<ZelvorStructure>())
        structure->ActivateStructure();
    SoundManager::instance->PlayMaterialize();
}
