#pragma once

#include "game/interaction/VRInteractableItem.h"

/// Lets the trigger switch an object on and off while the item beside this is held, as a torch's light. Kept
/// for levels that are dark enough.
class BasicToggle : public Component {
public:
    static void Describe(ClassOf<BasicToggle>& it);

    Ref<SceneObject> target;
    bool startEnabled = false;

    void ACTION(Ref<VRInteractor> hand);

private:
    void OnFirstFrame() override;

    Ref<VRInteractableItem> item;
};
