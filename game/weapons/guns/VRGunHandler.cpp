// The life of a `VRGunHandler`, its trigger and its chamber.

#include "game/weapons/guns/VRGunHandler.h"

#include "engine/maths/Numbers.h"
#include "engine/objects/Create.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/interaction/VREvent.h"
#include "game/weapons/AskPlayer.h"
#include "game/weapons/ammunition/VisualAmmo.h"
#include "game/weapons/guns/GunEffects.h"
#include "game/weapons/parts/VRGunSlide.h"
#include "game/weapons/parts/VRLoadableBullet.h"
#include "game/weapons/parts/VRMagazine.h"

namespace {

constexpr int ShotsOfABurst = 3;
constexpr float LoweringTime = 0.18f;
/// A pull that comes no more seconds too early is fired as soon as the gun is ready.
constexpr float LongestEarlyPull = 0.15f;

}  // namespace

void VRGunHandler::AttachmentPrefabs::Describe(ClassOf<AttachmentPrefabs>& it) {
    it.Field("attachmentPrefab", &AttachmentPrefabs::attachmentPrefab);
    it.Field("attachmentReceiver", &AttachmentPrefabs::attachmentReceiver);
    it.Field("startLoaded", &AttachmentPrefabs::startLoaded);
    it.Field("isPrefab", &AttachmentPrefabs::isPrefab);
}

void VRGunHandler::Describe(ClassOf<VRGunHandler>& it) {
    it.Inherits<VRInteractableItem>();
    it.Inherits<GunSettings>();
    it.Field("slide", &VRGunHandler::slide);
    it.Field("secondHeld", &VRGunHandler::secondHeld);
    it.Field("attachmentId", &VRGunHandler::attachmentId);
    it.Field("attachmentPrefabs", &VRGunHandler::attachmentPrefabs);
    it.Field("aiWeapon", &VRGunHandler::aiWeapon);
    it.Event("Fired", &VRGunHandler::Fired);
    it.Event("SlideReleased", &VRGunHandler::SlideReleased);
    it.Method("BotAction", &VRGunHandler::BotAction);
    it.Method("ToggleFireLock", &VRGunHandler::ToggleFireLock);
    it.Method("SlideRelease", &VRGunHandler::SlideRelease);
    it.Method("Eject", &VRGunHandler::Eject);
}

void VRGunHandler::OnCreated() {
    VRInteractableItem::OnCreated();
    effects = object.Get<GunEffects>();
    layers = LayersNamed(shootLayers, ignoreShootLayers);
}

void VRGunHandler::Init() {
    FitAttachments();
    RefreshOwnership();
    VRInteractableItem::Init();
}

void VRGunHandler::FitAttachments() {
    for (const AttachmentPrefabs& entry : attachmentPrefabs) {
        if (!entry.startLoaded || !entry.attachmentPrefab)
            continue;
        const Ref<SceneObject> part =
            entry.isPrefab ? Create(*entry.attachmentPrefab, {.parent = object}) : entry.attachmentPrefab;
        part->GetBelow<VRAttachment>()->AttachToGunHandler(*entry.attachmentReceiver);
    }
}

void VRGunHandler::RefreshOwnership() {
    // A bot's gun may be run by this peer and still not be this player's, so its counter stays
    // hidden.
    weaponIsMine = IsMine() && !(heldByCharacter && heldByCharacter->isBot);
    if (const Ref<VisualAmmo> counter = object.Get<VisualAmmo>())
        counter->ShowUI(weaponIsMine);
}

// With nobody holding it, this leaves recoil, lowering and pause as they are. An overshoot lasts
// one step: with 0.01 left, a step of 0.03 gives -0.02, and the next step makes that 0, so a
// waiting gun saves up no shots.
void VRGunHandler::Step() {
    if (!heldBy && !aiWeapon)
        return;
    const float step = FrameTime();
    recoil.Recover(step);
    lowering = Clamp01(lowering + (isLowered ? step : -step) / LoweringTime);
    VRInteractableItem::Step();

    // What a step overshoots counts toward the next shot, so the rate doesn't depend on the step.
    untilReady = untilReady > 0 ? untilReady - step : 0;
    // The action works itself in the second half of the pause: with a `fireRate` of 0.8, once less
    // than 0.4 is left. It comes before the trigger is followed, so that a shot in this step finds
    // the chamber fed.
    if (NeedsWorking() && untilReady < fireRate / 2 && (aiWeapon || IsHeldOnScreen()))
        AutomaticPull();
    FollowTrigger();
}

// ---- The trigger

void VRGunHandler::ACTION(Ref<VRInteractor> hand) {
    if (hand && !hand->heldItem)
        VRInteractableItem::ACTION(hand);
    else
        BotAction();
}

// During the pickup a pull is only remembered. `FollowTrigger` acts on it once the gun has
// arrived, if the trigger is still down.
void VRGunHandler::BotAction() {
    isPulledEarly = isPickingUp && !IsForbidden();
    if (!isPickingUp)
        AIAction();
}

// Begins a pull but leaves the shot to `FollowTrigger`. Clearing the count and the click lets a
// burst start from 0 and an empty gun click once more. "Action" is sent even when the trigger
// stays dead.
void VRGunHandler::AIAction() {
    // A pull that was meant for a panel must not fire once the beam has left it, or the pause is over.
    triggerHeld = firingMode != FiringMode::SAFE && !IsForbidden();
    shotsFiredWhileHeld = 0;
    hasClicked = false;
    VREvent::Send("Action", {Ref<VRGunHandler>(*this), hasBullet});
}

void VRGunHandler::ACTIONReleased(Ref<VRInteractor> hand) {
    if (hand)
        VRInteractableItem::ACTIONReleased(hand);
    AIACTIONReleased();
}

// The other modes are let go by `FollowTrigger`. An `aiWeapon` has to be let go here, because
// `IsTriggerDown` is always true for it and would keep the string going.
void VRGunHandler::AIACTIONReleased() {
    // A tap that begins and ends between two steps still fires its shot.
    if (firingMode == FiringMode::FULLY_AUTOMATIC && (shotsFiredWhileHeld > 0 || aiWeapon))
        TriggerReleased();
}

void VRGunHandler::TriggerReleased() {
    triggerHeld = false;
    CeaseFire();
}

void VRGunHandler::CeaseFire() {
    if (std::exchange(isFiring, false))
        CeasedFire.Raise();
}

bool VRGunHandler::IsTriggerDown() const {
    return aiWeapon || (heldBy && heldBy->vrInput->ActionPressed("ACTION"));
}

bool VRGunHandler::IsTriggerPulled() const {
    return AskPlayer::Owns(heldBy) && AskPlayer::MayFire() && heldBy->vrInput->TriggerPressure() >= 0.5f;
}

bool VRGunHandler::IsForbidden() const {
    return AskPlayer::Owns(heldBy) && !aiWeapon && !AskPlayer::MayFire();
}

// Fires at most once a step. The order matters: a remembered pull becomes an action, a finished
// one is let go, the pause is waited out, and only then comes the shot.
void VRGunHandler::FollowTrigger() {
    // Who pulls while the gun is still on its way means it.
    if (!isPickingUp && std::exchange(isPulledEarly, false) && IsTriggerDown())
        AIAction();
    if (!triggerHeld)
        return;
    // On a screen a pump works itself, so a held button is all that it needs.
    const bool repeats = firingMode == FiringMode::FULLY_AUTOMATIC || firingMode == FiringMode::BURST ||
                         (firingMode == FiringMode::PUMP_OR_BOLT_ACTION && IsHeldOnScreen());
    const bool isBurstOver = firingMode == FiringMode::BURST && shotsFiredWhileHeld >= ShotsOfABurst;
    // The first shot is owed even if the trigger is up again. After it a single-shot gun lets go
    // in the next step and needs a new pull; a burst lets go after three, or sooner with the
    // trigger.
    if (shotsFiredWhileHeld > 0 && (!repeats || isBurstOver || !IsTriggerDown()))
        return TriggerReleased();
    const bool worksItself = firingMode == FiringMode::PUMP_OR_BOLT_ACTION && (aiWeapon || IsHeldOnScreen());
    // A gun that neither repeats nor works itself isn't held up here, whatever is left of the
    // pause, and goes on to `Shoot`.
    if ((untilReady > 0 && (repeats || worksItself)) || (fireLock && worksItself)) {
        // A tap with 0.1 seconds to go is kept and fires when the pause ends; one with 0.3 to go
        // is dropped once the trigger is up.
        if (untilReady > LongestEarlyPull && !IsTriggerDown())
            TriggerReleased();
        return;
    }
    // This counts attempts, even on an empty chamber. Otherwise a held trigger would try a
    // single-shot gun again in every step.
    ++shotsFiredWhileHeld;
    Shoot();
}

void VRGunHandler::ClickDry() {
    CeaseFire();
    if (std::exchange(hasClicked, true))
        return;
    PlaySound(dryFireSound);
    RanDry.Raise();
}

// ---- The chamber

bool VRGunHandler::NeedsWorking() const {
    return firingMode == FiringMode::PUMP_OR_BOLT_ACTION && !hasBullet && BulletsLeft() > 0;
}

int VRGunHandler::BulletsLeft() const {
    return (magazine ? magazine->bulletCount() : 0) + (hasBullet ? 1 : 0);
}

// A gun with a slide waits for it to be worked, unless the magazine feeds on loading. The event
// comes last, so listeners already count the chambered bullet, and it comes for a removed magazine
// too.
void VRGunHandler::SetCurrentMagazine(Ref<VRMagazine> next) {
    magazine = next;
    if (magazine && useChamberBullet && (!slide || magazine->addBulletOnLoad))
        LoadBullet(false, true);
    MagazineChanged.Raise();
}

void VRGunHandler::LoadBullet(bool isSlidePulled, bool onLoad) {
    if (hasBullet || hasCasing || !magazine)
        return;
    if (firingMode == FiringMode::PUMP_OR_BOLT_ACTION && !isSlidePulled &&
        !(onLoad && magazine->addBulletOnLoad))
        return;
    hasBullet = magazine->TakeBullet();
    if (hasBullet && !isSlidePulled && slide && slide->pulled())
        slide->Release();
}

bool VRGunHandler::LoadBullet(const VRLoadableBullet& bullet) {
    if (bullet.bulletId != bulletId)
        return false;
    if (useChamberBullet && !hasBullet && !hasCasing) {
        hasBullet = true;
        if (slide && slide->pulled())
            slide->Release();
    } else if (!magazine || !magazine->AddBullet()) {
        return false;
    }
    PlaySound(loadMagazine);
    return true;
}

// A casing kept for the slide makes `LoadBullet` refuse, so the chamber stays blocked until a
// pull. The slide is told of the new bullet after feeding. The magazine goes last: with its last
// bullet just chambered `BulletsLeft` is 1, and it stays in.
void VRGunHandler::Cycle() {
    if (ejectCasingOnFire && effects)
        effects->EjectCasing();
    hasCasing = !ejectCasingOnFire && ejectCasingOnSlidePull;
    if (useChamberBullet)
        LoadBullet(false);
    if (slide)
        slide->Shoot(hasBullet);
    if (autoEjectEmptyMag && magazine && magazine->canBeHeld && BulletsLeft() == 0)
        magazine->Eject();
}

void VRGunHandler::AutomaticPull() {
    if (hasBullet)
        return;
    // The casing goes first, or `LoadBullet` would refuse.
    if (std::exchange(hasCasing, false) && effects)
        effects->EjectCasing();
    LoadBullet(true);
    if (slide && !slide->heldBy) {
        slide->Rack();
        PlaySound(slidePulled);
    }
}

void VRGunHandler::SlidePulled() {
    VREvent::Send("SlidePulled", getSelfParam());
    Racked.Raise();
    const Ref<VisualAmmo> counter = object.Get<VisualAmmo>();
    const bool wastesBullet = hasBullet && ejectBulletOnSlidePull && !(counter && counter->reloadWithSlide);
    // `exchange` stands first, so the casing flag is cleared whatever the other conditions say,
    // and without effects too.
    if ((std::exchange(hasCasing, false) || wastesBullet) && effects)
        effects->EjectCasing();
    if (wastesBullet)
        hasBullet = false;
    LoadBullet(true);
}

bool VRGunHandler::CanReleaseSlide() const {
    return slide && slide->pulled() && !slide->heldBy && !hasBullet && !hasCasing && BulletsLeft() > 0;
}

void VRGunHandler::SlideRelease(Ref<VRInteractor> hand) {
    if (!hand->heldItem || isPickingUp || hasBullet || hasCasing || !slide)
        return;
    // It takes the bullet itself, since `LoadBullet` without flags refuses a pump or bolt action.
    // An empty magazine keeps the slide back; with no magazine it closes on an empty chamber.
    hasBullet = magazine && magazine->TakeBullet();
    if (magazine && !hasBullet)
        return;
    PlaySound(slideRelease);
    slide->Release();
}

void VRGunHandler::Eject(Ref<VRInteractor> hand) {
    if (hand->heldItem && !isPickingUp && magazine && !HasIntegratedMagazine())
        magazine->Eject();
}

// This goes by the parts listed in the template, not by the magazine now in the gun. One built-in
// magazine is enough for `Eject` to do nothing.
bool VRGunHandler::HasIntegratedMagazine() const {
    return std::ranges::any_of(attachmentPrefabs, [](const AttachmentPrefabs& entry) {
        return !entry.isPrefab && entry.attachmentPrefab && entry.attachmentPrefab->GetBelow<VRMagazine>();
    });
}
