/*
 * Late in each frame, finds the id of the weapon that needs explaining, shows those hints that
 * list it and whose research is done, and shows the strip if there is at least one. The members
 * lastHeld and takenAt carry the state between frames: a change in the right hand restarts the ten
 * seconds for reading.
 */
#include "game/player/flat/WeaponHints.h"

#include <algorithm>

#include "game/interaction/VRInteractableItem.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/flat/FPSController.h"
#include "game/weapons/AskPlayer.h"
#include "game/weapons/melee/ThrowableAxe.h"

void WeaponHints::Hint::Describe(ClassOf<Hint>& it) {
    it.Field("weapons", &Hint::weapons);
    it.Field("research", &Hint::research);
    it.Field("shown", &Hint::shown);
}

void WeaponHints::Describe(ClassOf<WeaponHints>& it) {
    it.Field("hints", &WeaponHints::hints);
    it.Field("strip", &WeaponHints::strip);
}

void WeaponHints::OnLateFrame() {
    const std::string weapon = WeaponToExplain();
    bool hasAny = false;
    for (const Hint& hint : hints) {
        const bool applies = std::ranges::count(hint.weapons, weapon) > 0 &&
                             (hint.research < 0 || AskPlayer::HasResearched(hint.research));
        hint.shown->SetActive(applies);
        hasAny = hasAny || applies;
    }
    strip->SetActive(hasAny);
}

std::string WeaponHints::WeaponToExplain() {
    constexpr double ReadingSeconds = 10;
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    const Clock& clock = Game::Current()->clock;
    // Who has thrown the axe still needs to know how it comes back.
    const Ref<ThrowableAxe> axe = lastHeld ? lastHeld->object.Get<ThrowableAxe>() : nullptr;
    const bool isAway = !rig.RightHand->heldItem && axe && axe->IsAway();
    // While a thrown axe is away, lastHeld keeps it although the hand is empty, and its hints stay
    // beyond the ten seconds. Back in the hand it equals lastHeld, so takenAt doesn't start anew.
    if (!isAway && lastHeld != rig.RightHand->heldItem) {
        lastHeld = rig.RightHand->heldItem;
        takenAt = clock.Now();
    }
    const bool fights = !rig.IsDead() && !rig.isOnVehicle && !object.GetAbove<FPSController>()->IsMouseFree();
    // A weapon taken at second 100 is new until 110, and that time also runs while fights is
    // false.
    const bool isNew = isAway || !clock.HasReached(takenAt + ReadingSeconds);
    return fights && isNew && lastHeld ? lastHeld->itemId : "";
}
