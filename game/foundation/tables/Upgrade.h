#pragma once

#include <string>
#include <vector>

#include "engine/classes/ClassOf.h"

/// What research of either kind has: that of an armory during a match, and that which a player keeps.
struct Upgrade {
    int id = 0;
    /// Also the key of its title.
    std::string name;
    /// In minerals or research points.
    int cost = 0;
    std::string description;
    /// In seconds.
    int time = 0;
    /// 0 for the first of a chain, more for those that follow and replace it, below 0 for what is always
    /// on offer.
    int groupIndex = 0;
    /// What the icon on upgraded things says.
    std::string iconText;
    /// The share that is added to damage or health.
    float multiplier = 0;
    // The lower and the higher levels of its chain; -1 stands for none.
    std::vector<int> prevUpgradesRequired, greaterLevels;

    static void Describe(ClassOf<Upgrade>& it);
};
