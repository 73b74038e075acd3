#pragma once

#include "engine/objects/SceneObject.h"

class Text;

/// Keeps its object turned to the player's eyes, and large enough to be read. It hides under the displays in
/// the corners, and at the end of a match, where it would hang before the end board.
class FloatingSign : public Component {
public:
    static void Describe(ClassOf<FloatingSign>& it);

    /// Beyond so many metres it looks no smaller.
    float steadyFrom = 35;
    /// Walls hide it. Among rooms, it would else seem to speak of the wall.
    bool needsSight = false;
    /// Says how far it is to the sign, which may shine through rock. May be none.
    Ref<Text> distanceText;

private:
    void OnCreated() override { size = transform.LocalScale(); }
    void OnLateFrame() override;

    Vector3 size;
};
