#pragma once

#include "engine/objects/Component.h"

/// The director of a match's waves, beside its hub. It also holds this player's minerals.
class WaveManager : public Component {
public:
    static void Describe(ClassOf<WaveManager>& it) { it.Field("resources", &WaveManager::resources); }

    float resources = 0;
};
