#pragma once

#include <optional>
#include <vector>

#include "engine/maths/Vector.h"
#include "engine/objects/SceneObject.h"

/// Knows where a display that lies over the window has words at this moment. A sign in the world below them
/// would leave loose ends.
class HudWords : public Component {
public:
    static void Describe(ClassOf<HudWords>& it);

    /// Those words come and go right below these.
    std::vector<Ref<SceneObject>> places;

    /// A sign there, with that much to each side, in metres. Never in a headset, where displays lie before
    /// all signs, and follow the head.
    static bool Cover(Vector3 sign, Vector2 half);
    /// Where such a sign is clear of words, displays and the upper edge of the window: there or lower. None
    /// for whoever looks so far away from it that they don't look for it.
    static std::optional<Vector3> PlaceBelow(Vector3 sign, Vector2 half);

private:
    /// In pixels of the window, from its lower left corner.
    bool CoversPixels(Vector2 middle, Vector2 half) const;
};
