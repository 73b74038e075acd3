#pragma once

#include "game/units/shells/ExplosiveProjectile.h"

/// The corruptor's shell: it hurts players, turns their units, and leaves all else alone.
class ExplosiveTeamSwitcherProjectile : public ExplosiveProjectile {
public:
    static void Describe(ClassOf<ExplosiveTeamSwitcherProjectile>& it);

    /// Seconds that a unit stays on the alien side.
    float corruptedTimer = 600;

private:
    void Affect(ZelvorActor& actor) override;

    bool hasCaught = false;
};
