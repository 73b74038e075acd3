/*
 * Moves units to the alien team for a time and gives them back early if the corrupting alien dies.
 * Corrupt decides whether a unit may be taken, then a remote call has the peers attach a switcher
 * to it and note it in a list. That list serves two later paths: the message that brings a
 * newcomer up to date, and the return of the units at death.
 */
#include "game/units/aliens/CorruptorController.h"

#include "game/actors/effects/AllySwitcher.h"
#include "game/units/TalvecAIBehaviors.h"
#include "game/vehicles/VehicleSeats.h"

void CorruptorController::Describe(ClassOf<CorruptorController>& it) {
    it.Remote("NetworkCorrupt", &CorruptorController::NetworkCorrupt, From::Master);
    it.Remote("NetworkCorrupted", &CorruptorController::NetworkCorrupted, From::Owner);
}

void CorruptorController::OnCreated() {
    thisTalvec = object.Get<TalvecAISystem>();
    thisTalvec->DeathEvent.Add(*this, &CorruptorController::OnTalvecDeath);
    thisTalvec->NewcomerArrived.Add(*this, &CorruptorController::TellNewcomer);
}

bool CorruptorController::Corrupt(ZelvorActor& unit, float seconds) {
    const Ref<VehicleSeats> seats = unit.object.Get<VehicleSeats>();
    const bool isSteered = seats && seats->Driver();
    // A vehicle can be taken only without a driver. A switcher on the unit means that a change of
    // team is already under way, and a second is not begun.
    if (thisTalvec->IsDead || unit.IsDead || isSteered || unit.teamId == thisTalvec->teamId ||
        unit.object.Get<AllySwitcher>())
        return false;
    Call(To::All, &CorruptorController::NetworkCorrupt, unit.id, seconds);
    return true;
}

void CorruptorController::NetworkCorrupt(int unitId, float seconds) {
    const Ref<ZelvorActor> unit = ZelvorActor::Find(unitId);
    if (!unit || !unit->talvecRef || !std::isfinite(seconds) || thisTalvec->IsDead)
        return;
    unit->isCorrupted = true;
    // The word of the unit's owner may have come first, and brought one.
    const Ref<AllySwitcher> switcher = unit->object.Get<AllySwitcher>();
    (switcher ? switcher : unit->object.Add<AllySwitcher>())->ChangeTeams(ZelvorActor::AlienTeam, seconds);
    // Nothing in this class strikes a unit off when its time ends, so the readers of the list look
    // for the switcher again.
    corruptedUnits.push_back(unit);
}

void CorruptorController::UnitCaptured(const SceneObject& target) {
    constexpr float Away = 20, LongestRetreat = 15;
    const Vector3 here = transform.Position();
    // The distance to the catch doesn't matter: with the alien at 0 and its catch at 5 along an
    // axis, the goal is at -20.
    thisTalvec->TalvecBehaviorsComponent->EvasionState(
        here - (target.transform.Position() - here).Flat().Normalized() * Away, LongestRetreat);
}

void CorruptorController::TellNewcomer(int player) {
    std::vector<int> ids;
    std::vector<float> secondsLeft;
    for (const Ref<ZelvorActor>& unit : corruptedUnits)
        if (const Ref<AllySwitcher> switcher = unit ? unit->object.Get<AllySwitcher>() : nullptr) {
            // Filled in pairs, since the receiver matches unit and time by their index.
            ids.push_back(unit->id);
            secondsLeft.push_back(switcher->SecondsLeft());
        }
    Call(Receivers::Player(player), &CorruptorController::NetworkCorrupted, ids, secondsLeft);
}

void CorruptorController::NetworkCorrupted(const std::vector<int>& unitIds,
                                           const std::vector<float>& secondsLeft) {
    corruptedUnits.clear();
    // Stops at the shorter list, so lists of unequal length are never read past their end.
    for (std::size_t i = 0; i < std::min(unitIds.size(), secondsLeft.size()); ++i) {
        const Ref<ZelvorActor> unit = ZelvorActor::Find(unitIds[i]);
        if (!unit || !std::isfinite(secondsLeft[i]))
            continue;
        // Noted before the test of the team, so that a unit which has already switched is still on
        // this peer's list when the alien dies.
        unit->isCorrupted = true;
        corruptedUnits.push_back(unit);
        // Its owner's word may have come first, and nobody believes a guest that a unit is an alien.
        if (unit->HasSwitchedTeam())
            continue;
        unit->SwitchHere(ZelvorActor::AlienTeam);
        unit->object.Add<AllySwitcher>()->RestoreAfter(secondsLeft[i]);
    }
}

void CorruptorController::OnTalvecDeath() {
    // The exchange empties the member before the loop begins, so a second call finds nothing left
    // to restore.
    for (const Ref<ZelvorActor>& unit : std::exchange(corruptedUnits, {}))
        if (const Ref<AllySwitcher> switcher =
                unit && !unit->IsDead ? unit->object.Get<AllySwitcher>() : nullptr)
            switcher->RestoreTeams();
}
