/*
 * Pairs a scene object with a match difficulty and describes both, so that content can fill them
 * in.
 */
#pragma once

#include "engine/classes/ClassOf.h"
#include "engine/objects/SceneObject.h"
#include "game/foundation/settings/MatchSettings.h"

/// Where something stands in matches of one difficulty.
struct DifficultPositioner {
    // A reference to a whole object, whatever the name suggests.
    Ref<SceneObject> transform;
    MatchSettings::Difficulty difficulty{};

    static void Describe(ClassOf<DifficultPositioner>& it) {
        it.Field("transform", &DifficultPositioner::transform);
        it.Field("difficulty", &DifficultPositioner::difficulty);
    }
};
