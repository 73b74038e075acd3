#pragma once

#include <string>

#include "engine/maths/Colour.h"
#include "engine/objects/SceneObject.h"

struct BotInfo {
    /// How well bots fight at a difficulty.
    struct Skill {
        /// From the first sight of somebody to the first shot.
        float reactionSeconds = 0.4f;
        /// From one burst to the next.
        float pauseSeconds = 0.3f;
        /// Each life draws its accuracy from between these.
        float leastAccuracy = 0.5f, mostAccuracy = 1;
        /// The gun swings onto a person whom it fights, and follows them so many seconds late.
        float lateness = 0.3f;
        /// Of each bullet.
        int damage = 9;
        /// In degrees, how far its bullets spread.
        float spread = 1.6f;
        /// Times the minerals that a player gets, and times as often a unit for them.
        float income = 1;
        /// It comes back about so much later than a person would, unless it fights beside people.
        float restSeconds = 0;
        /// So long after the start it leaves the rivals' gate alone, and fights for the land between the two:
        /// else bots would decide the match while people still look about.
        float peaceOfGates = 0;
        /// Where players fight each other and the map has no number of its own.
        int health = 100;
        /// Each life draws from between this and 1 how likely it raises its shield when hit, and how likely
        /// it makes for the nearest base rather than for any.
        float leastWit = 0;

        static void Describe(ClassOf<Skill>& it);
    };

    /// A bot's temper, drawn anew for each of its lives. All are chances or shares, from 0 to 1.
    struct BotConfig {
        /// That a hit makes it raise its shield.
        float shieldProbabilty = 0;
        /// That it makes for the nearest base, and that it buys the cheaper unit after a capture.
        float nearestGateDestinationProbability = 0, talvecUnitsProbabilty = 0;
        /// At 1 it never misses a person's chest; at 0.5 by up to 0.75 m.
        float accuracy = 1;
    };

    /// What boards show of a bot.
    struct BotData {
        std::string name;
        int experience = 0, kills = 0, deaths = 0, team = 0, botIndex = 0, score = 0;
        Colour color;
    };
};
