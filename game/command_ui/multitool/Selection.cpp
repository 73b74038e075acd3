/*
 * Answers what is selected by filtering the rig's selectedUnits anew at each question, so no
 * second copy has to be kept in step. Here that list is changed only by Set: Show and Clear go
 * through it, and Show reads the result back before it picks the menu page. ActorAt and
 * CanBeSelected turn a beam's hit into a candidate, and Units and Attack pass orders on to those
 * chosen. Without a rig the selection reads as empty and Set does nothing.
 */
#include "game/command_ui/multitool/Selection.h"

#include <algorithm>

#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/actors/LivingActors.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/ZelvorStructure.h"
#include "game/actors/orders/ControllablePlayerActor.h"
#include "game/actors/visuals/ActorVisualStatus.h"
#include "game/command_ui/menu/ContextualUIController.h"
#include "game/command_ui/menu/ContextualUIEditActor.h"
#include "game/command_ui/menu/ContextualUIEditStructure.h"
#include "game/player/ZelvorPlayerController.h"

namespace Selection {

namespace {

bool IsPlayer(const ZelvorActor& actor) {
    return actor.actorType == ZelvorActor::ActorType::Player;
}

// Null is tested first, since the rest looks into the actor. A dead player still counts while its
// object is active; a dead unit or structure doesn't.
bool IsLost(const Ref<ZelvorActor>& actor) {
    return !actor || !actor->object.IsActive() || (actor->IsDead && !IsPlayer(*actor));
}

void Mark(ZelvorActor& actor) {
    if (const auto unit = actor.object.Get<ControllableActor>())
        unit->Select();
    else if (const auto structure = actor.object.Get<ZelvorStructure>(); structure && !structure->selected)
        structure->Select();
}

}  // namespace

// Hands out a copy, so a caller may change the selection or recycle its members while it loops.
// Duplicates fall out and the order stays: A, B, A gives A, B.
Actors Members() {
    Actors members;
    if (const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance)
        for (const Ref<ZelvorActor>& actor : rig->selectedUnits)
            if (!IsLost(actor) && std::ranges::find(members, actor) == members.end())
                members.push_back(actor);
    return members;
}

std::vector<Ref<ControllableActor>> Units() {
    std::vector<Ref<ControllableActor>> units;
    for (const Ref<ZelvorActor>& actor : Members())
        if (const auto unit = actor->object.Get<ControllableActor>(); unit && !IsPlayer(*actor))
            units.push_back(unit);
    return units;
}

void Set(Actors actors) {
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    if (!rig)
        return;
    std::erase_if(actors, IsLost);
    // Those who stay selected don't report once more.
    std::erase_if(rig->selectedUnits, [&](const Ref<ZelvorActor>& actor) {
        // Whoever is wanted again leaves the list before the rest are unselected. With A and B
        // selected and B and C wanted, only A is left in it; B and C are added afterwards.
        return std::ranges::find(actors, actor) != actors.end();
    });
    rig->UnSelectAllUnits();
    for (const Ref<ZelvorActor>& actor : actors) {
        rig->AddSelectedUnit(actor);
        Mark(*actor);
    }
}

void Show(const Actors& actors) {
    Set(actors);
    const Actors members = Members();
    const Ref<ContextualUIController> menu = ContextualUIController::instance;
    if (!menu || members.empty())
        return;
    // The first member alone picks the page, even for a mixed selection.
    if (members.front()->object.Get<ZelvorStructure>()) {
        menu->StructurePage().SetMultiSelectInfo(members);
        menu->ShowPanel(menu->editStructurePanel);
    } else {
        menu->UnitPage().SetMultiSelectInfo();
        menu->ShowPanel(menu->editActorPanel);
    }
}

void Clear() {
    Set({});
}

void Attack(ZelvorActor& target) {
    for (const Ref<ControllableActor>& unit : Units())
        if (&unit->object != &target.object)
            unit->AttackEnemy(target.id);
    if (const auto visuals = target.object.Get<ActorVisualStatus>())
        visuals->HighLightTarget();
}

Ref<ZelvorActor> ActorAt(const Hit& hit) {
    if (!hit.collider)
        return nullptr;
    SceneObject& part = hit.collider->object;
    if (const auto player = part.GetAbove<ControllablePlayerActor>(); player && player->thisActor)
        return player->thisActor;
    return ZelvorActor::Of(part);
}

bool CanBeSelected(ZelvorActor& actor) {
    const Ref<ZelvorCharacter> self = ZelvorCharacter::Local();
    if (IsLost(actor) || (self && &self->object == &actor.object))
        return false;
    return actor.object.Get<ZelvorStructure>() || actor.object.Get<ControllableActor>();
}

// Works on a copy of the list of the living. The place is tested last, so isInside runs only for
// units of this team.
Actors TeamUnitsWhere(const std::function<bool(Vector3)>& isInside) {
    Actors found = livingActors->All();
    std::erase_if(found, [&](const Ref<ZelvorActor>& actor) {
        return IsPlayer(*actor) || !actor->IsOnLocalTeam() || !actor->object.Get<ControllableActor>() ||
               !isInside(actor->transform.Position());
    });
    return found;
}

}  // namespace Selection
