/*
 * Lets content set the sky and air of a scene. The values live in the inherited Air, and this
 * class adds the names by which scene files reach them.
 */
#pragma once

#include "engine/classes/ClassOf.h"
#include "engine/objects/Component.h"
#include "engine/scenery/Air.h"

/// The first one that is on makes the sky and the air; without any it is a clear day.
class Surroundings : public Component, public Air {
public:
    // These names are what scene files hold, as in "Surroundings": {"sky": "dawn"}, so changing
    // one breaks the files that use it. A value of Air that isn't listed can't be set there.
    static void Describe(ClassOf<Surroundings>& it) {
        it.Field("sky", &Surroundings::sky);
        it.Field("skyTop", &Surroundings::skyTop);
        it.Field("skyHorizon", &Surroundings::skyHorizon);
        it.Field("ground", &Surroundings::ground);
        it.Field("clouds", &Surroundings::clouds);
        it.Field("sunHaze", &Surroundings::sunHaze);
        it.Field("skyLight", &Surroundings::skyLight);
        it.Field("ambient", &Surroundings::ambient);
        it.Field("lightFrom", &Surroundings::lightFrom);
        it.Field("ambientLight", &Surroundings::ambientLight);
        it.Field("fog", &Surroundings::fog);
        it.Field("fogHeight", &Surroundings::fogHeight);
        it.Field("fogThinning", &Surroundings::fogThinning);
        it.Field("exposure", &Surroundings::exposure);
        it.Field("bloom", &Surroundings::bloom);
        it.Field("occlusion", &Surroundings::occlusion);
        it.Field("contrast", &Surroundings::contrast);
        it.Field("saturation", &Surroundings::saturation);
    }
};
