#pragma once

#include "engine/objects/SceneObject.h"

/// Arrows that run from a player's free hand to where it is needed next.
class ReloadIndicatorController : public Component {
public:
    static void Describe(ClassOf<ReloadIndicatorController>& it);

    /// None hides them.
    void LeadTo(const Ref<SceneObject>& place);
    const Ref<SceneObject>& Goal() const { return goal; }

private:
    void OnLateFrame() override;

    Ref<SceneObject> goal;
};
