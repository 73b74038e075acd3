#pragma once

#include "game/actors/ZelvorActor.h"
#include "game/player/rig/RigMenu.h"

/// The units or structures that the player has selected, and its three attack groups. A part of
/// `ZelvorPlayerController`.
class RigSelection : public RigMenu {
public:
    using Actors = std::vector<Ref<ZelvorActor>>;

    /// Some may be dead or gone by now.
    Actors selectedUnits;
    Actors attackGroup1, attackGroup2, attackGroup3;

    void UnSelectAllUnits();
    /// Only lists it; the caller lets it look selected.
    void AddSelectedUnit(Ref<ZelvorActor> actor);

    // These show what they have selected on the hand menu.
    /// All of the player's own units (`Bot`) or structures; with the filter, those before its eyes.
    void SelectAllUnitsOfType(ZelvorActor::ActorType actorType, bool sightFilter);
    void SelectArmory();
    /// Groups count from 1 to 3. Their dead leave them for good.
    void SelectAttackGroup(int number);
    void AssignAttackGroup(int number);

private:
    /// Null for any other number.
    Actors* AttackGroup(int number);
    void Select(const Actors& actors);
    void ShowSelection() const;
};
