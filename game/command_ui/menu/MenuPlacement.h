#pragma once

#include "engine/objects/Component.h"

class Box;
class Canvas;
class ContextualUIController;
class ProceduralProjector;

/// Keeps the hand menu where it belongs: above a hand, floating before the player, or at the side of a flat
/// screen. Its object is a child of the rig, and so grows with a giant. It goes on in a pause.
class MenuPlacement : public Component {
public:
    static void Describe(ClassOf<MenuPlacement>& it);

    // ---- Set by the template

    Ref<Canvas> canvas;
    /// What stands on the canvas.
    Ref<Box> frame;
    /// Shines while the menu rides on a hand.
    Ref<ProceduralProjector> projector;
    /// From the left hand, as its player sees it; for the right one it is mirrored. The menu faces the eyes.
    Vector3 handPosition;
    /// In metres before the eyes. It is as much larger there as it is further away than on the hand.
    float floatingDistance = 1.2f;
    /// How many units the window has room for: through the eyes, and from above.
    Vector2 screenSize, dockedSize;

    /// What it grows out of; may be none.
    Ref<SceneObject> curTarget;

    /// A floating menu stays where it was, unless it is to come anew or has been left behind. One that a
    /// pause has opened comes along.
    void Place(bool anew, bool isDocked);
    /// Plays its opening.
    void Grow();

private:
    void OnCreated() override;
    void OnLateFrame() override;

    bool RidesOnHand() const;
    void FollowHand();
    void Float(bool anew);

    Ref<ContextualUIController> menu;
    Vector2 worldSize;
    bool hasFloated = false;
    bool wasWorn = false;
};
