#pragma once

#include "engine/PerGame.h"
#include "engine/objects/Component.h"

class FPSRemoteInteractor;
class SelectionBox;

/// The mouse from above: it turns its buttons into clicks on the world and into a selection box. The rig
/// switches its object on for that view; the hand menu is docked meanwhile.
class RTSViewController : public Component {
public:
    static void Describe(ClassOf<RTSViewController>& it);

    /// None unless the player looks from above.
    static inline Instance<RTSViewController> instance;

    // Set by the template.
    Ref<FPSRemoteInteractor> remoteInteractor;
    Ref<SelectionBox> selectionBox;

private:
    void OnEnabled() override;
    void OnLateFrame() override;
    void OnDisabled() override;

    void Click(bool isRight);
    void ReleaseSelectionBox();

    /// The click that ends a placement is the multitool's alone.
    bool wasPlacing = false;
};
