#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "engine/PerGame.h"
#include "engine/objects/Event.h"
#include "engine/objects/SceneObject.h"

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
        int id = 0;
    };
    std::vector<TutorialAchievements> achievements;

    static constexpr int RepairLesson = 1, ReviveLesson = 2, CrateLesson = 3, DropshipRewardLesson = 4,
                         EnemyRewardLesson = 5, DrivingLesson = 11;
    /// Where a lesson is on offer.
    struct Alert {
        Vector3 position;
        int achievementId = 0;
        Ref<SceneObject> alertObject;
    };
    std::vector<Alert> alerts;

    /// Not for a lesson that is unknown or learned, nor twice for one object.
    void SpawnNewAlert(Vector3 position, int achievementId, Ref<SceneObject> alertObject) {
        const auto lesson = std::ranges::find(achievements, achievementId, &TutorialAchievements::id);
        if (lesson == achievements.end() || lesson->achieved)
            return;
        RemoveAlert(alertObject);
        alerts.push_back({position, achievementId, alertObject});
    }
    void RemoveAlert(Ref<SceneObject> alertObject) {
        std::erase_if(alerts, [&](const Alert& alert) {
            return !alert.alertObject || alert.alertObject == alertObject;
        });
    }

    /// While a lesson holds them up: the countdown to the next wave, and the enemies of the present one.
    bool stopWaves = false, pauseWaves = false;
    bool canPauseWaves = false;

    /// For the lesson that shows them.
    Event<> ReloadInstructionsAsked;
    void ShowReloadInstructions() { ReloadInstructionsAsked.Raise(); }

private:
    void OnCreated() override { instance = *this; }
};
