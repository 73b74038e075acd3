#pragma once

#include <vector>

#include "game/weapons/explosives/VRGrenade.h"

/// A grenade that hurts nobody: the units and aliens in its blast fight for its thrower for a while. Those
/// that another side has taken go back to their own.
class VRTeamChangingGrenade : public VRGrenade {
public:
    static void Describe(ClassOf<VRTeamChangingGrenade>& it);

    /// Seconds, unless the thrower has the research for more.
    float corruptedTimer = 60;

private:
    void Burst(Vector3 place) override;

    /// The thrower names who is caught, so that all agree. The side is that of the sender's character.
    void ExplodeNetworkedTeams(Vector3 place, float timeToRestore, std::vector<int> caught);
};
