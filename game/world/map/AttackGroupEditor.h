#pragma once

#include "game/match/waves/AttackGroup.h"
#include "game/world/map/MapRecords.h"

/// Makes a lane of the director from one of a map; the points become children of its object.
class AttackGroupEditor : public Component {
public:
    static void Describe(ClassOf<AttackGroupEditor>&) {}

    AttackGroup waveGroup;

    /// Its preferred target is left to the wiring, since that arrives later.
    void LoadAttackGroup(const MapRecords::WorldAttackGroup& group);
};
