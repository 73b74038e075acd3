#pragma once

#include "engine/classes/ClassOf.h"
#include "engine/objects/Component.h"

/// On the root of a sky that maps can name, beside its `Surroundings`.
class MapSky : public Component {
public:
    static void Describe(ClassOf<MapSky>& it) {
        it.Field("fogDensity", &MapSky::fogDensity);
        it.Field("sunColour", &MapSky::sunColour);
        it.Field("roomLight", &MapSky::roomLight);
        it.Field("firstRoom", &MapSky::firstRoom);
    }

    /// As maps give it: what is 1 / density metres away keeps a third of its colour.
    float fogDensity = 0.002f;
    Colour sunColour;
    /// What cool light in a wreck turns to, where a sun burns outside; black leaves it.
    Colour roomLight{0, 0, 0};
    /// A template, in which one boards a wreck there; none for the usual room.
    Ref<SceneObject> firstRoom;
};
