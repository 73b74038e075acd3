/*
 * Leads the player through a change of magazine by hand while the aliens stand still. `OnFrame`
 * begins it when the gun is empty, `TeachInTime` already at few rounds when the manager is asked
 * for it. The routine `Teach` then has `Next` read the step from the state of the gun each frame
 * and `Ask` show it, until no step is left. The manager has to exist by the first frame.
 */
#include "game/tutorials/ReloadLesson.h"

#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "game/foundation/platform/PlayerGear.h"
#include "game/interaction/VRInteractor.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/tutorials/ControlHint.h"
#include "game/tutorials/OnBoardingManager.h"
#include "game/tutorials/ReloadIndicatorController.h"
#include "game/weapons/ammunition/MagazineSelectorController.h"
#include "game/weapons/guns/VRGunHandler.h"
#include "game/weapons/parts/VRAttachmentReceiver.h"
#include "game/weapons/parts/VRGunSlide.h"
#include "game/weapons/parts/VRMagazine.h"

namespace {

using Controls::Deed;

/// In the main hand of a living player who changes magazines by hand.
Ref<VRGunHandler> GunToReload() {
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    const bool isByHand =
        playerGear->Uses(&AppSettings::preferredReloadMethod) == AppSettings::PreferredReloadMethod::Manual;
    const Ref<VRInteractableItem> held =
        isByHand && rig && rig->myCharacter && !rig->IsDead() ? rig->MainHand()->heldItem : nullptr;
    const Ref<VRGunHandler> gun = held ? held->object.Get<VRGunHandler>() : nullptr;
    // `Next` takes the front of `attachmentPrefabs` unchecked and relies on this test.
    return gun && !gun->attachmentPrefabs.empty() && !gun->HasIntegratedMagazine() ? gun : nullptr;
}

}  // namespace

void ReloadLesson::Describe(ClassOf<ReloadLesson>& it) {
    it.RunsAfter<OnBoardingManager>();
    it.Field("reloadIndicatorPrefab", &ReloadLesson::reloadIndicatorPrefab);
}

void ReloadLesson::OnFirstFrame() {
    OnBoardingManager::instance->ReloadInstructionsAsked.Add(*this, &ReloadLesson::TeachInTime);
}

void ReloadLesson::OnFrame() {
    // A running lesson must end before another begins, or two routines would stop and wake the
    // aliens against each other.
    if (const Ref<VRGunHandler> gun = lesson.IsDone() ? GunToReload() : nullptr;
        gun && gun->BulletsLeft() == 0)
        Begin(*gun);
}

void ReloadLesson::OnDestroyed() {
    // When this goes away in the middle of a lesson, the aliens still have to be woken. The
    // manager may be gone before it.
    if (OnBoardingManager::instance)
        OnBoardingManager::instance->ResumeAliens();
}

void ReloadLesson::TeachInTime() {
    if (const Ref<VRGunHandler> gun = lesson.IsDone() ? GunToReload() : nullptr;
        gun && gun->BulletsLeft() <= Few)
        Begin(*gun);
}

void ReloadLesson::Begin(VRGunHandler& gun) {
    const auto* const known = OnBoardingManager::instance->GetAchivement(OnBoardingManager::ReloadLesson);
    if (known && !known->achieved)
        lesson = Start(Teach(gun));
}

ReloadLesson::Demand ReloadLesson::Next(const VRGunHandler& gun, int few) {
    const Ref<VRInteractableItem> other = ZelvorPlayerController::instance->SecondaryHand()->heldItem;
    // The steps follow from the gun alone, without a counter, so one that the player undoes is
    // asked for again. With `few` at 3, a magazine of 2 rounds has to come out, while one of 10
    // stays in and only the slide may be left to pull.
    if (gun.magazine && gun.BulletsLeft() <= few && gun.magazine->bulletCount() <= few)
        return {Deed::Reload, "HintEject"};
    if (!gun.magazine && !(other && other->object.GetAbove<VRMagazine>()))
        return {Deed::FreeHand, "HintTakeMagazine", FindFirst<MagazineSelectorController>()->object};
    if (!gun.magazine)
        return {Deed::FreeHand, "HintInsert", gun.attachmentPrefabs.front().attachmentReceiver->object};
    // An empty demand means that the gun is ready, which `Teach` recognizes by its empty text.
    return gun.hasBullet ? Demand()
                         : Demand{Deed::FreeHand, "HintPullSlide",
                                  gun.slide ? Ref<SceneObject>(gun.slide->object) : nullptr};
}

void ReloadLesson::Ask(const Demand& demand) {
    if (!indicator)
        indicator = Create(reloadIndicatorPrefab);
    ControlHint::ShowUrgent(demand.deed, demand.text);
    indicator->LeadTo(demand.place);
}

void ReloadLesson::Rest() {
    ControlHint::EndUrgent();
    if (indicator)
        indicator->LeadTo(nullptr);
}

Routine ReloadLesson::Teach(Ref<VRGunHandler> gun) {
    OnBoardingManager& manager = *OnBoardingManager::instance;
    manager.StopAliens();
    bool isReady = false;
    // Also ends when the gun is gone, leaves the main hand or its player dies; `isReady` is then
    // still false.
    for (; !isReady && gun && GunToReload() == gun; co_await NextFrame()) {
        const Demand next = Next(*gun);
        isReady = next.text.empty();
        Ask(next);
    }
    Rest();
    manager.ResumeAliens();
    // A lesson broken off isn't counted, so it can begin again with the next empty gun.
    if (isReady)
        OnBoardingManager::Count(OnBoardingManager::ReloadLesson);
}
