#pragma once

#include <string>
#include <vector>

#include "game/tutorials/Lessons.h"

class LessonGuide;
class TutorialSpawner;
class VRGunHandler;

/// The training hall. A robot leads the player from station to station, where a section of the lessons awaits
/// them, and to the range at the end. Each section that was reached can be opened again.
///
/// A station is an object "Station NAME", named after its section. What else the level names for the lessons
/// stands in `content/authoring/levels/tools/hall_lessons.py`.
class GameControllerTutorial : public Lessons {
public:
    static void Describe(ClassOf<GameControllerTutorial>& it);

    /// None outside of the hall.
    static inline Instance<GameControllerTutorial> instance;

    /// What a step may ask for. `Do` has the routine of each.
    enum Task : int {
        Nothing,
        Welcome,
        WalkThere,
        FollowOn,
        TurnAndFollowOn,
        OpenSelector,
        TakeGun,
        ShootAlien,
        TakeCrystal,
        Reload,
        ShootTargets,
        RaiseShield,
        BuildTurret,
        BuildExtractor,
        UpgradeTurret,
        BuildShelter,
        EnterShelter,
        BuildDroid,
        MoveDroid,
        OpenCrate,
        TakeGifts,
        Fly,
        SeeMaps,
        Farewell
    };

    // ---- Set by the scene

    Ref<LessonGuide> guide;
    /// The panel with the sections.
    Ref<SceneObject> index;
    Ref<TutorialSpawner> spawner;
    /// "Reload now", for whoever has hit a target.
    Sound reloadNow;
    /// Every structure can be built in it.
    bool oldTutorial = false;

    // ---- The sections

    /// One has come in, and not begun yet.
    bool IsWelcoming() const { return currentStep == StepOf(Welcome); }
    /// One has been through the lessons, and not chosen what comes next.
    bool IsThrough() const { return isThrough; }
    /// The names of all, in their order.
    std::vector<std::string> Sections() const;
    /// Empty before the first, and on the range.
    const std::string& Section() const { return section; }
    /// Some learn nothing there, such as who teleports and never flies.
    bool IsTaught(const std::string& section) const;
    /// It was reached before, or the player has shown elsewhere that they can play.
    bool IsOpen(const std::string& section) const;
    /// Leads there at once, and begins it anew. Nothing happens while it is not open.
    void OpenSection(const std::string& section);
    /// From the first one on.
    void Begin();

    /// In `CoreSceneLoader::LoadSceneParams`, it leads whoever comes here straight to the range.
    static constexpr const char* RangePlace = "Range";
    /// The range is there for whoever has been through all lessons once.
    static bool IsRangeOpen();
    static void OpenRangeDoor();
    /// Leads there at once. Who walks in finds the same.
    void SetPracticeRangeMode();

    /// When the lessons are over, what one can do now.
    std::string Words() const override;
    bool IsPanelInView() const override;
    /// Before and after the lessons, their panel.
    std::optional<Vector3> Goal() const override;

private:
    void OnCreated() override;
    void OnFirstFrame() override;
    void OnFrame() override;
    void OnDestroyed() override;

    Routine Teach(int step) override;
    bool IsForLearner(int step) const override;

    /// For this learner; the number of steps when it has none for them.
    int FirstStepOf(const std::string& section) const;
    void EnterSection(const std::string& name);
    void ShowLamps() const;
    /// Of the present station.
    Ref<SceneObject> Part(const std::string& name) const;
    /// To where the deeds are done, turned to the player.
    Ref<SceneObject> Bring(Stage& to, const std::string& name, Vector3 aside = {}) const;
    /// On the board of a station, or of a console.
    static void Hang(SceneObject& panel, const Ref<SceneObject>& place);
    /// The panel with the sections, from which all ways lead on.
    void HangBeforeLearner();
    void SendTo(const Ref<SceneObject>& place);
    static bool IsOnRange();
    void EnterRange();
    /// With a sound.
    static void PraiseDeed();
    /// What this section has made or let the player build goes.
    void ClearSection();
    /// For the lessons, whoever carries other guns gets those with which all begin the game.
    static void LendGuns(bool on);
    void NoteBuilt(int id, Ref<SceneObject> thing);

    /// Where its section is taught.
    Routine TeachOnArrival(Task task);
    Routine Do(Task task);
    Routine WaitForStart();
    Routine End();
    /// Tells the web service that somebody has begun the lessons, or has been through all of them.
    Routine SaveLogToCloud(bool hasEnded);

    // ---- The deeds, each beside those of its kind

    /// Praises at once, and lets learners see what they have done before the next lesson takes it away.
    Routine LetBeSeen();

    // Getting about, in MovingLessons.cpp
    /// Whoever has come up to their host has arrived, too.
    Routine WalkTo(Ref<SceneObject> place, Ref<SceneObject> host = {});
    Routine JumpOnce();
    Routine LookAtMaps();

    // Weapons, in FightingLessons.cpp
    Routine OpenWeaponSelector();
    Routine HoldGun();
    /// Whoever holds no gun is asked for that first.
    Routine ShootDown(Ref<SceneObject> thing);
    /// It goes to its goal, and does nobody any harm.
    Ref<SceneObject> BringTameAlien(Vector3 aside, Vector3 goal);
    Routine KillAlien();
    Routine CollectCrystal();
    Routine ReloadOnce();
    Routine HitTargets();
    Routine RaiseAShield();
    Routine OpenTheCrate();
    Routine CollectGifts();
    static void EmptyHands();
    /// With as many shots as it can hold.
    Routine FillGun();
    static Ref<VRGunHandler> HeldGun();

    // Command, in CommandLessons.cpp
    Routine BuildAtMinerals();
    Routine StandInShelter();
    Routine Upgrade();
    Routine SendDroid();
    /// That of this section; if it has none any more, a new one comes.
    Ref<ZelvorActor> Own(const std::string& kind);
    /// Asks for whatever it takes to have that selected; true when it is.
    bool AskToSelect(const ZelvorActor& actor);

    void ShieldActivation() { shieldCreated = true; }
    void CompleteMaps() { mapsStepCompleted = true; }

    /// What is to be as before when the player leaves, and when the section is over.
    Stage visit, station;
    std::string section;
    /// The last step that was reached in this visit.
    int reached = 0;
    bool beginsOnRange = false;
    bool shieldCreated = false, mapsStepCompleted = false, isPraised = false, isThrough = false;
    /// Where the alien fell.
    Vector3 crystalPlace;
    /// It has a sign of its own.
    Ref<SceneObject> crate;
    std::vector<Ref<SceneObject>> built;
};
