#pragma once

#include <string>
#include <vector>

#include "engine/PerGame.h"
#include "engine/sound/Sound.h"
#include "engine/time/Routine.h"
#include "game/player/Controls.h"
#include "game/tutorials/Stage.h"

class Group;
class SoundSource;
class StructuresCooldownController;
class ZelvorActor;
class ZelvorPlayerController;

/// Leads a player through lessons, one after the other. The scene lists them: what is told, which control is
/// shown, and the task. A task is a routine of the class that teaches it, and ends once the player has done
/// it:
///
///     Routine FirstBattle::ShootABug() {
///         const Ref<SceneObject> bug = stage.Bring("BugModel2AI", bugSpawn->transform.Position());
///         co_await Until([=] { return !bug || bug->Get<ZelvorActor>()->IsDead; });
///     }
///
/// A deed counts while its step is still being explained. When a step ends, in whichever way, its routine is
/// stopped, its `stage` cleared and its control hidden, so that none can disturb the next.
class Lessons : public Component {
public:
    static void Describe(ClassOf<Lessons>& it);

    /// None while nobody is taught.
    static inline Instance<Lessons> instance;

    // ---- Set by the scene

    enum class Gear { Any, Screen, Headset };

    struct TutorialStep {
        /// What has to be done: the name of one of the `Task`s of the class that teaches it.
        std::string task;
        /// The key of what to do and why, but never of which button. A step without it passes unsaid.
        std::string instructions;
        Sound voiceOver;
        /// Steps of one section are repeated together.
        std::string section;
        /// For steps that only tell something: how long they last at least.
        float completionDetectionDelay = 0;
        /// As `ControlHint` wants them. The last is for a flat screen, if that has another.
        Controls::Deed control = Controls::Deed::None;
        std::string controlText;
        Controls::Deed screenControl = Controls::Deed::None;
        /// On any other it is passed over.
        Gear gear = Gear::Any;
        /// Off for what can only be waited for or fought.
        bool canBeSkipped = true;

        static void Describe(ClassOf<TutorialStep>& it);
    };
    std::vector<TutorialStep> steps;
    /// Speaks the lines.
    Ref<SoundSource> voice;

    // ---- The steps

    /// Its place in `steps`; -1 before the first, and their number after the last.
    int currentStep = -1;
    /// The first that has this task; their number when none has.
    template <class Task>
    int StepOf(Task task) const {
        return StepCalled(NameOf(task));
    }

    /// Also one that was done before, or is far ahead.
    void SetStep(int step);
    /// Past those that aren't for this player.
    void NextStep();
    /// As if the player had done it.
    void SkipStep();
    /// Who is stuck for a while may skip.
    bool MaySkip() const;
    bool PlayerCompletedCurrentStep() const;

    /// What the player is told now, in their language; empty when that is nothing.
    virtual std::string Words() const;
    /// Where that is to be done, if it has a place: the nearest mark.
    virtual std::optional<Vector3> Goal() const;
    /// What stands out on an open panel is to be pressed first.
    bool AsksForButton() const;
    /// A panel of the lessons is before the player's eyes, and words in the view would cover it.
    virtual bool IsPanelInView() const { return false; }

protected:
    void OnCreated() override;
    void OnFrame() override;
    void OnDestroyed() override { stage.Clear(); }

    virtual Routine Teach(int step) = 0;
    /// The first one of the class where the step names none.
    template <class Task>
    Task TaskOf(int step) const {
        return ValueOf<Task>(steps[std::size_t(step)].task);
    }
    virtual bool IsForLearner(int step) const;
    /// Puts what the next step needs where it would be by now.
    virtual void OnSkipped(int /*step*/) {}
    /// Says and shows the present step's once more.
    void Present();
    void ShowControl() const;
    /// In place of the step's own words, until it ends.
    void Tell(const std::string& key, const Sound& spoken = {});
    bool IsTeaching() const { return currentStep >= 0 && currentStep < std::ssize(steps); }

    Stage stage;
    /// By this player; may be none.
    Ref<SceneObject> lastBuilt;

    // ---- What lessons have in common

    /// For a step that only says something.
    static Routine Pass();
    static ZelvorPlayerController& Learner();
    static Vector3 FeetOfLearner();
    /// The multitool is none.
    static bool HoldsAGun();
    /// With whatever this player gets about.
    static void ShowHowToWalk();
    /// Not who teleports, or has put the jet pack away.
    static bool CanJump();
    static bool IsOwnUnit(const ZelvorActor& actor);

    /// Until the step ends, a sign hangs there; over an object, it goes along.
    Ref<SceneObject> Mark(const Ref<SceneObject>& thing, const std::string& icon, float height);
    /// Until the step ends, that button stands out as what is to be pressed.
    void PointOut(const Ref<SceneObject>& button);
    /// Where the player looks, with room for a unit; none without any.
    static std::optional<Vector3> FreeGroundAhead();
    /// Until the player has built one, by its name in the table. There are minerals for it, and nothing else
    /// is on offer.
    Routine Build(std::string structure);

private:
    const TutorialStep& Current() const { return steps[std::size_t(currentStep)]; }
    int StepCalled(std::string_view task) const;

    void Speak(const Sound& line) const;
    Ref<SceneObject> MarkFreeGround();
    void NoteBuilt(int id, Ref<SceneObject> thing);
    void Blank(Group& card);
    /// The one that is not blank.
    void Offer(StructuresCooldownController& card);
    /// Arrows round the wrist that turns a building, for as long as one is placed.
    void ShowInstantiationArrows(bool show);

    RoutineHandle lesson;
    /// Those that have gone read none.
    std::vector<Ref<SceneObject>> marks;
    Ref<SceneObject> pointedOut;
    float secondsInStep = 0;
    /// Empty for those of the step.
    std::string otherWords;
    /// What the player has built last.
    int builtKind = -1;
    Ref<SceneObject> wristArrows;
};
