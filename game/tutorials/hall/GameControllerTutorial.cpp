/*
 * Runs the training hall: it takes the learner through the steps section by section, or lets them
 * loose on the shooting range. OnFrame sets the first step once there is a player; Teach then
 * enters the step's section if it is a new one, and Do picks the routine for its task. The name in
 * section decides where Part and Bring look, so it is set before they are used. What belongs to a
 * section is kept in station and built, and ClearSection empties both before the next place is
 * entered.
 */
#include "game/tutorials/hall/GameControllerTutorial.h"

#include <algorithm>

#include "engine/Game.h"
#include "engine/content/Templates.h"
#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "engine/objects/Scene.h"
#include "engine/physics/Physics.h"
#include "game/actors/ZelvorActor.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/command_ui/multitool/Upkeep.h"
#include "game/command_ui/placement/Materializer.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/foundation/sound/Speech.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/foundation/user/CoreUser.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/match/GameControllerBase.h"
#include "game/match/modes/objects/DrawnWay.h"
#include "game/online/service/ServicePaths.h"
#include "game/online/service/WebApi.h"
#include "game/player/PersonalInventoryController.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/movement/JetPack.h"
#include "game/player/movement/RigTravel.h"
#include "game/tutorials/ControlHint.h"
#include "game/tutorials/LessonGuide.h"
#include "game/tutorials/hall/HallRecords.h"
#include "game/tutorials/hall/TutorialIndexController.h"
#include "game/tutorials/hall/TutorialSpawner.h"
#include "game/units/UnitMovement.h"
#include "game/world/map/EditorDoorController.h"

namespace {

/// For whoever builds all that there is.
constexpr float Minerals = 30000;

/// Those with which everybody begins, the better one at the main hand. Empty for who carries just these.
std::vector<InventoryMap> GunsForLessons() {
    using enum SlotPositions;
    const AppSettings& settings = *AppSettings::instance;
    std::vector<InventoryMap> guns = Template("Settings")->Get<AppSettings>()->initialLoadout;
    // For a left-handed learner the two bottom slots change places: what was at RightBottom goes
    // to LeftBottom, and the other way round. Other slots stay.
    if (settings.mainHand == AppSettings::MainHand::Left)
        for (InventoryMap& gun : guns)
            gun.position = gun.position == LeftBottom    ? RightBottom
                           : gun.position == RightBottom ? LeftBottom
                                                         : gun.position;
    // The order in the lists doesn't matter, but the slot does: the same two guns on swapped sides
    // still count as different. An empty result tells LendGuns that nothing has to be handed out.
    const bool carriesThem = guns.size() == settings.initialLoadout.size() &&
                             std::ranges::all_of(guns, [&](const InventoryMap& gun) {
                                 return std::ranges::any_of(settings.initialLoadout, [&](const auto& own) {
                                     return own.itemId == gun.itemId && own.position == gun.position;
                                 });
                             });
    return carriesThem ? std::vector<InventoryMap>() : guns;
}

}  // namespace

void GameControllerTutorial::Describe(ClassOf<GameControllerTutorial>& it) {
    it.Inherits<Lessons>();
    it.RunsAfter<WaveManager>();
    it.Field("guide", &GameControllerTutorial::guide);
    it.Field("index", &GameControllerTutorial::index);
    it.Field("spawner", &GameControllerTutorial::spawner);
    it.Field("reloadNow", &GameControllerTutorial::reloadNow);
    it.Field("oldTutorial", &GameControllerTutorial::oldTutorial);
}

void GameControllerTutorial::OnCreated() {
    Lessons::OnCreated();
    instance = *this;
    AppSettings::instance->PrepareSoloMatch(object.GetScene()->Name());
    // The parameter is taken out as it is read, so that it counts for this visit and not for a
    // later one.
    beginsOnRange = std::exchange(*CoreSceneLoader::LoadSceneParams, {}) == RangePlace;
    // To take a gun is a lesson.
    visit.Set(*AppSettings::instance, &AppSettings::preloadWeapon, false);
    // Not every weapon can be reloaded.
    if (!beginsOnRange)
        *PersonalInventoryController::lentLoadout = GunsForLessons();
    // The loadout belongs to the class and not to an object, so the lent guns would stay in it
    // after the hall is left.
    visit.Afterwards([] { PersonalInventoryController::lentLoadout->clear(); });
}

void GameControllerTutorial::OnFirstFrame() {
    Learner().ShieldCreated.Add(*this, &GameControllerTutorial::ShieldActivation);
    // Whatever the learner materializes goes into built this way, and so is taken away once the
    // section is left.
    Materializer::Built->Add(*this, &GameControllerTutorial::NoteBuilt);
    // Turrets, droids and extractors work only in a match.
    GameControllerBase::instance->StartGameBase();
    Hang(*index, FindByName("Index"));
    if (IsRangeOpen())
        OpenRangeDoor();
}

void GameControllerTutorial::OnDestroyed() {
    Lessons::OnDestroyed();
    visit.Clear();
}

void GameControllerTutorial::OnFrame() {
    if (!ZelvorPlayerController::instance || !Learner().myCharacter)
        return;
    // A negative step means that none has been set yet. This waits for a frame with a player,
    // since both ways in need one.
    if (currentStep < 0) {
        if (beginsOnRange)
            SetPracticeRangeMode();
        else
            SetStep(0);
    }
    if (!spawner->object.IsActive() && IsOnRange())
        EnterRange();
    // LetBeSeen praises its step by itself and sets isPraised; without that test the sound would
    // come twice.
    if (PlayerCompletedCurrentStep() && currentStep < StepOf(Farewell) && !isPraised)
        PraiseDeed();
    Lessons::OnFrame();
}

// ---- The sections

std::vector<std::string> GameControllerTutorial::Sections() const {
    std::vector<std::string> names;
    for (const TutorialStep& step : steps)
        if (!step.section.empty())
            AddOnce(names, step.section);
    return names;
}

// Gives the number of steps if none of that name is meant for this learner, which IsTaught takes
// for a no. With four steps in the sections A, A, B, B, the answer for B is 2 and for C it is 4.
int GameControllerTutorial::FirstStepOf(const std::string& name) const {
    int step = 0;
    while (step < std::ssize(steps) && (steps[std::size_t(step)].section != name || !IsForLearner(step)))
        ++step;
    return step;
}

bool GameControllerTutorial::IsTaught(const std::string& name) const {
    return FirstStepOf(name) < std::ssize(steps);
}

bool GameControllerTutorial::IsOpen(const std::string& name) const {
    return IsTaught(name) &&
           (FirstStepOf(name) <= reached || AppSettings::instance->GodMode || HallRecords::IsExperienced());
}

void GameControllerTutorial::OpenSection(const std::string& name) {
    if (!IsOpen(name))
        return;
    // Also when it is the present one.
    section.clear();
    // The learner is moved first, so that TeachOnArrival finds them at the station already. As
    // section is empty now, Teach sees a change and enters it afresh.
    SendTo(FindByName("Station " + name));
    SetStep(FirstStepOf(name));
}

// The first call ends the welcome, whose routine never ends by itself; a later one goes back to
// the first section. The log is started beside it and holds nothing up.
void GameControllerTutorial::Begin() {
    if (IsWelcoming())
        NextStep();
    else
        OpenSection(Sections().front());
    Start(SaveLogToCloud(false));
}

// The old section is cleared first, and the new name is set before Part is asked, which would
// otherwise look in the old station.
void GameControllerTutorial::EnterSection(const std::string& name) {
    ClearSection();
    LendGuns(true);
    section = name;
    Hang(*index, FindByName("Station " + name));
    if (const Ref<SceneObject> post = Part("Guide"))
        guide->goal = post->transform.Position();
    ShowLamps();
}

void GameControllerTutorial::Hang(SceneObject& panel, const Ref<SceneObject>& place) {
    if (const Ref<SceneObject> board = place ? place->FindChild("Board") : nullptr)
        panel.transform.SetPlace(board->transform.Position(), board->transform.Rotation());
}

void GameControllerTutorial::HangBeforeLearner() {
    constexpr float Away = 2.2f, Room = 0.3f;
    const Transform& eyes = Learner().centerEyeAnchor->transform;
    const Vector3 gaze = eyes.Forward().Flat().Normalized();
    Vector3 way = gaze;
    // The first direction with 2.5 free before the eyes is taken, beginning with the gaze itself.
    // With a wall 2 ahead and nothing in the way at 25 degrees, the panel hangs 2.2 away at 25. If
    // all are blocked, the last one stays: behind the learner.
    for (const float turn : {0, 25, -25, 50, -50, 90, -90, 180}) {
        way = Quaternion::Euler(0, turn, 0) * gaze;
        if (!physics->Ray(eyes.Position(), way, Away + Room, LayersForRays, Triggers::Skip))
            break;
    }
    Vector3 place = eyes.Position() + way * Away;
    // Above the gun in the hand.
    place.y = eyes.Position().y + 0.25f;
    index->transform.SetPlace(place, Quaternion::Look(way));
    // It keeps beside where it leads.
    place.y = FeetOfLearner().y;
    guide->goal = place;
}

void GameControllerTutorial::ClearSection() {
    if (Learner().contextualUIOpen)
        Learner().CloseContextualUI(true);
    station.Clear();
    // The list is emptied before its things go. Actors are recycled, other things are destroyed,
    // and what is already gone is passed over.
    for (const Ref<SceneObject>& thing : std::exchange(built, {}))
        if (const Ref<ZelvorActor> actor = ZelvorActor::Of(thing))
            Upkeep::Recycle(*actor, true);
        else if (thing)
            network->Destroy(*thing);
    // What the learner has gathered stays.
    float& purse = GameControllerBase::instance->purse.minerals;
    // Filled up but never lowered: 4000 becomes 30000, and 31200 stays.
    purse = std::max(purse, Minerals);
}

void GameControllerTutorial::LendGuns(bool on) {
    std::vector<InventoryMap> guns = on ? GunsForLessons() : std::vector<InventoryMap>();
    // Acts only on a change between lent and own guns. From one section to the next both sides are
    // filled, so the guns in use aren't handed out again; for who carries the same ones anyway,
    // both are empty.
    if (guns.empty() != PersonalInventoryController::lentLoadout->empty())
        Learner().inventoryController->Lend(std::move(guns));
}

void GameControllerTutorial::NoteBuilt(int /*id*/, Ref<SceneObject> thing) {
    built.push_back(thing);
    // Who wants to select it turns to it.
    if (const Ref<UnitMovement> unit = thing->Get<UnitMovement>())
        unit->makesWay = false;
}

void GameControllerTutorial::ShowLamps() const {
    const std::vector<std::string> names = Sections();
    const auto here = std::ranges::find(names, section) - names.begin();
    for (std::ptrdiff_t i = 0; i < std::ssize(names); ++i) {
        const Ref<SceneObject> place = FindByName("Station " + names[std::size_t(i)]);
        // Suppose sections begin at steps 1, 6 and 11, the learner is in the second and reached is
        // 8: the lamps show done, here, ahead. With no section entered, none shows here.
        const bool isDone = FirstStepOf(names[std::size_t(i)]) < reached;
        const std::string shown = i == here ? "Lamp here" : isDone ? "Lamp done" : "Lamp ahead";
        for (const char* lamp : {"Lamp done", "Lamp here", "Lamp ahead"})
            if (const Ref<SceneObject> one = place ? place->FindChild(lamp) : nullptr)
                one->SetActive(lamp == shown);
    }
}

void GameControllerTutorial::PraiseDeed() {
    if (SoundManager::instance)
        SoundManager::instance->PlayTaskComplete();
}

Ref<SceneObject> GameControllerTutorial::Part(const std::string& name) const {
    const Ref<SceneObject> place = FindByName("Station " + section);
    return place ? place->FindChild(name) : nullptr;
}

Ref<SceneObject> GameControllerTutorial::Bring(Stage& to, const std::string& name, Vector3 aside) const {
    // The offset is measured in the space of the Deed part, so it turns with the station. The
    // present section must have that part.
    const Transform& place = Part("Deed")->transform;
    const Vector3 at = place.PointToWorld(aside);
    network->Create("MaterializeSFX", at, {});
    return to.Bring(name, at, place.Rotation());
}

void GameControllerTutorial::SendTo(const Ref<SceneObject>& place) {
    if (!place)
        return;
    // A jump is broken off before the move, and the robot is called last, when the learner stands
    // at the new place.
    Learner().object.Get<JetPack>()->ForceLand();
    Learner().MovePlayerTo(place->transform);
    guide->Catch();
}

bool GameControllerTutorial::IsPanelInView() const {
    return ZelvorPlayerController::instance && index->Get<TutorialIndexController>()->IsInView();
}

std::string GameControllerTutorial::Words() const {
    return isThrough && !IsTeaching() ? LocalizationManager::GetText("HallDone") : Lessons::Words();
}

std::optional<Vector3> GameControllerTutorial::Goal() const {
    // Who has left the panel behind goes to the range.
    constexpr float Near = 8;
    const Vector3 panel = index->transform.Position();
    // The first case that fits wins. Once through, a learner 10 away from the panel is led to the
    // range door, and one 5 away back to the panel.
    if (isThrough && Distance(panel, FeetOfLearner()) > Near)
        return FindByName("Range door")->transform.Position();
    if (IsWelcoming() || isThrough)
        return panel;
    if (isPraised)
        return {};
    const std::optional<Vector3> marked = Lessons::Goal();
    return !marked && crate ? crate->transform.Position() : marked;
}

// ---- The steps

bool GameControllerTutorial::IsForLearner(int step) const {
    return Lessons::IsForLearner(step) && (TaskOf<Task>(step) != Fly || CanJump());
}

Routine GameControllerTutorial::Teach(int step) {
    isPraised = isThrough = false;
    // It only ever grows, so going back to an earlier section doesn't close the later ones.
    reached = std::max(reached, step);
    const std::string& name = steps[std::size_t(step)].section;
    const Task task = TaskOf<Task>(step);
    if (name.empty() || name == section)
        return Do(task);
    EnterSection(name);
    // How to walk is the first lesson.
    return task == WalkThere ? Do(task) : TeachOnArrival(task);
}

Routine GameControllerTutorial::TeachOnArrival(Task task) {
    // What is asked there counts only there, so it is said then.
    ControlHint::Hide();
    Tell("HallNext");
    speech->Hush(*voice);
    const Ref<SceneObject> place = FindByName("Station " + section);
    // Nobody has to find a way down from where they have jumped to.
    constexpr float HighUp = 1;
    // The height is judged only after landing, since a jump over the station would count as
    // standing too high.
    co_await Until([] { return !Learner().isJumping; });
    if (place && FeetOfLearner().y - place->transform.Position().y > HighUp)
        SendTo(place);
    co_await WalkTo(place);
    Tell("");
    Present();
    co_await Do(task);
}

// No coroutine itself: it shows the teleport hint at once and gives back the routine of the task
// for the caller to await. Nothing, and a task without a case, end in Pass.
Routine GameControllerTutorial::Do(Task task) {
    if ((task == WalkThere || task == FollowOn) && RigTravel::Teleports())
        ControlHint::Show(Controls::Deed::Fly, "Teleport");
    switch (task) {
        case Nothing:
            break;
        case Welcome:
            return WaitForStart();
        case WalkThere:
            return WalkTo(Part("Deed"));
        case FollowOn:
        case TurnAndFollowOn:
            return WalkTo(Part("Guide"), guide->object);
        case OpenSelector:
            return OpenWeaponSelector();
        case TakeGun:
            return HoldGun();
        case ShootAlien:
            return KillAlien();
        case TakeCrystal:
            return CollectCrystal();
        case Reload:
            return ReloadOnce();
        case ShootTargets:
            return HitTargets();
        case RaiseShield:
            return RaiseAShield();
        case BuildTurret:
            return Build("Turret");
        case BuildShelter:
            return Build("Bunker");
        case EnterShelter:
            return StandInShelter();
        case BuildExtractor:
            return BuildAtMinerals();
        case UpgradeTurret:
            return Upgrade();
        case BuildDroid:
            return Build("CombatDroid");
        case MoveDroid:
            return SendDroid();
        case OpenCrate:
            return OpenTheCrate();
        case TakeGifts:
            return CollectGifts();
        case Fly:
            return JumpOnce();
        case SeeMaps:
            return LookAtMaps();
        case Farewell:
            return End();
    }
    return Pass();
}

Routine GameControllerTutorial::LetBeSeen() {
    ControlHint::Hide();
    // What was asked for would seem to be still missing.
    Tell("HintDone");
    PraiseDeed();
    isPraised = true;
    co_await Seconds(2.5f);
}

Routine GameControllerTutorial::WaitForStart() {
    // Who has gone past the panel would look for the button.
    const Ref<SceneObject> sign = Mark(index, "play", 0.7f);
    for (;; co_await NextFrame())
        sign->SetActive(!IsPanelInView());
}

// The section is emptied before the lamps are set, so that none shows a present place, and
// isThrough is set before the waiting, so that Goal can lead on at once.
Routine GameControllerTutorial::End() {
    ClearSection();
    section.clear();
    HallRecords::Finish();
    OpenRangeDoor();
    ShowLamps();
    HangBeforeLearner();
    isThrough = true;
    Start(SaveLogToCloud(true));
    // Who has listened to the robot may have turned away.
    co_await Seconds(steps[std::size_t(currentStep)].completionDetectionDelay);
    // Up there nobody would reach it later.
    co_await Until([] { return !Learner().isJumping; });
    if (!IsPanelInView())
        HangBeforeLearner();
}

Routine GameControllerTutorial::SaveLogToCloud(bool hasEnded) {
    // Without a host there is nowhere to send to, and the routine ends at once.
    if (WebApi::instance->Host().empty())
        co_return;
    const WebCall call = WebApi::instance->Send(
        ServicePaths::Visits, {{"boardID", "Tutorial"},
                               {"username", CoreUser::instance->GetNickName()},
                               {"desc", std::string(NameOf(AppSettings::instance->deviceType))},
                               {"submitted", std::to_string(Date::Now().LocalSeconds())},
                               {"difficulty", "Tutorial"},
                               {"mode", hasEnded ? "Tutorial End" : "Tutorial Start"},
                               {"win", hasEnded ? "1" : "0"}});
    co_await call;
}

// ---- The range

bool GameControllerTutorial::IsRangeOpen() {
    // Having the key is enough, whatever its value.
    return Saved::Has(AppSettings::practiceRangePrefKey);
}

void GameControllerTutorial::OpenRangeDoor() {
    if (const Ref<SceneObject> door = FindByName("Range door")) {
        door->Get<EditorDoorController>()->OpenDoor();
        door->FindChild("Locked")->SetActive(false);
    }
}

bool GameControllerTutorial::IsOnRange() {
    // From where one stands there, the front of the range is so far behind.
    constexpr float Front = 5;
    // Only the depth counts, in the space of the range: a z of -4 is on it and -6 isn't, however
    // far to the side one stands.
    return FindByName(RangePlace)->transform.PointToLocal(FeetOfLearner()).z > -Front;
}

void GameControllerTutorial::SetPracticeRangeMode() {
    // Comes first since it hangs the spawner at its place, which gives the direction to face
    // below.
    EnterRange();
    SendTo(FindByName(RangePlace));
    // What there is to do stands on the panel.
    const Vector3 feet = FeetOfLearner();
    const Vector3 way = (spawner->transform.Position() - feet).Flat();
    RigTravel::StandFacing(Learner(), feet, Quaternion::Look(way));
}

void GameControllerTutorial::EnterRange() {
    isThrough = false;
    // One past the last step, so no lesson is chosen, and OnFrame, which looks for a negative
    // step, doesn't begin the first one.
    SetStep(int(steps.size()));
    // Must come before anything is given to station below, which it empties.
    ClearSection();
    // One comes to try one's own.
    LendGuns(false);
    section.clear();
    ShowLamps();
    const Ref<SceneObject> start = FindByName(RangePlace), console = FindByName("Range panel");
    // Who comes back from there finds the lessons at the entrance.
    Hang(*index, FindByName("Index"));
    // Who falls there comes back there, and the robot stands out of the line of fire, beside the panel.
    constexpr float Aside = 3;
    station.Set(*GameControllerBase::instance, &GameControllerBase::playerSpawnLocationsA, {start});
    guide->goal = console->FindChild("Board")->transform.PointToWorld(Vector3::Right * -Aside);
    Hang(spawner->object, console);
    station.Show(spawner->object);
    // Who comes back to life isn't met by those who killed them, and no enemy follows into the lessons.
    const Ref<ZelvorCharacter> learner = Learner().myCharacter;
    learner->DeathEvent.Add(*spawner, &TutorialSpawner::Clear);
    // The lambda keeps the character it was added to, as that one may be gone by then. Without the
    // removal, a second stay with the same character would add the handler again.
    station.Afterwards([this, learner] {
        if (learner)
            learner->DeathEvent.Remove(*spawner, &TutorialSpawner::Clear);
        spawner->Clear();
    });
}
