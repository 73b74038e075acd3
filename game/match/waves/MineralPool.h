#pragma once

#include "engine/classes/ClassOf.h"

/// This player's minerals in the match. A part of `WaveManager`; before spending, ask the hub's
/// `availableResources`.
class MineralPool {
public:
    static void Describe(ClassOf<MineralPool>& it);

    /// In a squad it may be below 0: the others pay.
    float resources = 0;
    /// The players share their minerals.
    bool sharedResources = false;

    /// The income, and how much of it a match brings at most; 0 is no end.
    float resourcesXSecond = 1, maxResources = 0;
    float resourcesGiven = 0;

    void AddResources(int additional) { resources += static_cast<float>(additional); }
    /// As the player's property. It happens by itself once a second.
    void PublishResources();

protected:
    void Earn(float seconds);
    void PublishInTime(float seconds);

private:
    float updateResourcesTimer = 1;
};
