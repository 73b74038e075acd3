#pragma once

#include <optional>
#include <string>

#include "engine/objects/SceneObject.h"

/// What a commander buys for what already stands, with minerals that it has no better use for.
struct Improvement {
    /// For one of this player's own around that place; none when nothing is on offer that it could pay.
    static std::optional<Improvement> Near(Vector3 base, float radius);

    /// Its page in the hand menu has the button.
    Ref<SceneObject> thing;
    std::string button;
};
