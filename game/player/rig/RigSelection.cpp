/*
 * Keeps track of what the player has selected and passes it on to the hand menu. The selecting
 * methods gather or filter actors and give them to Select, which clears the old selection, stores
 * the new one, marks its actors and, unless it is empty, lets ShowSelection choose the menu page.
 * Attack groups are copies of the list, so a later selection leaves them as they are.
 */
#include "game/player/rig/RigSelection.h"

#include "engine/network/Network.h"
#include "game/actors/LivingActors.h"
#include "game/actors/ZelvorStructure.h"
#include "game/actors/orders/ControllableActor.h"
#include "game/command_ui/menu/ContextualUIController.h"
#include "game/command_ui/menu/ContextualUIEditActor.h"
#include "game/command_ui/menu/ContextualUIEditStructure.h"
#include "game/match/GameControllerBase.h"

namespace {

/// In degrees from the middle of the view, and in metres.
constexpr float SelectionCone = 80, SelectionReach = 80;

// The room number alone doesn't decide: an actor with a positive ownerBotId may carry the player's
// number and still isn't counted as its own.
bool IsOwnActor(const ZelvorActor& actor) {
    return actor.ownerId == network->Room().Me().number && actor.ownerBotId <= 0;
}

}  // namespace

void RigSelection::UnSelectAllUnits() {
    // The list is emptied before the first UnSelect, so whatever that call sets off finds no
    // selection that is half undone.
    for (const Ref<ZelvorActor>& actor : std::exchange(selectedUnits, {})) {
        if (!actor)
            continue;
        if (const Ref<ControllableActor> unit = actor->object.GetAbove<ControllableActor>())
            unit->UnSelect();
        else if (const Ref<ZelvorStructure> structure = actor->object.Get<ZelvorStructure>())
            structure->UnSelect();
    }
}

void RigSelection::AddSelectedUnit(Ref<ZelvorActor> actor) {
    selectedUnits.push_back(actor);
}

void RigSelection::SelectAllUnitsOfType(ZelvorActor::ActorType actorType, bool sightFilter) {
    const Transform& eyes = centerEyeAnchor->transform;
    const auto isWanted = [&](const ZelvorActor& actor) {
        const Vector3 way = actor.transform.Position() - eyes.Position();
        // The cone reaches 80 degrees to either side, so an actor at 90, right beside the eyes, is
        // out.
        const bool isAhead = Angle(eyes.Forward(), way) < SelectionCone;
        // Structures have no limit of distance. Without the filter the warp gate is left out; with
        // it, the gate counts like the others if it is ahead.
        if (actorType == ZelvorActor::ActorType::Structure)
            return actor.object.Get<ZelvorStructure>() &&
                   (sightFilter ? isAhead : actor.actorNameId != ZelvorActor::ActorNameId::WarpGate);
        // What one drives oneself would stay behind, whatever the order.
        const Ref<ControllableActor> unit = actor.object.Get<ControllableActor>();
        return actorType == ZelvorActor::ActorType::Bot && unit && unit->acceptsOrders &&
               (!sightFilter || (isAhead && way.Length() < SelectionReach));
    };
    Actors found = livingActors->All();
    std::erase_if(found,
                  [&](const Ref<ZelvorActor>& actor) { return !IsOwnActor(*actor) || !isWanted(*actor); });
    Select(found);
}

void RigSelection::SelectArmory() {
    const Ref<SceneObject> armory = gameController ? gameController->armory : nullptr;
    if (armory)
        Select({armory->Get<ZelvorActor>()});
}

void RigSelection::AssignAttackGroup(int number) {
    if (Actors* group = AttackGroup(number))
        *group = selectedUnits;
}

void RigSelection::SelectAttackGroup(int number) {
    Actors* group = AttackGroup(number);
    // A number outside 1 to 3 still clears the selection, whereas AssignAttackGroup ignores it.
    if (!group)
        return UnSelectAllUnits();
    // This must come before Select, which dereferences each entry. It shortens the stored group,
    // not a copy.
    std::erase_if(*group, [](const Ref<ZelvorActor>& actor) { return !actor || actor->IsDead; });
    Select(*group);
}

RigSelection::Actors* RigSelection::AttackGroup(int number) {
    return number == 1 ? &attackGroup1 : number == 2 ? &attackGroup2 : number == 3 ? &attackGroup3 : nullptr;
}

// The argument must not be selectedUnits itself, which is emptied before the argument is read.
void RigSelection::Select(const Actors& actors) {
    UnSelectAllUnits();
    selectedUnits = actors;
    for (const Ref<ZelvorActor>& actor : actors) {
        if (const Ref<ControllableActor> unit = actor->object.GetAbove<ControllableActor>())
            unit->Select();
        else if (const Ref<ZelvorStructure> structure = actor->object.Get<ZelvorStructure>())
            structure->Select();
    }
    // ShowSelection reads the first entry, so an empty selection leaves the menu as it was.
    if (contextualUIController && !actors.empty())
        ShowSelection();
}

void RigSelection::ShowSelection() const {
    ContextualUIController& menu = *contextualUIController;
    const bool isSingle = selectedUnits.size() == 1;
    // The first actor alone decides between the structure page and the unit page.
    if (const Ref<ZelvorStructure> structure = selectedUnits.front()->object.Get<ZelvorStructure>()) {
        if (isSingle)
            menu.StructurePage().SetStructureInfo(structure);
        else
            menu.StructurePage().SetMultiSelectInfo(selectedUnits);
        return menu.ShowPanel(menu.editStructurePanel);
    }
    if (isSingle)
        menu.UnitPage().SetActorInfo(selectedUnits.front());
    else
        menu.UnitPage().SetMultiSelectInfo();
    menu.ShowPanel(menu.editActorPanel);
}
