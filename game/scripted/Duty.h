#pragma once

#include "engine/objects/SceneObject.h"

/// What a match wants of its players at this moment, as its task, its map and the drawn way tell a person.
struct Duty {
    enum class Kind {
        /// Keep it alive.
        Defend,
        /// Be there.
        Reach,
        /// Shoot it down.
        Destroy,
        /// Press the button of a gate.
        Capture,
        /// Bring the payload there.
        Carry
    };

    Kind kind = Kind::Defend;
    /// May be none where only the place counts.
    Ref<SceneObject> thing;
    /// On the ground, where a player does it.
    Vector3 place;
    /// In metres, how far from there is near enough.
    float nearness = 4;

    // Of the match that runs.

    /// Who has begun to attack a nest stays with it; there may be none.
    static Duty Now(const Ref<SceneObject>& prey);
    /// To defend the base of this stage; a thing only where there is one.
    static Duty AtHome();

    /// It leads away from home.
    bool IsSortie() const { return kind == Kind::Destroy || kind == Kind::Capture; }
};
