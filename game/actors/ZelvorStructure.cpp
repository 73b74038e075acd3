/*
 * Gives everything that is built its shared behaviour: switching on and off, reacting to hits and
 * to the pointer, and being repaired, revived or recycled. Health bars, skins and health itself go
 * through the ActorVisualStatus on the same object, and where there is none those steps are left
 * out. Changes that concern the whole room are sent as remote calls and applied by private methods
 * on each receiving peer. Hovering and selection stay on this peer and together decide whether the
 * health bar shows.
 */
#include "game/actors/ZelvorStructure.h"

#include <algorithm>
#include <cmath>

#include "engine/network/Network.h"
#include "engine/sound/Sounds.h"
#include "game/actors/AskMatch.h"
#include "game/actors/MayCaller.h"
#include "game/actors/structures/WarpExtractorController.h"
#include "game/actors/visuals/ActorVisualStatus.h"
#include "game/actors/visuals/BriefEffect.h"
#include "game/actors/visuals/Remains.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/interaction/VRInteractor.h"

void ZelvorStructure::Describe(ClassOf<ZelvorStructure>& it) {
    it.Inherits<ZelvorActor>();
    it.Field("structureType", &ZelvorStructure::structureType);
    it.Field("structureActive", &ZelvorStructure::structureActive);
    it.Field("structureValue", &ZelvorStructure::structureValue);
    it.Field("hasExperience", &ZelvorStructure::hasExperience);
    it.Field("reviveSound", &ZelvorStructure::reviveSound);
    it.Field("hitEffect", &ZelvorStructure::hitEffect);
    it.Field("targetPoint", &ZelvorStructure::targetPoint);
    it.Event("StructureActiveEvent", &ZelvorStructure::StructureActiveEvent);
    it.Event("StructureInActiveEvent", &ZelvorStructure::StructureInActiveEvent);
    it.Event("StructureRevived", &ZelvorStructure::StructureRevived);
    it.Method("ActivateStructure", &ZelvorStructure::ActivateStructure);
    it.Method("DeactivateStructure", &ZelvorStructure::DeactivateStructure);
    // Anyone may repair, so AddHP judges each call itself. Revival and switching are registered
    // for the owner only.
    it.Remote("AddHP", &ZelvorStructure::AddHP, From::Anyone);
    it.Remote("Revive", &ZelvorStructure::Revive, From::Owner);
    it.Remote("SetStructureActive", &ZelvorStructure::SetStructureActive, From::Owner);
}

void ZelvorStructure::OnCreated() {
    ZelvorActor::OnCreated();
    DamageEvent.Add(*this, &ZelvorStructure::ShowHitEffect);
    Remains::ClearAway(transform.Position());
}

Ref<ActorVisualStatus> ZelvorStructure::Visuals() const {
    return object.Get<ActorVisualStatus>();
}

Vector3 ZelvorStructure::GetPreferredTargetPoint() {
    // The point is turned and moved with the structure, so attackers keep aiming at the same part
    // of it however it was placed.
    return transform.PointToWorld(targetPoint);
}

void ZelvorStructure::ActivateStructure() {
    // The flag changes before the event, so that listeners already find the new state.
    structureActive = true;
    StructureActiveEvent.Raise();
}

void ZelvorStructure::DeactivateStructure() {
    structureActive = false;
    StructureInActiveEvent.Raise();
}

void ZelvorStructure::TellNewcomer(int player) {
    ZelvorActor::TellNewcomer(player);
    // Sent whether on or off, because a template may start in either state. A copy that already
    // agrees does nothing with it.
    Call(Receivers::Player(player), &ZelvorStructure::SetStructureActive, structureActive);
}

void ZelvorStructure::SetStructureActive(bool active) {
    // Acts only on a difference, so a repeated call raises no second event. It goes through the
    // virtual methods, which lets a derived structure's own steps run on the other peers too.
    if (active && !structureActive)
        ActivateStructure();
    else if (!active && structureActive)
        DeactivateStructure();
}

// ---- Under attack

void ZelvorStructure::ShowHitEffect() {
    // The effect sits where the hit landed, but its direction is taken from the structure's own
    // position towards the attacker.
    if (hitEffect)
        ShowBriefly(*hitEffect, LastHitPosition, Quaternion::Look(LastHitByPosition - transform.Position()),
                    3);
}

// Picks the announcement for an attack. A turret or wall gives "ForcesAttack", and a base gives
// "BaseAttack" unless the mode is about bases. In such a mode the alarm is raised at the base's
// own gate as a side effect, except where the mode spares gates, and no announcement is named.
std::string ZelvorStructure::AttackVoice() {
    if (structureType != StructureType::CommandCenter)
        return "ForcesAttack";
    if (AskMatch::IsGivenUp(*this))
        return "";
    // Where bases are fought over, each has an alarm of its own.
    const ModeTraits& mode = ModeNow();
    if (!mode.isForBases)
        return "BaseAttack";
    if (const auto gate = object.GetBelow<WarpExtractorController>(); gate && !mode.areGatesSpared)
        gate->NotifyBaseUnderAttack();
    return "";
}

// ---- Under the pointer

void ZelvorStructure::Hover(Ref<VRInteractor> interactor) {
    const Ref<ActorVisualStatus> visuals = Visuals();
    if (!visuals || !visuals->healthBarObject)
        return;
    // Hover may be called again while the pointer rests here, and the exchange lets only the first
    // call pulse. As isHover starts out true, a structure just built gives no pulse until the
    // pointer has left it once.
    if (!std::exchange(isHover, true) && interactor)
        interactor->TriggerHapticPulse(35);
    visuals->ShowHealthBar(true);
}

void ZelvorStructure::HoverOff() {
    isHover = false;
    // A selected structure keeps its bar when the pointer moves away.
    if (const Ref<ActorVisualStatus> visuals = Visuals())
        visuals->ShowHealthBar(selected);
}

void ZelvorStructure::Select() {
    selected = true;
    if (SoundManager::instance)
        SoundManager::instance->PlayStructureSelected();
    if (const Ref<ActorVisualStatus> visuals = Visuals()) {
        visuals->ShowHealthBar(true);
        visuals->HighLightSelected();
    }
}

void ZelvorStructure::UnSelect() {
    selected = false;
    if (const Ref<ActorVisualStatus> visuals = Visuals())
        visuals->ShowHealthBar(false);
}

void ZelvorStructure::SetEnemySkinPvP() {
    if (!IsOnLocalTeam())
        SetEnemySkin();
}

void ZelvorStructure::SetEnemySkin() {
    // Aliens keep the skin they have.
    if (const Ref<ActorVisualStatus> visuals = Visuals(); visuals && actorType != ActorType::Alien)
        visuals->SetAlternativeSkin();
}

// ---- Repair and recycling

float ZelvorStructure::CalculateRecycleValue() const {
    // With a value of 200 and a ratio of 0.5 this gives 100.
    return structureValue * AppSettings::instance->recycleRatio;
}

float ZelvorStructure::CalculateRepairCost() const {
    const float whole = AppSettings::instance->repairCost * float(StartingHealth - CurrentHealth);
    // At a cost of 0.5 per point, 400 missing points come to 200; with 150 minerals at hand the
    // answer is 150. Health above the starting value would make the cost negative, so it ends at
    // 0.
    return std::max(std::min(whole, AskMatch::AvailableMinerals()), 0.0f);
}

void ZelvorStructure::ShowMaterializing() {
    network->Create("MaterializeSFX", transform.Position(), transform.Rotation());
}

void ZelvorStructure::AddHPBase(float health, bool showEffect) {
    // Created once by the caller, since the network object appears for all. Inside AddHP each peer
    // would create another.
    if (showEffect)
        ShowMaterializing();
    Call(To::All, &ZelvorStructure::AddHP, health);
}

void ZelvorStructure::AddHP(float health) {
    // A repair never takes away what somebody else has mended meanwhile.
    const bool isRepair = std::isfinite(health) && health >= float(CurrentHealth) && MayCaller::Help(*this);
    if (const Ref<ActorVisualStatus> visuals = Visuals(); visuals && isRepair)
        visuals->SetHealth(health);
}

void ZelvorStructure::ReviveStructure() {
    Call(To::All, &ZelvorStructure::Revive);
}

void ZelvorStructure::Revive() {
    if (!reviveSound.IsNone())
        sounds->PlayAt(reviveSound, transform.Position());
    // Alive comes before the visuals and the event, so that whoever listens to StructureRevived
    // finds a living structure.
    IsDead = false;
    if (const Ref<ActorVisualStatus> visuals = Visuals())
        visuals->SetVisualState(ActorVisualStatus::VisualState::Alive);
    SettleHealthSoon();
    StructureRevived.Raise();
}

void ZelvorStructure::Recycle(bool showEffect) {
    // Without this, any peer's call would go on to show the effect and ask for the removal of
    // something it doesn't own.
    if (ownerId != network->Room().Me().number)
        return;
    // The effect needs the structure's place, so it comes before the removal, and nothing here
    // touches the object afterwards.
    if (showEffect)
        ShowMaterializing();
    network->Destroy(object);
}
