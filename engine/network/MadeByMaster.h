#pragma once

#include "engine/objects/Component.h"

/// In a template beside its `NetworkView`: only the room's master creates it for all players. It belongs on
/// whatever acts for the room wherever it stands, such as what spawns others, or what decides a match.
class MadeByMaster : public Component {
public:
    static void Describe(ClassOf<MadeByMaster>&) {}
};
