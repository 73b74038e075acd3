#pragma once

#include <array>

#include "game/tutorials/Lessons.h"

class DropshipParachute;
class GameControllerSurvival;
class LessonGuide;
class TalvecAISystem;

/// A new player's first battle: a match of Survival in which a robot asks for one thing at a time, from the
/// first gun to the ship that takes them home. It belongs on the hub of a level whose match is marked as
/// `PlaceRules::hasLessons`, with four stages. A win is remembered, and the battle is not offered again.
///
/// A beacon's rest lasts until the lessons there are done, and waves are held until one is to be beaten.
class SurvivalIntroController : public Lessons {
public:
    static void Describe(ClassOf<SurvivalIntroController>& it);

    /// What a step may ask for. `Teach` has the routine of each.
    enum Task : int {
        Nothing,
        TakeWeapon,
        StartMatch,
        FirstBeacon,
        OpenCrate,
        TakeMultitool,
        WinDroid,
        SecondBeacon,
        Jump,
        ThirdBeacon,
        BuildDroid,
        BeatWave,
        Tower,
        HoldOut
    };

    // ---- Set by the scene

    Ref<LessonGuide> assistant;
    /// Aliens stand there and fight, before the first beacon and the second.
    std::vector<Ref<SceneObject>> firstGuards, secondGuards, thirdGuards;
    /// Holds the droid that is to be won over.
    Ref<DropshipParachute> rewardBox;
    /// Where one jumps off, and where one should land. Between them, whoever is so much below has fallen.
    Ref<SceneObject> jumpStart, jetPackDestination;
    float depthOfFall = 2.5f;
    /// Where the fallen come back once they are across.
    std::vector<Ref<SceneObject>> startsAcross;
    /// Where they come back while the ship waits: neither amid the swarm nor aboard.
    std::vector<Ref<SceneObject>> havens;
    /// The decks of the towers.
    std::vector<Ref<SceneObject>> towers;
    /// "It was too low", "our friends are coming", and "get on board".
    Sound letsTryAgain, armyComing, shipIsHere;

    /// Without a mark, it is where the robot leads.
    std::optional<Vector3> Goal() const override;

    /// From the opening of the level.
    void InitAssistant();

private:
    void OnCreated() override;
    void OnFirstFrame() override;
    void OnFrame() override;

    Routine Teach(int step) override;
    void OnSkipped(int step) override;

    /// A ship drops a crate for who is hurt, as in any match.
    Routine HealLearner();
    /// The learner is hurt, has time to open one, and there is none.
    bool NeedsCrate() const;
    void HoldWaves();
    void Lead(Vector3 place);
    void Lead(const SceneObject& to);
    GameControllerSurvival& Mode() const;
    void OnGameEnded();
    void GameEndedFailSafe();

    // ---- The deeds

    Routine HoldAWeapon();
    Routine BeginMatch();
    /// A bomber clears the place before the player comes back, so that nobody falls to the same aliens twice.
    Routine AvengePlayer();
    Routine Reach(int stage, std::vector<Ref<SceneObject>> guards);
    void PlaceGuard(const SceneObject& place) const;
    /// Whoever has run past aliens has them at their heels, and could do nothing else there. The robot helps,
    /// and after a while one goes on, for who doesn't find the last.
    Routine BeatPursuers();
    /// May be none.
    static Ref<ZelvorActor> AlienNearby();
    /// What to do on the way to the first aliens.
    void ShowHowToAdvance(bool isOnTheWay) const;
    Routine Open();
    Routine SurviveAWave();
    Routine HoldUntilTheShip();

    // With a droid, in DroidLessons.cpp
    Routine HoldMultitool();
    Routine MakeCompanion();
    Routine BuildACombatDroid();
    /// That from the crate; a new one, if it has fallen.
    Ref<TalvecAISystem> Droid();
    /// Unless it stands there.
    static void CallIntoView(TalvecAISystem& droid);
    /// Until the step ends.
    void LetStandStill(TalvecAISystem& droid);

    // With the jet pack, in JumpingLessons.cpp
    Routine Cross();
    /// Whoever has come down between the two edges stands before the gap again.
    void CatchFall();
    bool IsAcross() const;
    /// Also the units that follow, which can't jump.
    void BringAcross(bool withPlayer);
    Routine ClimbATower();
    bool IsOnTower() const;
    /// From there one would jump against its underside.
    static bool IsRightBelow(const SceneObject& deck);
    Routine StepBackFrom(Ref<SceneObject> deck);

    Ref<TalvecAISystem> rewardBot;
    int fallsIntoGap = 0;
    /// Since the last fall.
    bool hasJumped = false;
    bool isNewcomer = false;
};
