#pragma once

#include <optional>

#include "engine/PerGame.h"
#include "engine/maths/Vector.h"
#include "engine/objects/Component.h"

class Box;
class FPSRemoteInteractor;

/// The mouse from above: it turns its buttons into clicks on the world and into a selection box. The rig
/// switches its object on for that view; the hand menu is docked meanwhile.
class RTSViewController : public Component {
public:
    static void Describe(ClassOf<RTSViewController>& it);

    /// None unless the player looks from above.
    static inline Instance<RTSViewController> instance;

    // Set by the template.
    Ref<FPSRemoteInteractor> remoteInteractor;
    /// On a canvas that lies on the screen.
    Ref<Box> selectionBox;

private:
    void OnEnabled() override;
    void OnLateFrame() override;
    void OnDisabled() override;

    void Click(bool isRight);
    void UpdateSelectionBox(Vector2 currentMousePos);
    void ReleaseSelectionBox();

    /// Where the left button went down, while it draws a box.
    std::optional<Vector2> startPos;
    /// The click that ends a placement is the multitool's alone.
    bool wasPlacing = false;
};
