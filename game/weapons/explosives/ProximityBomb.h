#pragma once

#include "game/actors/ZelvorActor.h"
#include "game/weapons/explosives/Charge.h"

/// A mine. Any living actor that comes near sets it off, friend or foe, when its owner's peer notices. That
/// peer deals the blast, and its player is credited.
class ProximityBomb : public ZelvorActor, public Charge {
public:
    static void Describe(ClassOf<ProximityBomb>& it);

    bool detectEnemies = true;
    float checkEverySeconds = 1;
    /// Otherwise it is only hidden.
    bool despawnOnExplosion = true;

    bool ShouldActivate() const;
    /// As its owner, for all; and wherever it has been shot.
    void Explode();

private:
    void OnFirstFrame() override;

    void Check();
    void ExplodeProximityNetworked();
};
