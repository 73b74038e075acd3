#include <algorithm>

#include "engine/objects/Find.h"
#include "game/actors/rewards/ZelvorReward.h"
#include "game/actors/visuals/Floating.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/platform/PlayerGear.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/interaction/VRInteractor.h"
#include "game/player/PersonalInventoryController.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/movement/RigTravel.h"
#include "game/tutorials/ControlHint.h"
#include "game/tutorials/ReloadLesson.h"
#include "game/tutorials/hall/GameControllerTutorial.h"
#include "game/units/TalvecAIEventsManager.h"
#include "game/weapons/carrying/WeaponNetManager.h"
#include "game/weapons/guns/VRGunHandler.h"
#include "game/weapons/parts/VRMagazine.h"
#include "game/weapons/selector/UIWeaponSelectorController.h"

namespace {

using Controls::Deed;

bool IsManual() {
    return playerGear->Uses(&AppSettings::preferredReloadMethod) ==
           AppSettings::PreferredReloadMethod::Manual;
}

/// Nobody drops a magazine for the sake of a few shots.
int ShotsWanted(const VRGunHandler& gun) {
    return IsManual() ? gun.magazine->clipSize / 2 : gun.magazine->clipSize;
}

bool IsFull(const VRGunHandler& gun) {
    return gun.magazine && gun.hasBullet && gun.BulletsLeft() >= ShotsWanted(gun);
}

bool ReloadsByGesture() {
    return !AppSettings::instance->FPSMode && !IsManual();
}

bool HasFallen(const Ref<SceneObject>& thing) {
    return !thing || thing->Get<ZelvorActor>()->IsDead;
}

bool IsBeforeEyes(const SceneObject& thing) {
    constexpr float InView = 40;
    return std::abs(BearingOf(thing.transform.Position(), Viewer()->transform)) < InView;
}

}  // namespace

// ---- A weapon

void GameControllerTutorial::EmptyHands() {
    for (const Ref<VRInteractor>& hand : {Learner().LeftHand, Learner().RightHand})
        if (hand->heldItem && !Learner().inventoryController->TryStoreItem(hand->heldItem))
            hand->Drop();
}

Routine GameControllerTutorial::OpenWeaponSelector() {
    EmptyHands();
    co_await Until([] { return Learner().weaponSelector->IsOpen() || HoldsAGun(); });
}

Routine GameControllerTutorial::HoldGun() {
    // On a screen it is in the hand from the start, and the section begins here.
    if (AppSettings::instance->FPSMode)
        EmptyHands();
    co_await Until(&GameControllerTutorial::HoldsAGun);
}

Ref<VRGunHandler> GameControllerTutorial::HeldGun() {
    for (const Ref<VRInteractor>& hand : {Learner().MainHand(), Learner().SecondaryHand()})
        // The multitool is built like one.
        if (const Ref<VRInteractableItem> item = hand->heldItem; item && item->itemId != "Multi")
            if (const auto gun = item->object.Get<VRGunHandler>())
                return gun;
    return nullptr;
}

Routine GameControllerTutorial::ShootDown(Ref<SceneObject> thing) {
    for (; !HasFallen(thing); co_await NextFrame())
        if (HoldsAGun())
            ShowControl();
        else
            ControlHint::Show(Deed::Grip, "GripTake", Deed::Weapons);
}

// ---- An alien

Ref<SceneObject> GameControllerTutorial::BringTameAlien(Vector3 aside, Vector3 goal) {
    const Ref<SceneObject> alien = Bring(stage, "BugModel2AI", aside);
    TalvecAIEventsManager& orders = *alien->Get<TalvecAIEventsManager>();
    orders.ChangeBehavior(UnitTuning::CurrentBehavior::Passive);
    // Not even once it is hurt.
    alien->Get<TalvecAISystem>()->canFleeOrAttack = false;
    orders.SetDestinationPosition(goal);
    return alien;
}

Routine GameControllerTutorial::KillAlien() {
    const Ref<SceneObject> alien = BringTameAlien({}, Part("Deed")->transform.Position());
    crystalPlace = alien->transform.Position();
    // Any higher, the sign would seem to be that of the one in the cage behind.
    Mark(alien, "alien", 1.25f);
    stage.Afterwards([this, alien] {
        if (alien)
            crystalPlace = alien->transform.Position();
    });
    co_await ShootDown(alien);
}

Routine GameControllerTutorial::CollectCrystal() {
    const Ref<SceneObject> crystal = stage.Bring("MineralsReward", crystalPlace + Vector3::Up);
    crystal->Get<ZelvorReward>()->autoDestroySeconds = 0;
    Mark(crystal, "minerals", 0.8f);
    co_await Until([=] { return HasFallen(crystal); });
}

// ---- Reloading

Routine GameControllerTutorial::FillGun() {
    const Ref<ReloadLesson> guide = FindFirst<ReloadLesson>();
    stage.Afterwards([=] {
        if (guide)
            guide->Rest();
    });
    for (Ref<VRGunHandler> gun = HeldGun(); !gun || !IsFull(*gun); gun = HeldGun()) {
        if (!gun)
            guide->Ask({AppSettings::instance->FPSMode ? Deed::Weapons : Deed::Grip, "GripTake"});
        else if (AppSettings::instance->FPSMode)
            guide->Ask({Deed::Reload, "Reload"});
        else if (IsManual())
            guide->Ask(ReloadLesson::Next(*gun, gun->magazine ? ShotsWanted(*gun) - 1 : 0));
        else
            guide->Rest();
        co_await NextFrame();
    }
    guide->Rest();
}

Routine GameControllerTutorial::ReloadOnce() {
    ControlHint::Show(Deed::Grip, "GripTake", Deed::Weapons);
    co_await Until([] { return HeldGun() && HeldGun()->magazine; });
    ControlHint::Hide();
    VRGunHandler& gun = *HeldGun();
    const int missing = IsManual() ? gun.magazine->bulletCount() : 2;
    gun.magazine->SetBulletCount(gun.magazine->bulletCount() - missing);
    // No button does it, and the slide moves by itself.
    if (ReloadsByGesture())
        Tell("HallReloadDown");
    co_await FillGun();
}

Routine GameControllerTutorial::HitTargets() {
    constexpr float Apart = 1.6f;
    const int count = AppSettings::instance->FPSMode ? 3 : 2;
    for (int i = 0; i < count; ++i) {
        const Ref<SceneObject> target = Bring(stage, "Hall target", Vector3::Right * (Apart * float(1 - i)));
        Mark(target, "attack", 2.1f);
        co_await ShootDown(target);
        ControlHint::Hide();
        // A good shot counts, however few it took.
        Tell(ReloadsByGesture() ? "HallReloadGesture" : "HallReloadNow", reloadNow);
        co_await FillGun();
        Tell("");
        if (i + 1 < count)
            PraiseDeed();
    }
}

// ---- The shield

Routine GameControllerTutorial::RaiseAShield() {
    constexpr float Nearer = 1;
    shieldCreated = false;
    // No button does it.
    if (!AppSettings::instance->FPSMode)
        Tell("HallShieldGesture");
    Bring(stage, "Shield figure");
    const Ref<SceneObject> alien = BringTameAlien({0, 0, Nearer}, FeetOfLearner());
    Mark(alien, "alien", 1.25f);
    // Who looks elsewhere would shove nothing, and not see what a shield is good for.
    co_await Until([=, this] {
        return std::exchange(shieldCreated, false) && (HasFallen(alien) || IsBeforeEyes(*alien));
    });
    // It flies a long way.
    co_await LetBeSeen();
}

// ---- Supplies

Routine GameControllerTutorial::OpenTheCrate() {
    // The gun in it is for this lesson. The shots that open the crate may win it at once.
    station.Afterwards([known = FindAll<WeaponNetManager>(Inactive::Include)] {
        for (const Ref<WeaponNetManager>& weapon : FindAll<WeaponNetManager>(Inactive::Include))
            if (!Contains(known, weapon) && !weapon->initialInventory) {
                if (const Ref<VRInteractor> hand = weapon->item->heldBy)
                    hand->Drop();
                weapon->DestroyWeapon();
                RigTravel::TellPlayer(Learner(), LocalizationManager::GetText("HallLentGun"));
            }
        // A key has taken it at a screen, and the hand would stay empty.
        Learner().inventoryController->DrawFirstWeapon();
    });
    // From below the roof, on its parachute.
    constexpr float High = 9;
    const Transform& place = Part("Deed")->transform;
    crate = station.Bring("Lesson crate", place.Position() + Vector3::Up * High, place.Rotation());
    co_await ShootDown(crate);
}

Routine GameControllerTutorial::CollectGifts() {
    // They come one after the other.
    co_await Seconds(0.5f);
    Ref<SceneObject> marked;
    const auto isLeft = [](const Ref<ZelvorReward>& gift) { return !gift->IsDead; };
    for (;; co_await NextFrame()) {
        const std::vector<Ref<ZelvorReward>> gifts = FindAll<ZelvorReward>();
        const auto next = std::ranges::find_if(gifts, isLeft);
        if (next == gifts.end())
            break;
        if (std::exchange(marked, (*next)->object) != marked)
            Mark(marked, "star", 0.8f);
    }
    // The gun would be gone as it is taken.
    co_await LetBeSeen();
}
