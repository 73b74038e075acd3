#pragma once

#include "game/weapons/melee/PuncherController.h"

/// Marks the collider of a fist, by which buttons know that this player has pressed them.
class PuncherDamager : public Component {
public:
    static void Describe(ClassOf<PuncherDamager>& it) { it.Field("puncher", &PuncherDamager::puncher); }

    Ref<PuncherController> puncher;
};
