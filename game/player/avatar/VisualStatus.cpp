/*
 * Turns a character's events and state into what is seen of it: its health bar, its body, and the
 * plates above its head. Death and respawn go through `SetVisualState`, which switches the hit
 * boxes and weapons and leaves the body to `ShowBody`; that lets it collapse or get up. `bodyHome`
 * ties these together: it holds the body's former parent while the body lies detached, and is null
 * otherwise. `OnLateFrame` brings a body that was left too far away back to its character, and
 * places the plates.
 */
#include "game/player/avatar/VisualStatus.h"

#include <algorithm>
#include <cmath>

#include "engine/maths/Numbers.h"
#include "engine/network/Network.h"
#include "engine/panels/Bar.h"
#include "engine/physics/Collider.h"
#include "engine/scenery/Drawn.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/visuals/CorruptedVisualization.h"
#include "game/actors/visuals/Floating.h"
#include "game/actors/visuals/UI_CombatText.h"
#include "game/command_ui/hud/PlayerHUDController.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/interaction/VRInteractor.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/avatar/AvatarModel.h"
#include "game/player/avatar/AvatarVisualStatus.h"
#include "game/player/avatar/DeadCharacter.h"
#include "game/player/avatar/LocomotionAvatarController.h"
#include "game/player/avatar/RagdollPlayerController.h"
#include "game/weapons/carrying/WeaponNetManager.h"

namespace {

// In metres.
constexpr float AboveEyes = 0.36f;
// Also the distance at which the far marker has its plain size.
constexpr float ShownWithin = 30;
constexpr float DoubledAt = 70;
/// Up to there, a name plate is as large to the eye at any distance, so that it can be read.
constexpr float SteadyWithin = 16;
/// A fallen body follows its character when that turns out to be so far away, as a newcomer may find.
constexpr float FarthestFromBody = 2;

/// In metres a second, at the chest.
constexpr float FallingSpeed = 1.7f;
constexpr float StunMarkerSeconds = 5;

}  // namespace

void VisualStatus::Describe(ClassOf<VisualStatus>& it) {
    it.Field("uiRoot", &VisualStatus::uiRoot);
    it.Field("uiRootFar", &VisualStatus::uiRootFar);
    it.Field("healthBar", &VisualStatus::healthBar);
    it.Field("head", &VisualStatus::head);
    it.Field("headCollider", &VisualStatus::headCollider);
    it.Field("bodyCollider", &VisualStatus::bodyCollider);
    it.Field("combatText", &VisualStatus::combatText);
    it.Field("stuntVisualizator", &VisualStatus::stuntVisualizator);
    it.Field("isBot", &VisualStatus::isBot);
}

void VisualStatus::OnCreated() {
    myCharacter = object.Get<ZelvorCharacter>();
    myCharacter->DamageEvent.Add(*this, &VisualStatus::OnHit);
    myCharacter->RestoreHealthEvent.Add(*this, &VisualStatus::OnDamage);
    myCharacter->DeathEvent.Add(*this, &VisualStatus::OnDeath);
    myCharacter->RespawnEvent.Add(*this, &VisualStatus::OnRespawn);
}

void VisualStatus::OnDestroyed() {
    // A fallen body hangs on no parent, so it wouldn't go with its character and has to be
    // destroyed here.
    if (avatar && avatar->Get<RagdollPlayerController>()->IsRagdoll())
        avatar->Destroy();
}

// One's own body is taken from the rig; for anybody else the avatar stays what `Wear` was given.
void VisualStatus::AssignCharacterAvatar() {
    if (myCharacter->myPlayerController)
        avatar = myCharacter->myPlayerController->LocalAvatar;
}

void VisualStatus::Wear(SceneObject& body) {
    // Has to come before the old body goes, as it clears `bodyHome`. Were that still set,
    // `Collapse` would take the new body of a dead character for one that already lies, and leave
    // it standing.
    GetUp();
    if (avatar)
        avatar->Destroy();
    avatar = body;
    ShowBody();
}

Ref<AvatarVisualStatus> VisualStatus::Looks() const {
    return avatar ? avatar->Get<AvatarVisualStatus>() : nullptr;
}

// ---- Life and death

void VisualStatus::OnDamage() {
    if (healthBar)
        healthBar->SetValue(myCharacter->HealthShare());
}

void VisualStatus::OnHit() {
    OnDamage();
    // One's own eyes would reel with it.
    if (avatar && !myCharacter->myPlayerController && playerState != VisualState::Dead)
        avatar->Get<LocomotionAvatarController>()->Flinch(AwayFromBlow());
}

void VisualStatus::OnDeath() {
    OnDamage();
    SetVisualState(VisualState::Dead);
}

void VisualStatus::OnRespawn() {
    OnDamage();
    SetVisualState(VisualState::Alive);
}

void VisualStatus::SetVisualState(VisualState newState) {
    const bool wasDead = std::exchange(playerState, newState) == VisualState::Dead;
    // Comes before `Looks` and `ShowBody`, which both go by the avatar.
    AssignCharacterAvatar();
    // Other states are remembered, but switch neither hit boxes nor weapons, and leave the body as
    // it is.
    if (newState != VisualState::Alive && newState != VisualState::Dead)
        return;
    const bool isAlive = newState == VisualState::Alive;
    for (const Ref<Collider>& hitBox : {headCollider, bodyCollider})
        if (hitBox)
            hitBox->SetEnabled(isAlive);
    constexpr float SecondsToTakeUpArms = 1.1f;
    // Ends the wait of an earlier respawn, which could otherwise run out after the character has
    // died again.
    CancelDelays(&VisualStatus::TakeUpArms);
    // Only the step from dead to alive waits. Being set alive twice shows the weapons at once, and
    // so does the first time if it wasn't dead before.
    if (myCharacter->myPlayerController && isAlive && wasDead)
        Delay(SecondsToTakeUpArms, &VisualStatus::TakeUpArms);
    else if (myCharacter->myPlayerController)
        ShowWeaponsToOthers(isAlive);
    isBodyLeft = isBodyLeft && !isAlive;
    // Only to themselves are the dead ghosts; the others see them lie.
    if (const Ref<AvatarVisualStatus> looks = Looks()) {
        looks->SetVisualState(myCharacter->myPlayerController ? newState : VisualState::Alive);
        looks->Land();
    }
    ShowBody();
}

void VisualStatus::ShowBody() {
    const Ref<AvatarModel> model = avatar ? avatar->Get<AvatarModel>() : nullptr;
    // One's own stays with one's hands.
    if (!model || myCharacter->myPlayerController)
        return;
    if (playerState == VisualState::Dead) {
        Collapse();
        // Its hit boxes are off, and team mates have to point at something to help it up.
        if (!isBodyLeft)
            DeadCharacter::PutOnBodyOf(*myCharacter);
        return;
    }
    // Does nothing for a body that stands, so this may be called again at any time, as `RestBody`
    // does.
    GetUp();
    model->Hold(isBodyResting);
}

void VisualStatus::Collapse() {
    // It already lies. Without this, each further call while dead would throw it again, and
    // `bodyHome` would be lost to the null parent it has by now.
    if (bodyHome)
        return;
    fallenAt = transform.Position();
    bodyHome = avatar->Parent();
    // The order matters: the ragdoll should hang on nothing that moves, and `RagdollOn` notes the
    // momentum that `ApplyForce` then adds to the throw.
    avatar->SetParent(nullptr);
    RagdollPlayerController& ragdoll = *avatar->Get<RagdollPlayerController>();
    ragdoll.RagdollOn(true);
    ragdoll.ApplyForce(AwayFromBlow() * FallingSpeed);
}

Vector3 VisualStatus::AwayFromBlow() const {
    const Vector3 away = (transform.Position() - myCharacter->LastHitByPosition).Flat().Normalized();
    // Normalizing fails when the blow came from the character's own spot or from straight above.
    // Then, or when nobody struck, it falls backwards from where its head looks.
    const bool hasStruck = myCharacter->LastHitBy && away.IsFinite() && away != Vector3::Zero;
    return hasStruck ? away : -head->transform.Forward().Flat().Normalized();
}

void VisualStatus::GetUp() {
    if (!bodyHome)
        return;
    // Called while the body is still where it fell, because it records the lying hips and feet in
    // the world. Only then does the avatar go back onto its character, and the getting up is
    // blended over that.
    avatar->Get<RagdollPlayerController>()->RagdollOn(false);
    avatar->SetParent(std::exchange(bodyHome, nullptr));
    avatar->transform.SetLocalPlace({}, {}, Vector3::One);
}

void VisualStatus::RestBody(bool rests) {
    // Kept even while the body lies, when `Hold` isn't reached; it takes effect once the character
    // lives again.
    isBodyResting = rests;
    ShowBody();
}

void VisualStatus::ShowWeaponsToOthers(bool show) const {
    // To be called only for a character with a rig, as `SetVisualState` makes sure of.
    const ZelvorPlayerController& rig = *myCharacter->myPlayerController;
    // The weapon is looked for upwards from the held item, since a hand may hold just a part of
    // it. Empty hands are passed over.
    for (const Ref<VRInteractor>& hand : {rig.RightHand, rig.LeftHand})
        if (const auto weapon =
                hand && hand->heldItem ? hand->heldItem->object.GetAbove<WeaponNetManager>() : nullptr)
            weapon->SetWeaponsVisibilityOnClients(show);
}

// ---- Above its head

void VisualStatus::ShowCombatText() const {
    constexpr float InView = 30;
    const RoomPlayer* owner = network->Room().FindPlayer(myCharacter->ownerId);
    // Bots, and characters whose owner isn't found in the room, go by their actor name.
    const std::string name = myCharacter->isBot || !owner ? myCharacter->actorName : owner->nick;
    const Vector3 place = head->transform.Position() + Vector3::Up * AboveEyes;
    const Ref<SceneObject> viewer = Viewer();
    const Ref<ZelvorCharacter> me = ZelvorCharacter::Local();
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    // One of the two says it: above the fallen, or among the news for who looks elsewhere.
    if (me && combatText && viewer && std::abs(BearingOf(place, viewer->transform)) < InView)
        UI_CombatText::At(*combatText, place)->ShowPlayerKilled(name, me->GetPlayerColor());
    else if (rig && rig->HUD)
        rig->HUD->ShowPlayerKilled(name, myCharacter->IsOnLocalTeam());
}

void VisualStatus::SetStunState(bool active) {
    // Only the beginning of a stun shows anything. The marker goes by itself after its 5 seconds,
    // and a call with false doesn't end it sooner.
    if (active && stuntVisualizator)
        CorruptedVisualization::Put(*stuntVisualizator, object,
                                    head->transform.Position() + Vector3::Up * (AboveEyes + 1),
                                    CorruptedVisualization::Stunned)
            ->DestroyAfter(StunMarkerSeconds);
}

void VisualStatus::OnLateFrame() {
    // Measured along the ground from where the character stood when it collapsed, not from the
    // body. Both calls in one frame bring the body over and let it fall there, and `fallenAt` is
    // set anew, so this doesn't repeat in the next frame.
    if (bodyHome && !isBodyLeft && (transform.Position() - fallenAt).Flat().Length() > FarthestFromBody) {
        GetUp();
        Collapse();
    }
    const Ref<SceneObject> camera = Viewer();
    const Vector3 place = head->transform.Position() + Vector3::Up * AboveEyes;
    // Without a camera any direction will do, but it can't be zero, since the plates are turned by
    // it.
    const Vector3 away = camera ? place - camera->transform.Position() : Vector3::Forward;
    const float distance = away.Length();
    // One's own character has no plate, but a bot has one even where it is one's own.
    const bool hasPlate = avatar && (isBot || !IsMine()) && playerState != VisualState::Dead &&
                          !myCharacter->isInVehicle && !myCharacter->isJoining;
    const AppSettings& settings = *AppSettings::instance;
    const bool isHiddenFromOnlookers =
        settings.SpectatorCameraEnabled && !settings.SpectatorCamPlayersBarsEnabled;
    ShowingUI = hasPlate && distance <= ShownWithin && !isHiddenFromOnlookers;
    uiRoot->SetActive(ShowingUI);
    // The smaller size counts: 0.5 at 8 m and 1 at 16 m, but 1.43 instead of 1.88 at 30 m. From
    // about 21 m on the first one wins, and the plate begins to look smaller with distance.
    if (ShowingUI)
        Float(*uiRoot, place, away,
              std::min(Blend(1.0f, 2.0f, distance / DoubledAt), distance / SteadyWithin));
    if (!uiRootFar)
        return;
    // In team games this stands in whenever the plate isn't shown: beyond 30 m, but also nearer
    // when the bars are hidden from onlookers.
    const bool isMarked = hasPlate && !ShowingUI && AppSettings::instance->IsPlayingInTeams();
    uiRootFar->SetActive(isMarked);
    if (!isMarked)
        return;
    // Grows in step with the distance, so it looks equally large from anywhere.
    Float(*uiRootFar, place, away, distance / ShownWithin);
    uiRootFar->GetBelow<Drawn>()->SetColour(
        "colour", myCharacter->IsOnLocalTeam() ? settings.allyColor : settings.enemyColor);
}

void VisualStatus::Float(SceneObject& plate, Vector3 place, Vector3 away, float size) const {
    // Turned along the line of sight, not towards the viewer: its forward points away from the
    // camera.
    plate.transform.SetPlace(place, Quaternion::Look(away));
    plate.transform.SetLocalScale(Vector3::One * size);
}
