#pragma once

#include <string>

#include "engine/classes/ClassOf.h"

/// The measures of those that walk on one mesh. Agents name their kind; the one without a name is the usual
/// one.
struct WalkKind {
    std::string name;
    float radius = 0.5f;
    float height = 2;
    /// How high a step they climb.
    float step = 0.4f;
    /// How steep the ground may be, in degrees.
    float slope = 45;

    bool operator==(const WalkKind&) const = default;
    /// Whether ground can be measured for it.
    bool IsSound() const;
    static void Describe(ClassOf<WalkKind>& it) {
        it.Field("name", &WalkKind::name);
        it.Field("radius", &WalkKind::radius);
        it.Field("height", &WalkKind::height);
        it.Field("step", &WalkKind::step);
        it.Field("slope", &WalkKind::slope);
    }
};
