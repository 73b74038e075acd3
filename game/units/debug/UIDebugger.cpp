/*
 * Writes a unit's states, targets and destinations into the texts of a panel every frame. The unit
 * is looked up once, among the objects above, so the panel must be hung under it before its first
 * frame. It only reads the unit and changes nothing in it.
 */
#include "game/units/debug/UIDebugger.h"

#include "engine/panels/Text.h"
#include "engine/paths/Agent.h"
#include "engine/text/NumberText.h"
#include "game/units/UnitDefence.h"

namespace {

void ShowPoint(Text& text, Vector3 point) {
    text.SetPlainText(Fixed(point.x, 1) + ", " + Fixed(point.y, 1) + ", " + Fixed(point.z, 1));
}

// Takes any enum that `NameOf` can name, so one function serves all four states.
void ShowState(Text& text, auto state) {
    text.SetPlainText(std::string(NameOf(state)));
}

}  // namespace

void UIDebugger::Describe(ClassOf<UIDebugger>& it) {
    it.Field("CombatState", &UIDebugger::CombatState);
    it.Field("BlockingState", &UIDebugger::BlockingState);
    it.Field("MovementState", &UIDebugger::MovementState);
    it.Field("CurrentBehaviour", &UIDebugger::CurrentBehaviour);
    it.Field("IsRageMode", &UIDebugger::IsRageMode);
    it.Field("TeamId", &UIDebugger::TeamId);
    it.Field("CurrentTarget", &UIDebugger::CurrentTarget);
    it.Field("CurrentFollowTarget", &UIDebugger::CurrentFollowTarget);
    it.Field("CurrentTargetDestination", &UIDebugger::CurrentTargetDestination);
    it.Field("CurrentNewTarget", &UIDebugger::CurrentNewTarget);
}

void UIDebugger::OnFirstFrame() {
    unit = object.GetAbove<TalvecAISystem>();
}

void UIDebugger::OnFrame() {
    // A panel with no unit above it keeps the texts of its template.
    if (!unit)
        return;
    ShowState(*CombatState, unit->CombatStateRef);
    // A unit may have no defence, and then it is shown as not blocking.
    ShowState(*BlockingState,
              unit->defence ? unit->defence->CurrentBlockingState : UnitDefence::BlockingState::NotBlocking);
    ShowState(*MovementState, unit->CurrentMovementState);
    ShowState(*CurrentBehaviour, unit->BehaviorRef);
    if (unit->CurrentTarget)
        CurrentTarget->SetPlainText(unit->CurrentTarget->Name());
    if (unit->CurrentFollowTarget)
        CurrentFollowTarget->SetPlainText(unit->CurrentFollowTarget->Name());
    ShowPoint(*CurrentTargetDestination, unit->m_NavMeshAgent->Destination());
    // Despite the field's name this is a point, not the name of a target.
    ShowPoint(*CurrentNewTarget, unit->SingleDestination);
    IsRageMode->SetPlainText(unit->isInRageMode ? "Yes" : "No");
    TeamId->SetPlainText(std::to_string(unit->teamId));
}
