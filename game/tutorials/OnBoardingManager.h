#pragma once

#include <string>
#include <vector>

#include "engine/PerGame.h"
#include "engine/objects/Event.h"
#include "engine/objects/SceneObject.h"
#include "game/player/Controls.h"
#include "game/tutorials/WayAboard.h"

class Agent;
class TutorialAlertController;
class VehicleSeats;

/// Teaches in the midst of real matches, each peer its own player: over the nearest thing that can be
/// repaired, opened or boarded a badge says so, until the player has done it often enough. It also holds the
/// match while lessons want that.
///
/// Who sees a chance for a lesson tells by `SpawnNewAlert`; actors do so through `AskLessons`.
class OnBoardingManager : public Component {
public:
    static void Describe(ClassOf<OnBoardingManager>& it);

    /// None in levels without lessons.
    static inline Instance<OnBoardingManager> instance;

    // ---- The lessons

    struct TutorialAchievements {
        /// The map name of the level that teaches it.
        std::string map;
        /// It is no longer offered.
        bool achieved = false;
        int id = 0;
        /// How often it was done stands under this key in the preferences.
        std::string titleId;
        /// Of the badge: the key of a word, and its sign.
        std::string name, icon;
        /// What it begins with, for a lesson of which nothing else names the control.
        Controls::Deed deed = Controls::Deed::None;
        int timesToComplete = 1, timesCompleted = 0;

        static void Describe(ClassOf<TutorialAchievements>& it);
    };
    /// Set by the template.
    std::vector<TutorialAchievements> achievements;

    static constexpr int RepairLesson = 1, ReviveLesson = 2, CrateLesson = 3, DropshipRewardLesson = 4,
                         EnemyRewardLesson = 5, MineralLesson = 7, ShieldLesson = 8, DrivingLesson = 11,
                         ReloadLesson = 12, LauncherLesson = 14, GroupLesson = 15, NestLesson = 16,
                         SteeringLesson = 17, SpendingLesson = 18, StayLesson = 19, LeavingLesson = 20,
                         HealingLesson = 21, FlyingLesson = 22;

    /// Null when there is none with that id.
    TutorialAchievements* GetAchivement(int id);
    /// This player has done it once more.
    static void Count(TutorialAchievements& lesson);
    /// The same by its id, until it is learned. Levels without lessons don't count.
    static void Count(int id);
    /// For the switch in the menu: all are offered from now on, as if new, or none.
    void OfferLessons(bool on);

    /// So near, one is told how to get on.
    static constexpr float NearVehicle = 9;

    /// No enemy is so near that this player has to fight it. What can wait is told only then.
    static bool HasTimeToRead();

    // ---- Where they are on offer

    struct Alert {
        /// From its place, which may move, in the world's axes.
        Vector3 offset;
        int achievementId = 0;
        Ref<SceneObject> alertObject;
        /// Where it is done: the object itself, or what lies elsewhere, as the body of a ghost.
        Ref<SceneObject> place;
    };
    std::vector<Alert> alerts;
    /// The template of a badge.
    Ref<TutorialAlertController> tutorialAlertController;

    /// Not for a lesson that is unknown or learned, nor twice for one object. If it is done at another, it is
    /// on offer for as long as that is there.
    void SpawnNewAlert(Vector3 position, int achievementId, Ref<SceneObject> alertObject,
                       Ref<SceneObject> place = {});
    /// This player has done the lesson on that object.
    void RemoveAlert(Ref<SceneObject> alertObject);
    /// There is nothing left to do on it, whoever did it.
    void DropAlert(Ref<SceneObject> alertObject);

    // ---- Holding the match

    /// The countdown to the next wave stands still.
    bool stopWaves = false;
    /// In scripted levels, no more enemies of the present wave come.
    bool pauseWaves = false;
    bool canPauseWaves = false;
    /// Aliens stand still until `ResumeAliens`, which wakes only those.
    void StopAliens();
    void ResumeAliens();

    /// For the lesson that shows them.
    Event<> ReloadInstructionsAsked;
    void ShowReloadInstructions() { ReloadInstructionsAsked.Raise(); }

private:
    void OnCreated() override { instance = *this; }
    void OnFirstFrame() override;
    void OnLateFrame() override;

    /// The nearest chance for it that suits; null when there is none near enough.
    const Alert* NearestFor(const TutorialAchievements& lesson, bool (*suits)(const Alert&)) const;
    /// How to get on what is near; and in a headset, what its driver holds.
    void TeachDriving();
    /// The key of what the control for it does; empty when there is nothing to teach.
    std::string DrivingHint();
    /// The same for a driver: to take the handles, then what can be done with them, and after they were let
    /// go, the way out, once a ride.
    std::string DriversHint(const VehicleSeats& seats);
    /// One control after the other, until each was tried once.
    std::string SteeringHint(const VehicleSeats& seats);
    /// It has stood for a while, and its driver may wonder how to get off.
    bool HasStopped(const VehicleSeats& seats);

    /// One for each lesson that has been on offer, in the order of `achievements`.
    std::vector<Ref<TutorialAlertController>> badges;
    std::vector<Ref<Agent>> stoppedAgents;
    std::string drivingHint;
    WayAboard wayAboard;
    Ref<SceneObject> ridden;
    /// During this ride.
    bool hasHeldHandles = false;
    /// How to get off, during this ride, since there was last something to do on foot.
    float secondsTold = 0;
    bool wasToBuild = false;
    float secondsToRemind = 0;
    /// For so long only one hand has held the handles, which doesn't drive.
    float secondsByOne = 0;
    /// How many of the driver's controls were tried since the handles were taken.
    std::size_t controlsTried = 0;
    Vector3 stoodAt;
    float secondsStood = 0;
};
