#pragma once

#include <algorithm>
#include <cmath>

#include "engine/classes/ClassOf.h"

/// Lasts for some seconds of fire. It is reloaded only once it has run out.
class VulcanMagazine {
public:
    static void Describe(ClassOf<VulcanMagazine>& it);

    /// In seconds.
    float firePeriod = 7, reloadTimer = 3;

    bool IsLoaded() const { return fired < firePeriod; }
    /// What is left of it, or how far the reload has come: from 0 to 1.
    float Share() const { return IsLoaded() ? 1 - fired / firePeriod : reloaded / reloadTimer; }
    /// As the gunner reads it: 100 for seven seconds.
    int Rounds() const { return std::max(int(std::lround((firePeriod - fired) * 100 / 7)), 0); }

    void Advance(float seconds, bool isFiring) {
        if (IsLoaded())
            fired += isFiring ? seconds : 0;
        else if ((reloaded += seconds) >= reloadTimer)
            fired = reloaded = 0;
    }

private:
    float fired = 0, reloaded = 0;
};
