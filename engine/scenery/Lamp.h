/*
 * Joins a `LampLight` to `Visible` and describes its five fields here, since that plain struct has
 * no description of its own.
 */
#pragma once

#include "engine/classes/ClassOf.h"
#include "engine/scenery/Lights.h"
#include "engine/scenery/Visible.h"

class Lamp : public Visible, public LampLight {
public:
    static void Describe(ClassOf<Lamp>& it) {
        it.Field("colour", &Lamp::colour);
        it.Field("strength", &Lamp::strength);
        it.Field("range", &Lamp::range);
        it.Field("angle", &Lamp::angle);
        it.Field("shadows", &Lamp::shadows);
    }
};
