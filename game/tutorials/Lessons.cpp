/*
 * Leads through the steps of a tutorial, one at a time. SetStep clears away what the last step
 * left, presents the new one and starts its routine from Teach; OnFrame goes on once that routine
 * is done and the step has lasted long enough. The helpers below serve such routines: they mark
 * things, point out buttons and show hints, and leave it to the stage to undo that. Build is a
 * whole routine made of them, which waits for what NoteBuilt reports.
 */
#include "game/tutorials/Lessons.h"

#include <algorithm>

#include "engine/network/Network.h"
#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "engine/panels/Control.h"
#include "engine/panels/Group.h"
#include "engine/panels/Text.h"
#include "engine/paths/Paths.h"
#include "engine/physics/Physics.h"
#include "engine/sound/SoundSource.h"
#include "game/command_ui/menu/ContextualUISpawn.h"
#include "game/command_ui/menu/StructuresCooldownController.h"
#include "game/command_ui/placement/Materializer.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/platform/PlayerGear.h"
#include "game/foundation/sound/Speech.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/interaction/VRInteractor.h"
#include "game/match/GameControllerBase.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/movement/RigTravel.h"
#include "game/tutorials/ControlHint.h"

void Lessons::TutorialStep::Describe(ClassOf<TutorialStep>& it) {
    it.Field("task", &TutorialStep::task);
    it.Field("instructions", &TutorialStep::instructions);
    it.Field("voiceOver", &TutorialStep::voiceOver);
    it.Field("section", &TutorialStep::section);
    it.Field("completionDetectionDelay", &TutorialStep::completionDetectionDelay);
    it.Field("control", &TutorialStep::control);
    it.Field("controlText", &TutorialStep::controlText);
    it.Field("screenControl", &TutorialStep::screenControl);
    it.Field("gear", &TutorialStep::gear);
    it.Field("canBeSkipped", &TutorialStep::canBeSkipped);
}

void Lessons::Describe(ClassOf<Lessons>& it) {
    it.Field("steps", &Lessons::steps);
    it.Field("voice", &Lessons::voice);
    it.Method("NextStep", &Lessons::NextStep);
    it.Method("SkipStep", &Lessons::SkipStep);
}

void Lessons::OnCreated() {
    instance = *this;
    Materializer::Built->Add(*this, &Lessons::NoteBuilt);
}

// The old routine stops before the stage is cleared, so that it can't act on things that are gone.
// A step equal to the number of steps is allowed and stands for the end, with nothing left to
// present.
void Lessons::SetStep(int step) {
    lesson.Stop();
    stage.Clear();
    ControlHint::Hide();
    currentStep = std::clamp(step, 0, int(steps.size()));
    secondsInStep = 0;
    otherWords.clear();
    marks.clear();
    pointedOut = nullptr;
    if (!IsTeaching())
        return;
    Present();
    lesson = Start(Teach(currentStep));
}

// An unknown task gives the number of steps, which SetStep takes as the end. Of several with the
// same task the first counts.
int Lessons::StepCalled(std::string_view task) const {
    return int(std::ranges::find(steps, task, &TutorialStep::task) - steps.begin());
}

// Passes over steps meant for other gear. With steps for any gear, for a headset and for a screen,
// a player at a screen goes from the first to the third.
void Lessons::NextStep() {
    int next = currentStep + 1;
    while (next < std::ssize(steps) && !IsForLearner(next))
        ++next;
    SetStep(next);
}

// The step must be within the list; nothing here checks it.
bool Lessons::IsForLearner(int step) const {
    const Gear gear = AppSettings::instance->FPSMode ? Gear::Screen : Gear::Headset;
    const Gear wanted = steps[std::size_t(step)].gear;
    return wanted == Gear::Any || wanted == gear;
}

void Lessons::Present() {
    const TutorialStep& step = Current();
    Speak(step.voiceOver);
    ShowControl();
}

void Lessons::ShowControl() const {
    const TutorialStep& step = Current();
    if (!step.controlText.empty())
        ControlHint::Show(step.control, step.controlText, step.screenControl);
}

// Takes a key, which Words translates. It replaces the step's instructions until SetStep clears
// it.
void Lessons::Tell(const std::string& key, const Sound& spoken) {
    otherWords = key;
    Speak(spoken);
}

void Lessons::Speak(const Sound& line) const {
    // This comes before the hush, so a step without a spoken line lets the previous one finish.
    if (!voice || line.IsNone())
        return;
    // It goes on with the player, who doesn't always hear it out.
    speech->Hush(*voice);
    speech->Say(*voice, line, Speech::Urgency::Warning);
}

void Lessons::OnFrame() {
    if (!IsTeaching())
        return;
    secondsInStep += FrameTime();
    if (PlayerCompletedCurrentStep())
        NextStep();
}

// The delay counts from the start of the step, not from the end of its routine. With a delay of 3
// s, a routine that is done after 1 s waits 2 more, and one that takes 10 s ends the step at once.
bool Lessons::PlayerCompletedCurrentStep() const {
    return IsTeaching() && lesson.IsDone() && secondsInStep >= Current().completionDetectionDelay;
}

void Lessons::SkipStep() {
    if (!IsTeaching())
        return;
    const int skipped = currentStep;
    // Its routine must not see what is put in place now.
    lesson.Stop();
    // OnSkipped comes before NextStep, while the skipped step is still the current one and its
    // stage still stands.
    OnSkipped(skipped);
    NextStep();
}

bool Lessons::MaySkip() const {
    constexpr float Patience = 20;
    return IsTeaching() && Current().canBeSkipped && secondsInStep >= Patience;
}

std::string Lessons::Words() const {
    if (!IsTeaching())
        return "";
    return LocalizationManager::GetText(otherWords.empty() ? Current().instructions : otherWords);
}

// The mark nearest to the learner's feet. Marks that are gone or switched off are passed over, and
// with none left there is no goal.
std::optional<Vector3> Lessons::Goal() const {
    std::optional<Vector3> nearest;
    for (const Ref<SceneObject>& mark : marks)
        if (const Vector3 feet = FeetOfLearner();
            mark && mark->IsActive() &&
            (!nearest || Distance(mark->transform.Position(), feet) < Distance(*nearest, feet)))
            nearest = mark->transform.Position();
    return nearest;
}

// Once a building is being placed, the button has done its work, and the ground matters again.
bool Lessons::AsksForButton() const {
    return pointedOut && pointedOut->IsActive() && !Learner().IsPlacing();
}

// ---- What lessons have in common

Routine Lessons::Pass() {
    // There is nothing to wait for, so a step with this routine is held only by its
    // completionDetectionDelay.
    co_return;
}

ZelvorPlayerController& Lessons::Learner() {
    return *ZelvorPlayerController::instance;
}

Vector3 Lessons::FeetOfLearner() {
    return RigTravel::Feet(Learner());
}

bool Lessons::HoldsAGun() {
    // Whatever is held counts as a gun, except the item "Multi".
    const auto isGun = [](const Ref<VRInteractor>& hand) {
        return hand->heldItem && hand->heldItem->itemId != "Multi";
    };
    return isGun(Learner().LeftHand) || isGun(Learner().RightHand);
}

void Lessons::ShowHowToWalk() {
    if (RigTravel::Teleports())
        ControlHint::Show(Controls::Deed::Fly, "Teleport");
    else
        ControlHint::Show(Controls::Deed::Walk, "HintWalk");
}

bool Lessons::CanJump() {
    return !RigTravel::Teleports() &&
           playerGear->Uses(&AppSettings::jetPackMode) != AppSettings::JetPackMode::Disabled &&
           Controls::For(Controls::Deed::Fly);
}

bool Lessons::IsOwnUnit(const ZelvorActor& actor) {
    return actor.talvecRef && !actor.IsDead && actor.ownerId == network->Room().Me().number;
}

Ref<SceneObject> Lessons::Mark(const Ref<SceneObject>& thing, const std::string& icon, float height) {
    const Ref<SceneObject> mark =
        stage.Bring("Lesson mark", thing->transform.Position() + Vector3::Up * height);
    // As a child of the thing it moves along with it and goes when the thing is destroyed.
    mark->SetParent(thing);
    mark->GetBelow<Text>(Inactive::Include)->SetIcon(icon);
    marks.push_back(mark);
    return mark;
}

/// Its place stays, so that the others keep their size.
void Lessons::Blank(Group& card) {
    // Build calls this in each frame. Without the early return every call would leave the stage
    // another thing to undo.
    if (card.Alpha() == 0)
        return;
    card.SetAlpha(0);
    // The card is held as a Ref and checked, since it may be gone by the time the stage undoes
    // this.
    stage.Afterwards([card = Ref<Group>(card)] {
        if (card)
            card->SetAlpha(1);
    });
}

void Lessons::PointOut(const Ref<SceneObject>& button) {
    const Ref<Control> control = button->Get<Control>();
    control->SetMain(true);
    pointedOut = button;
    stage.Afterwards([control] {
        if (control)
            control->SetMain(false);
    });
}

void Lessons::Offer(StructuresCooldownController& card) {
    PointOut(card.object);
    // Else the page would still tell of what was pointed at in an earlier lesson.
    const Ref<ContextualUISpawn> page = card.object.GetAbove<ContextualUISpawn>(Inactive::Include);
    page->Explain(card.thisStructure.name, card.thisStructure.description);
    stage.Afterwards([page] {
        if (page)
            page->Explain();
    });
}

void Lessons::ShowInstantiationArrows(bool show) {
    // At a flat screen no wrist turns a building.
    const bool turnsByWrist =
        !AppSettings::instance->FPSMode && !AppSettings::instance->spawnRotateWithJoystick;
    // Brought once and then only switched on and off, as Build calls this in each frame.
    if (!wristArrows) {
        wristArrows = stage.Bring("Wrist arrows", {});
        wristArrows->SetParent(Learner().MainHand()->object, SceneObject::Keep::Local);
    }
    wristArrows->SetActive(show && turnsByWrist);
}

// Build compares builtKind in each frame to learn whether its structure has been put up.
void Lessons::NoteBuilt(int id, Ref<SceneObject> thing) {
    builtKind = id;
    lastBuilt = thing;
}

std::optional<Vector3> Lessons::FreeGroundAhead() {
    constexpr float Away = 5, Room = 1.5f, AboveGround = 0.3f;
    const Vector3 feet = FeetOfLearner();
    const Transform& eyes = Learner().centerEyeAnchor->transform;
    const Vector3 ahead = eyes.Forward().Flat().Normalized();
    // Straight ahead first, then further and further to both sides, and last behind the player.
    for (const float turn : {0, 25, -25, 50, -50, 90, -90, 180}) {
        const std::optional<Vector3> place =
            Paths::instance->NearestPoint(feet + Quaternion::Euler(0, turn, 0) * ahead * Away, 1);
        // Ground with an edge within 1.5 m is too narrow for a building.
        if (!place || Paths::instance->NearestEdge(*place, Room))
            continue;
        // The ray ends a little above the ground, which would otherwise stop it. A place that it
        // can't reach is out of the player's sight.
        const Vector3 way = *place + Vector3::Up * AboveGround - eyes.Position();
        if (!physics->Ray(eyes.Position(), way, way.Length(), LayersForRays, Triggers::Skip))
            return place;
    }
    return {};
}

Ref<SceneObject> Lessons::MarkFreeGround() {
    constexpr float HeightOfSign = 0.6f;
    const std::optional<Vector3> place = FreeGroundAhead();
    if (!place)
        return nullptr;
    // Mark needs something to hang on. The stage adopts the site, so it goes with the step even if
    // Build is stopped halfway.
    const Ref<SceneObject> site = CreateEmpty("Site", {.position = *place});
    stage.Adopt(site);
    Mark(site, "build", HeightOfSign);
    return site;
}

// The name is taken by value because the routine outlives the call that starts it. It has to be in
// the config, as its row is used unchecked.
Routine Lessons::Build(std::string structure) {
    const StructureData* const row = AppSettings::instance->structuresConfig.FindByName(structure);
    // Its page would hide the cards.
    Learner().UnSelectAllUnits();
    if (Learner().contextualUIOpen)
        Learner().CloseContextualUI(true);
    float& minerals = GameControllerBase::instance->purse.minerals;
    // Enough for two, so that the lesson can't stall for want of minerals: at a cost of 150 the
    // purse holds at least 300, and a fuller one keeps what it has.
    minerals = std::max(minerals, 2.0f * float(row->cost));
    // Only the first card that fits is offered, and only once, since each offer leaves the stage
    // something to undo.
    bool isPointedOut = false;
    Ref<SceneObject> site;
    // Reset first, or the same structure built in an earlier step would end this one at once.
    for (builtKind = -1; builtKind != row->id; co_await NextFrame()) {
        // They come with the first look at their page.
        for (const auto& card : FindAll<StructuresCooldownController>(Inactive::Include))
            if (card->thisStructure.name != structure)
                Blank(*card->object.Get<Group>());
            else if (!std::exchange(isPointedOut, true))
                Offer(*card);
        // They show only while a building is being placed, and are switched off again when the
        // player breaks off.
        ShowInstantiationArrows(Learner().IsPlacing());
        // Whoever looks ahead aims too far away. A building is best put where it bars no way.
        if (Learner().IsPlacing() && !site && row->actorType == "Bot")
            site = MarkFreeGround();
        else if (!Learner().IsPlacing() && site)
            site->Destroy();
        // The hint follows how far the player has come: place the building, else pick the card,
        // else open the menu. Whoever breaks off gets the earlier hint again.
        if (Learner().IsPlacing())
            ControlHint::Show(Controls::Deed::Fire, "Build");
        else if (Learner().contextualUIOpen)
            ControlHint::Show(Controls::Deed::Fire, "GripPress");
        else
            ControlHint::Show(Controls::Deed::HandMenu, "Build");
    }
    // Empty ground that is still marked would look as if nothing had been built.
    if (site)
        site->Destroy();
    // At a flat screen it holds the view.
    if (Learner().contextualUIOpen)
        Learner().CloseContextualUI(true);
}
