#pragma once

#include "engine/objects/SceneObject.h"

/// Keeps the actor on its object on another side for a while, and takes itself off afterwards. Every peer
/// adds its own and counts for itself; the switch comes from the actor's owner.
class AllySwitcher : public Component {
public:
    static void Describe(ClassOf<AllySwitcher>&) {}

    /// Also for one that has switched already, whose time starts anew.
    void ChangeTeams(int team, float seconds);
    /// For an actor that is known to have switched.
    void RestoreAfter(float seconds);
    void RestoreTeams();
    float SecondsLeft() const;

private:
    void OnCreated() override;
    void ShowSwitch();

    /// In game time.
    double until = 0;
};
