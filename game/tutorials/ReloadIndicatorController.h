#pragma once

#include "engine/objects/SceneObject.h"

class VRInteractor;

/// Arrows that run from a player's hand to where it is needed next.
class ReloadIndicatorController : public Component {
public:
    static void Describe(ClassOf<ReloadIndicatorController>& it);

    /// From that hand, or else from the free one. No place hides them.
    void LeadTo(const Ref<SceneObject>& place, const Ref<VRInteractor>& hand = nullptr);
    const Ref<SceneObject>& Goal() const { return goal; }

private:
    void OnLateFrame() override;

    Ref<SceneObject> goal;
    Ref<VRInteractor> hand;
};
