#pragma once

#include <string>
#include <vector>

#include "engine/PerGame.h"
#include "engine/objects/Component.h"
#include "engine/objects/Event.h"

/// Knows which lessons a new player has still to be shown in a match.
class OnBoardingManager : public Component {
public:
    static void Describe(ClassOf<OnBoardingManager>&) {}

    /// None in levels without lessons.
    static inline Instance<OnBoardingManager> instance;

    struct TutorialAchievements {
        /// The map name of the level that teaches it.
        std::string map;
        bool achieved = false;
    };
    std::vector<TutorialAchievements> achievements;

    /// While a lesson holds them up: the countdown to the next wave, and the enemies of the present one.
    bool stopWaves = false, pauseWaves = false;
    bool canPauseWaves = false;

    /// For the lesson that shows them.
    Event<> ReloadInstructionsAsked;
    void ShowReloadInstructions() { ReloadInstructionsAsked.Raise(); }

private:
    void OnCreated() override { instance = *this; }
};
