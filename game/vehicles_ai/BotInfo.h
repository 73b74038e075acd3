#pragma once

#include <string>

#include "engine/maths/Colour.h"

/// What boards show of a bot.
struct BotInfo {
    struct BotData {
        std::string name;
        int experience = 0, kills = 0, deaths = 0, team = 0, botIndex = 0, score = 0;
        Colour color;
    };
};
