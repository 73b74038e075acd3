#pragma once

#include "engine/objects/SceneObject.h"

class TalvecAISystem;
class Text;

/// Shows the states of the unit above it.
class UIDebugger : public Component {
public:
    static void Describe(ClassOf<UIDebugger>& it);

    // Set by the template.
    Ref<Text> CombatState, BlockingState, MovementState, CurrentBehaviour, IsRageMode, TeamId;
    /// They keep the last name while there is none.
    Ref<Text> CurrentTarget, CurrentFollowTarget;
    /// Where it heads now, and where it was sent.
    Ref<Text> CurrentTargetDestination, CurrentNewTarget;

private:
    void OnFirstFrame() override;
    void OnFrame() override;

    Ref<TalvecAISystem> unit;
};
