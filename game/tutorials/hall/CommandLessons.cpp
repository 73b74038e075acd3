/*
 * Lessons in giving orders: entering a bunker, building an extractor, upgrading a turret and
 * sending a droid. Apart from the extractor's, which hands over to Build, the routines mark their
 * object and then look frame by frame whether the deed is done. Own supplies what a lesson needs
 * if none is alive, so a step can begin even where the earlier ones built nothing.
 */
#include <algorithm>
#include <optional>

#include "engine/network/Network.h"
#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "engine/paths/Agent.h"
#include "engine/paths/Paths.h"
#include "game/actors/AskMatch.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/upgrades/UpgradeController.h"
#include "game/command_ui/multitool/VRRemoteInteractor.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/tutorials/ControlHint.h"
#include "game/tutorials/hall/GameControllerTutorial.h"
#include "game/units/TalvecAIEventsManager.h"
#include "game/units/TalvecAISystem.h"

namespace {

using Controls::Deed;

}  // namespace

Routine GameControllerTutorial::StandInShelter() {
    constexpr float Wall = 2.2f, Roof = 1;
    const Ref<ZelvorActor> shelter = Own("Bunker");
    // One comes in as one boards a tower. The arc sinks on its way: aimed at anything lower from afar, it
    // would end on the ground before the bunker.
    Mark(shelter->object.FindChild("Body/Shelter/Stand"), "bunker", 1.45f);
    // The feet are taken into the bunker's own space, so its turn doesn't matter. At (1.5, 0.2,
    // -2) the larger side is 2, under 2.2, and 0.2 is under 1: inside. Without a bunker, zero
    // passes both tests and the wait ends.
    co_await Until([=] {
        const Vector3 at = shelter ? shelter->transform.PointToLocal(FeetOfLearner()) : Vector3::Zero;
        return std::max(std::abs(at.x), std::abs(at.z)) < Wall && at.y < Roof;
    });
    co_await LetBeSeen();
}

Routine GameControllerTutorial::BuildAtMinerals() {
    const Ref<SceneObject> minerals = Bring(station, "Minerals");
    Mark(minerals, "minerals", 2);
    co_await Build("MineralExtractor");
}

Routine GameControllerTutorial::Upgrade() {
    for (Ref<ZelvorActor> turret = Own("Turret"), marked;; co_await NextFrame()) {
        // Asked for anew each frame: Own gives the living turret, or makes another if it has been
        // lost.
        turret = Own("Turret");
        if (turret->object.Get<UpgradeController>()->hasUpgrade)
            break;
        if (std::exchange(marked, turret) != turret)
            Mark(turret->object, "upgrade", 2.6f);
        if (AskToSelect(*turret))
            ControlHint::Hide();
    }
    co_await LetBeSeen();
}

Routine GameControllerTutorial::SendDroid() {
    constexpr float Far = 1;
    const Ref<ZelvorActor> droid = Own("CombatDroid");
    // One that was built into a corner could obey no order.
    const Vector3 free = Part("Deed")->transform.Position();
    if (!Paths::instance->CanReach(droid->transform.Position(), free))
        droid->talvecRef->m_NavMeshAgent->Warp(free);
    // It would go behind its learner, again and again.
    droid->object.Get<TalvecAIEventsManager>()->CompanionGuardPosition(droid->transform.Position());
    const Ref<SceneObject> mark = Mark(droid->object, "droid", 2.6f);
    const auto place = [] {
        const Ref<VRRemoteInteractor> tool = VRRemoteInteractor::InMainHand();
        return tool ? std::optional(tool->selectedDestination) : std::nullopt;
    };
    std::optional<Vector3> before = place();
    // It may wander a little by itself.
    for (Vector3 start = droid->transform.Position();
         droid && Distance(start, droid->transform.Position()) < Far; co_await NextFrame()) {
        // The start moves along with the droid until the tool's destination differs from the first
        // one seen, so only the way since the order counts. With a stopping distance of 2, a goal
        // 2.5 away is under 2 + 1 and ends the wait at once.
        if (!before || !place() || Distance(*before, *place()) < 0.01f)
            start = droid->transform.Position();
        else if (Distance(start, *place()) < droid->talvecRef->StoppingDistance + Far)
            break;  // For so little it doesn't walk.
        if (!before)
            before = place();
        const bool isSelected = AskToSelect(*droid);
        mark->SetActive(!isSelected);
        if (isSelected)
            ControlHint::Show(Deed::Fire, "Move");
    }
    co_await LetBeSeen();
}

// Meant to be called each frame. It hints at the first thing lacking, the multitool before the
// selection, and shows nothing if both are there, which leaves the hint to the caller.
bool GameControllerTutorial::AskToSelect(const ZelvorActor& actor) {
    const bool isSelected = std::ranges::count(Learner().selectedUnits, &actor, &Ref<ZelvorActor>::Get) > 0;
    // It would hold the view at a flat screen, and hide the unit in a headset.
    if (!isSelected && Learner().contextualUIOpen)
        Learner().CloseContextualUI(false);
    if (!Learner().HoldsMultitool())
        ControlHint::Show(Deed::HandMenu, "MultiLongName");
    else if (!isSelected)
        ControlHint::Show(Deed::Fire, "HintSelect");
    return isSelected;
}

Ref<ZelvorActor> GameControllerTutorial::Own(const std::string& kind) {
    for (const Ref<SceneObject>& thing : built)
        if (const Ref<ZelvorActor> actor = thing ? thing->Get<ZelvorActor>() : nullptr;
            actor && !actor->IsDead && actor->actorName == kind)
            return actor;
    const Ref<SceneObject> made = network->Create(kind, Part("Deed")->transform.Position(), {});
    // Noted at once, so that the next call finds it instead of making another, and ClearSection
    // takes it away with the rest.
    NoteBuilt(0, made);
    const Ref<ZelvorActor> actor = made->Get<ZelvorActor>();
    AskMatch::SetUpStructure(*actor, ZelvorCharacter::Local()->teamId);
    network->Create("MaterializeSFX", made->transform.Position(), {});
    return actor;
}
