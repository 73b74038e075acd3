/*
 * Keeps a gun's magazine, reload waits and counter in step with the way its holder reloads. Events
 * from `VRGunHandler` and the gesture watched in `OnFrame` lead either straight to `AutoReload`,
 * which fills the magazine, or to `StartCoolDown`, whose wait `OnFrame` ends with the same call.
 * Recharging after a shot shares `waitBegan` and `waitLength` with reloading, so a reload ends it
 * first. Upgrades are applied on the first frame; until then `FitReloading` and `SetCorrectAmmo`
 * do nothing.
 */
#include "game/weapons/ammunition/VisualAmmo.h"

#include <algorithm>

#include "engine/Game.h"
#include "engine/maths/Numbers.h"
#include "engine/objects/Create.h"
#include "engine/panels/Bar.h"
#include "engine/panels/Picture.h"
#include "engine/panels/Text.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/platform/PlayerGear.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/interaction/haptics/KeltarsBhapticsPlayer.h"
#include "game/weapons/AskPlayer.h"
#include "game/weapons/guns/VRGunHandler.h"
#include "game/weapons/parts/VRGunSlide.h"
#include "game/weapons/parts/VRMagazine.h"

namespace {

// The gesture: the barrel so many degrees down, or the hand so far below the eyes. It can be made again from
// a little higher.
constexpr float GestureDip = 50, GestureDipEnds = 49;
constexpr float GestureDrop = 0.5f, GestureDropEnds = 0.45f;
constexpr double SecondsToRest = 1;

bool HasSimpleControls() {
    return !AppSettings::instance ||
           AppSettings::instance->ControlConfiguration == AppSettings::Config::Simple;
}

void PlayReloadSound() {
    if (SoundManager::instance)
        SoundManager::instance->PlayAutoReload();
}

}  // namespace

void VisualAmmo::Upgrade::Describe(ClassOf<Upgrade>& it) {
    it.Field("tech", &Upgrade::tech);
    it.Field("extraBullets", &Upgrade::extraBullets);
    it.Field("damagePercent", &Upgrade::damagePercent);
    it.Field("reloadSeconds", &Upgrade::reloadSeconds);
}

void VisualAmmo::Describe(ClassOf<VisualAmmo>& it) {
    it.RunsAfter<VRGunHandler>();
    it.Field("ammoGameobject", &VisualAmmo::ammoGameobject);
    it.Field("leftBulletsText", &VisualAmmo::leftBulletsText);
    it.Field("stateText", &VisualAmmo::stateText);
    it.Field("radialBar", &VisualAmmo::radialBar);
    it.Field("background", &VisualAmmo::background);
    it.Field("magazine", &VisualAmmo::magazine);
    it.Field("magazineSpawnPosition", &VisualAmmo::magazineSpawnPosition);
    it.Field("upgrades", &VisualAmmo::upgrades);
    it.Field("infiniteReload", &VisualAmmo::infiniteReload);
    it.Field("manualAllowed", &VisualAmmo::manualAllowed);
    it.Field("lockSlideInManual", &VisualAmmo::lockSlideInManual);
    it.Field("hasReloadCooldown", &VisualAmmo::hasReloadCooldown);
    it.Field("cooldownOverride", &VisualAmmo::cooldownOverride);
    it.Field("automaticReloadDelayOverride", &VisualAmmo::automaticReloadDelayOverride);
    it.Field("keyReloadTime", &VisualAmmo::keyReloadTime);
    it.Field("shootCooldown", &VisualAmmo::shootCooldown);
    it.Field("shootCooldownTimer", &VisualAmmo::shootCooldownTimer);
    it.Method("Reload", &VisualAmmo::Reload);
    it.Method("EjectMagazine", &VisualAmmo::EjectMagazine);
    it.Method("SpawnNewMagazine", &VisualAmmo::SpawnNewMagazine);
    it.Method("ChangeCounterColorScheme", &VisualAmmo::ChangeCounterColorScheme);
}

// A change of magazine before the first frame has no effect yet; `FitReloading` catches up on it
// then. A drop ends a recharge, but a running reload goes on.
void VisualAmmo::OnCreated() {
    gunHandler = object.Get<VRGunHandler>();
    gunHandler->Fired.Add(*this, &VisualAmmo::OnFired);
    gunHandler->RanDry.Add(*this, &VisualAmmo::OnRanDry);
    gunHandler->Racked.Add(*this, &VisualAmmo::OnSlidePulled);
    gunHandler->MagazineChanged.Add(*this, &VisualAmmo::SetCorrectAmmo);
    gunHandler->dropEvent.Add(*this, &VisualAmmo::EndRecharge);
}

void VisualAmmo::InitWeaponReloadSystem() {
    VRGunHandler& gun = *gunHandler;
    for (const Upgrade& upgrade : upgrades) {
        if (!AskPlayer::HasResearched(upgrade.tech))
            continue;
        // Multiplied before dividing, so that whole numbers keep their share: 25 at 120 percent
        // gives 3000 / 100 = 30. Researched upgrades build on each other, but of their reload
        // times the last in the list stands.
        gun.damage = gun.damage * upgrade.damagePercent / 100;
        if (upgrade.reloadSeconds > 0)
            cooldownOverride = upgrade.reloadSeconds;
    }

    // Saved before `FitReloading` overwrites `infiniteReload`, or the gesture could not come back
    // after a spell of manual reloading.
    hasGesture = infiniteReload;
    initialized = true;
    FitReloading();
}

void VisualAmmo::FitReloading() {
    if (!initialized)
        return;
    VRGunHandler& gun = *gunHandler;
    // The old method is kept so that damage changes only on a real switch, however often this is
    // called. In whole numbers 25 becomes 37, and (74 + 2) / 3 gives 25 back.
    const bool wasManual =
        std::exchange(manualReload, manualAllowed && !gun.aiWeapon &&
                                        playerGear->Uses(&AppSettings::preferredReloadMethod) ==
                                            AppSettings::PreferredReloadMethod::Manual);
    reloadWithSlide = !manualReload;
    infiniteReload = hasGesture && !manualReload;
    // Half as hard again, and exactly back.
    if (manualReload && !wasManual)
        gun.damage += gun.damage / 2;
    else if (wasManual && !manualReload)
        gun.damage = (gun.damage * 2 + 2) / 3;
    if (gun.slide) {
        gun.slide->lockSlideBack = manualReload && lockSlideInManual;
        gun.slide->slideSpring = !gun.slide->lockSlideBack;
    }
    SetCorrectAmmo();
    if (!wasManual || manualReload)
        return;
    // An open slide, or a gun without a magazine, would be beyond any key or gesture.
    if (!gun.magazine)
        InsertMagazine();
    gun.AutomaticPull();
}

// Looks for a `VRMagazine` in the template before creating anything, so that other attachments are
// not made by mistake, and passes over a receiver that is already taken.
void VisualAmmo::InsertMagazine() {
    for (const VRGunHandler::AttachmentPrefabs& part : gunHandler->attachmentPrefabs)
        if (part.isPrefab && part.attachmentPrefab && !part.attachmentReceiver->currentAttachment &&
            part.attachmentPrefab->GetBelow<VRMagazine>())
            Create(*part.attachmentPrefab, {.parent = gunHandler->object})
                ->GetBelow<VRMagazine>()
                ->AttachToGunHandler(*part.attachmentReceiver);
}

// The flags `isSized` and `isDouble` stay with the magazine and keep its size right however often
// this runs. Extra cartridges come before the doubling: 12 with 3 more is 15, or 30 by the manual
// method, and 15 again on the way back.
void VisualAmmo::SetCorrectAmmo() {
    const Ref<VRMagazine> clip = gunHandler->magazine;
    if (!initialized || !clip)
        return;
    clip->interactionDisabled = !manualReload || gunHandler->HasIntegratedMagazine();
    const bool isNew = !std::exchange(clip->isSized, true);
    for (const Upgrade& upgrade : upgrades)
        if (isNew && AskPlayer::HasResearched(upgrade.tech))
            clip->clipSize += upgrade.extraBullets;
    if (std::exchange(clip->isDouble, manualReload) != manualReload)
        clip->clipSize = manualReload ? clip->clipSize * 2 : clip->clipSize / 2;
    // A cartridge in the chamber counts towards the size, so a new magazine of 15 gets 14 then. A
    // used one keeps its count, cut down where it no longer fits: 28 become 15 if that is the
    // room.
    const int room = clip->clipSize - (gunHandler->hasBullet ? 1 : 0);
    clip->SetBulletCount(isNew ? room : std::min(clip->bulletCount(), room));
}

void VisualAmmo::OnFrame() {
    if (recharging && Progress() == 1)
        EndRecharge();
    if (reloading && Progress() == 1)
        AutoReload(true);
    if (infiniteReload && !hasReloadCooldown && AskPlayer::Owns(gunHandler->heldBy))
        WatchGesture();
    // Left alone while a charge is shown, or the count would overwrite it.
    if (ammoGameobject && ammoGameobject->IsActiveSelf() && !showsCharge)
        Refresh();
}

// ---- What asks for a reload

void VisualAmmo::OnFired() {
    lastShot = Game::Current()->clock.Now();
    // An empty gun does not recharge. It starts to reload by itself if it is of that kind and the
    // controls are simple.
    if (gunHandler->BulletsLeft() == 0) {
        if (hasReloadCooldown && HasSimpleControls())
            StartCoolDown(CooldownLength());
    } else if (shootCooldown) {
        gunHandler->fireLock = recharging = true;
        waitBegan = Game::Current()->clock.Now();
        waitLength = shootCooldownTimer;
    }
}

void VisualAmmo::OnRanDry() {
    if (gunHandler->IsHeldOnScreen() && gunHandler->BulletsLeft() == 0)
        Reload();
}

// A pull during a wait does nothing, or it would cut the wait short.
void VisualAmmo::OnSlidePulled() {
    // Working a pump or bolt between two shots is part of firing.
    if (reloadWithSlide && HasRoom() && !reloading && !recharging && !gunHandler->NeedsWorking())
        AutoReload(false, IsReloadDelayed());
}

void VisualAmmo::WatchGesture() {
    if (!HasSimpleControls() || AskPlayer::PlaysOnScreen())
        return;
    const VRInteractor& hand = *gunHandler->heldBy;
    // Level is 0 and straight down is 90. A raised barrel is below 0, and then a low hand does not
    // count either.
    const float dip = Angle(gunHandler->Barrel(), Vector3::Up) - 90;
    const float drop = AskPlayer::Eyes()->transform.Position().y - hand.transform.Position().y;
    // Also where it already points when it has run dry, or hangs from an arm at rest: hints and lessons ask
    // for nothing else.
    const bool isAtRest = Game::Current()->clock.Now() - lastShot > SecondsToRest;
    // Between the two pairs of limits nothing changes, so an unsteady hand reloads once: after a
    // dip of 55 degrees, 49.5 does not arm the gesture again, but 48 does if the hand is also less
    // than 0.45 below the eyes.
    if (dip < 0 || (dip < GestureDipEnds && drop < GestureDropEnds) || gunHandler->BulletsLeft() == 0 ||
        isAtRest)
        canAutoReload = true;
    const bool isMade = dip > GestureDip || (dip >= 0 && drop > GestureDrop);
    // `canAutoReload` is used up only when the reload really begins, so a gesture made with the
    // trigger held still works once the finger lets go.
    if (!isMade || !canAutoReload || !HasRoom() || reloading || hand.vrInput->TriggerPressure() >= 0.5f)
        return;
    canAutoReload = false;
    PlayReloadSound();
    if (IsReloadDelayed())
        StartCoolDown(CooldownLength());
    else
        AutoReload(true);
}

void VisualAmmo::Reload() {
    if (!HasRoom() || reloading)
        return;
    PlayReloadSound();
    StartCoolDown(hasReloadCooldown || IsReloadDelayed() ? CooldownLength() : keyReloadTime);
}

void VisualAmmo::EjectMagazine() {
    if (manualReload && gunHandler->magazine && !gunHandler->HasIntegratedMagazine())
        gunHandler->magazine->Eject();
}

// The place counts as taken while it has a child, so a spare must leave that parent before the
// next can come.
void VisualAmmo::SpawnNewMagazine() {
    if (!magazine || !magazineSpawnPosition || !magazineSpawnPosition->Children().empty())
        return;
    const Ref<SceneObject> spare = Create(*magazine, {.parent = magazineSpawnPosition});
    spare->transform.SetLocalPlace(Vector3::Zero, Quaternion::Identity, Vector3::One);
    VRInteractableItem::FreezeItem(*spare);
}

// ---- The reload

bool VisualAmmo::HasRoom() const {
    const Ref<VRMagazine> clip = gunHandler->magazine;
    return clip && !clip->infiniteAmmo && gunHandler->BulletsLeft() < clip->clipSize;
}

bool VisualAmmo::IsReloadDelayed() const {
    return automaticReloadDelayOverride ||
           (AppSettings::instance && AppSettings::instance->automaticReloadDelay > 0);
}

// An override of 0 is valid and means no wait, as `Progress` then returns 1 at once.
float VisualAmmo::CooldownLength() const {
    return cooldownOverride >= 0 ? cooldownOverride : AppSettings::instance->ReloadCooldown;
}

void VisualAmmo::StartCoolDown(float seconds) {
    // A recharge still running would have its clock restarted below and keep `fireLock` until the
    // reload is over.
    EndRecharge();
    gunHandler->skipShoot = reloading = true;
    // In a headset the gun stays where the hand has it.
    gunHandler->isLowered = gunHandler->IsHeldOnScreen();
    waitBegan = Game::Current()->clock.Now();
    waitLength = seconds;
}

void VisualAmmo::EndRecharge() {
    // Clears `fireLock` only if a recharge was on, so that a drop at another time leaves the lock
    // as it is.
    if (std::exchange(recharging, false))
        gunHandler->fireLock = false;
}

float VisualAmmo::Progress() const {
    // 0.2 seconds into a wait of 0.8 give 0.25. The times are subtracted as doubles, since a float
    // loses fractions of a second late in a long game.
    return waitLength > 0 ? Clamp01(float(Game::Current()->clock.Now() - waitBegan) / waitLength) : 1;
}

void VisualAmmo::AutoReload(bool isAutomatic, bool justOneBullet) {
    VRGunHandler& gun = *gunHandler;
    if (const Ref<VRMagazine> clip = gun.magazine) {
        // With a size of 12 and one cartridge in the chamber, 11 go into the magazine.
        const int full = clip->clipSize - (gun.hasBullet ? 1 : 0);
        clip->SetBulletCount(justOneBullet ? std::min(clip->bulletCount() + 1, full) : full);
    }
    if (isAutomatic)
        gun.AutomaticPull();
    else
        gun.LoadBullet(true);
    // Undoes what `StartCoolDown` set; if `reloading` stayed on, `OnFrame` would refill the gun on
    // every frame.
    gun.skipShoot = gun.isLowered = reloading = false;
    if (const Ref<KeltarsBhapticsPlayer> vest = KeltarsBhapticsPlayer::Worn();
        vest && AskPlayer::Owns(gun.heldBy))
        vest->PlayEffect(KeltarsBhapticsPlayer::Effect::Reload, gun.heldBy->IsLeftHand(),
                         gun.usingSecondHeld);
}

// ---- The counter

int VisualAmmo::leftBullets() const {
    // An endless magazine reads 1, so that it does not pass for empty.
    return gunHandler->magazine && gunHandler->magazine->infiniteAmmo ? 1 : gunHandler->BulletsLeft();
}

bool VisualAmmo::IsForHolderToReload() const {
    return !reloading && !hasReloadCooldown && !manualReload && HasRoom() && gunHandler->BulletsLeft() == 0;
}

void VisualAmmo::ShowUI(bool visible) {
    if (ammoGameobject)
        ammoGameobject->SetActive(visible && !object.Get<VRGunHandler>()->aiWeapon);
}

void VisualAmmo::ShowCharge(std::optional<float> progress) {
    constexpr Colour ChargeColour{0.7f, 0.55f, 1};
    if (showsCharge != progress.has_value()) {
        showsCharge = progress.has_value();
        radialBar->SetColour(progress ? Tint(ChargeColour) : Tint("own"));
        leftBulletsText->SetColour(progress ? Tint(ChargeColour) : Tint());
        // `Refresh` stops at an unchanged count, so this makes it write the number again after the
        // charge.
        shownBullets = -1;
    }
    if (!progress)
        return;
    radialBar->SetValue(*progress);
    leftBulletsText->SetText(std::to_string(Truncate(*progress * 100)));
}

void VisualAmmo::Refresh() {
    const bool waits = reloading || recharging;
    // A wait is kept as -1, which no real count equals, so the number is written again as soon as
    // the wait ends.
    const int bullets = waits ? -1 : leftBullets();
    const int room = gunHandler->magazine ? std::max(gunHandler->magazine->clipSize, 1) : 0;
    if (waits)
        radialBar->SetValue(Progress());
    const bool wasWaiting = stateText->object.IsActiveSelf();
    if (std::exchange(shownBullets, bullets) == bullets && waits == wasWaiting)
        return;
    stateText->object.SetActive(waits);
    leftBulletsText->object.SetActive(!waits);
    if (waits)
        return stateText->SetText(LocalizationManager::GetText(reloading ? "Reloading" : "Recharging"));
    leftBulletsText->SetText(std::to_string(bullets));
    // 12 left of 30 fill the bar to 0.4; without a magazine it is empty.
    radialBar->SetValue(room > 0 ? float(bullets) / float(room) : 0);
}

// An id that no scheme has leaves the colours as they are.
void VisualAmmo::ChangeCounterColorScheme(int schemeId) {
    for (const auto& scheme : AppSettings::instance->counterColorSchemes) {
        if (scheme.id != schemeId)
            continue;
        leftBulletsText->SetColour(scheme.textColor);
        radialBar->SetColour(scheme.loadingBarColor);
        background->SetColour(scheme.backGroundColor);
    }
}
