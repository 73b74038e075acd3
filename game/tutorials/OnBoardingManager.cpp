/*
 * Keeps count of what the player has learned, and from that decides which signs hang in the world
 * and which control hint is shown at a vehicle. SpawnNewAlert offers an unfinished lesson at an
 * object, and RemoveAlert counts it and withdraws it. Each late frame settles the driving hint
 * first, because the badges give way to hints that come from elsewhere. StopAliens and
 * ResumeAliens work as a pair, sharing the list of agents that were switched off.
 */
#include "game/tutorials/OnBoardingManager.h"

#include <algorithm>
#include <cmath>

#include "engine/objects/Create.h"
#include "engine/paths/Agent.h"
#include "game/actors/LivingActors.h"
#include "game/actors/visuals/Floating.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/match/GameControllerBase.h"
#include "game/match/modes/MatchMode.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/movement/TeleportSnapPoint.h"
#include "game/tutorials/ControlHint.h"
#include "game/tutorials/Lessons.h"
#include "game/tutorials/TutorialAlertController.h"
#include "game/units/TalvecAISystem.h"
#include "game/vehicles/VehicleSeats.h"
#include "game/vehicles/ZelvorVehicle.h"
#include "game/vehicles/driving/FlightDrive.h"
#include "game/vehicles/driving/GroundDrive.h"
#include "game/vehicles/driving/Sticks.h"
#include "game/vehicles/guns/GunHandles.h"

namespace {

struct HintAtVehicle {
    const char* key;
    Controls::Deed deed;
};
constexpr const char* WayOff = "HintHoldToLeave";
// A hint needs a row here before it can be shown or tried, since DeedOf uses what it finds without
// checking for the end of the table.
constexpr HintAtVehicle HintsAtVehicles[] = {{"HintDrive", Controls::Deed::Walk},
                                             {"HintTurn", Controls::Deed::Turn},
                                             {"HintTurnInSteps", Controls::Deed::Turn},
                                             {"HintThrottle", Controls::Deed::Walk},
                                             {"HintRise", Controls::Deed::Turn},
                                             {"HintAimByHandles", Controls::Deed::Fire},
                                             {"HintHoldToBoard", Controls::Deed::Fly},
                                             {"HintHoldToRise", Controls::Deed::Fly},
                                             {WayOff, Controls::Deed::Fly},
                                             {"GripHandles", Controls::Deed::Grip}};

Controls::Deed DeedOf(const std::string& hint) {
    return std::ranges::find(HintsAtVehicles, hint, &HintAtVehicle::key)->deed;
}

// What a driver tries, in this order.
const std::vector<std::string> Driving{"HintDrive", "HintTurn", "HintAimByHandles"},
    Flying{"HintRise", "HintThrottle", "HintTurn", "HintAimByHandles"};

bool IsTried(const std::string& hint) {
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    const VRInteractor &left = *rig.LeftHand, &right = *rig.RightHand;
    const Controls::Deed deed = DeedOf(hint);
    if (deed == Controls::Deed::Fire)
        return left.vrInput->TriggerPressed() || right.vrInput->TriggerPressed();
    // Turn and Walk always land on opposite sticks. If the left stick turns, Turn compares true
    // with true and reads the left hand, while Walk compares true with false and reads the right.
    const bool isLeft = rig.LeftStickTurns() == (deed == Controls::Deed::Turn);
    const Vector2 lean = (isLeft ? left : right).vrInput->PadPosition();
    // One stick both turns a ship and lifts it.
    return std::abs(hint == "HintTurn" ? lean.x : lean.y) > Sticks::Deflected;
}

/// Nobody would see what there is to repair.
bool IsAsGoodAsNew(const OnBoardingManager::Alert& alert) {
    constexpr float Scratched = 0.75f;
    // Only the repair lesson is held back, and only for something with health: at 0.8 the sign
    // stays away, at 0.75 or less it may hang. An object without a ZelvorActor is never held back.
    const Ref<ZelvorActor> actor = alert.alertObject->Get<ZelvorActor>();
    return alert.achievementId == OnBoardingManager::RepairLesson && actor &&
           actor->HealthShare() > Scratched;
}

/// One aims at a tank itself, and not at a sign above it.
bool HasSign(const OnBoardingManager::Alert& alert) {
    // Whatever isn't a vehicle keeps its sign. Only the badges use this filter, so a tank can
    // still bring up the hint for boarding.
    const Ref<ZelvorVehicle> vehicle = alert.alertObject->Get<ZelvorVehicle>();
    return !vehicle || vehicle->vehicleType != ZelvorVehicle::VehicleType::Tank;
}

}  // namespace

void OnBoardingManager::TutorialAchievements::Describe(ClassOf<TutorialAchievements>& it) {
    it.Field("map", &TutorialAchievements::map);
    it.Field("id", &TutorialAchievements::id);
    it.Field("titleId", &TutorialAchievements::titleId);
    it.Field("name", &TutorialAchievements::name);
    it.Field("icon", &TutorialAchievements::icon);
    it.Field("deed", &TutorialAchievements::deed);
    it.Field("timesToComplete", &TutorialAchievements::timesToComplete);
}

void OnBoardingManager::Describe(ClassOf<OnBoardingManager>& it) {
    it.Field("achievements", &OnBoardingManager::achievements);
    it.Field("tutorialAlertController", &OnBoardingManager::tutorialAlertController);
}

void OnBoardingManager::OnFirstFrame() {
    for (TutorialAchievements& lesson : achievements) {
        if (!lesson.titleId.empty())
            Saved::Read(lesson.titleId, lesson.timesCompleted);
        // With tips switched off every lesson counts as achieved, which is enough to keep
        // SpawnNewAlert from adding alerts. The saved counts stay as they are.
        lesson.achieved = lesson.achieved || lesson.timesCompleted >= lesson.timesToComplete ||
                          !AppSettings::instance->showLevelTips;
    }
}

// ---- The lessons

OnBoardingManager::TutorialAchievements* OnBoardingManager::GetAchivement(int id) {
    // The result points into the list itself, so callers use it at once and don't keep it. An
    // unknown id gives null.
    const auto lesson = std::ranges::find(achievements, id, &TutorialAchievements::id);
    return lesson == achievements.end() ? nullptr : &*lesson;
}

// Adds one without asking whether the lesson is finished; the overload by id does that. At 2 of 3,
// one more call makes it 3 and achieved.
void OnBoardingManager::Count(TutorialAchievements& lesson) {
    ++lesson.timesCompleted;
    lesson.achieved = lesson.achieved || lesson.timesCompleted >= lesson.timesToComplete;
    if (!lesson.titleId.empty())
        Saved::Write(lesson.titleId, lesson.timesCompleted);
}

void OnBoardingManager::Count(int id) {
    TutorialAchievements* const lesson = instance ? instance->GetAchivement(id) : nullptr;
    // A lesson can be achieved merely because tips are off, so its count still rises until it is
    // full: 1 of 3 becomes 2, but 3 of 3 is left alone.
    if (lesson && (!lesson->achieved || lesson->timesCompleted < lesson->timesToComplete))
        Count(*lesson);
}

void OnBoardingManager::OfferLessons(bool on) {
    for (TutorialAchievements& lesson : achievements) {
        lesson.achieved = !on;
        // Switching lessons off keeps their progress. Switching them on starts all of them from
        // zero, and writes only those that had a count to clear.
        if (!on || lesson.timesCompleted == 0)
            continue;
        lesson.timesCompleted = 0;
        if (!lesson.titleId.empty())
            Saved::Write(lesson.titleId, 0);
    }
}

bool OnBoardingManager::HasTimeToRead() {
    constexpr float Near = 25;
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    // Only those with a talvecRef within 25 units take the time away. Without a rig there is
    // nobody to read, so the answer is no.
    return rig && std::ranges::none_of(livingActors->OthersWithin(GameControllerBase::MyTeam(),
                                                                  rig->transform.Position(), Near),
                                       [](const Ref<ZelvorActor>& other) { return bool(other->talvecRef); });
}

// ---- Where they are on offer

void OnBoardingManager::SpawnNewAlert(Vector3 position, int achievementId, Ref<SceneObject> alertObject,
                                      Ref<SceneObject> place) {
    const TutorialAchievements* const lesson = GetAchivement(achievementId);
    if (!lesson || lesson->achieved)
        return;
    // An object carries one alert at most, so a new one replaces the old. A lesson that is already
    // achieved returns earlier and leaves the old one in place.
    DropAlert(alertObject);
    if (!place)
        place = alertObject;
    // The offset is kept relative to the place, so the sign can follow when that moves. A position
    // at height 3 over a place at height 1 is stored as 2.
    alerts.push_back({position - place->transform.Position(), achievementId, alertObject, place});
}

void OnBoardingManager::RemoveAlert(Ref<SceneObject> alertObject) {
    const auto alert = std::ranges::find(alerts, alertObject, &Alert::alertObject);
    // The check for null keeps an empty argument from matching an alert whose object is gone and
    // counting a lesson nobody did. Counting has to come before DropAlert, which erases the alert
    // that is read here.
    if (alertObject && alert != alerts.end())
        if (TutorialAchievements* const lesson = GetAchivement(alert->achievementId))
            Count(*lesson);
    DropAlert(alertObject);
}

void OnBoardingManager::DropAlert(Ref<SceneObject> alertObject) {
    // Counts nothing. Besides the given object's alert, it clears out those whose object or place
    // no longer exists.
    std::erase_if(alerts, [&](const Alert& alert) {
        return !alert.alertObject || !alert.place || alert.alertObject == alertObject;
    });
}

std::string OnBoardingManager::SteeringHint(const VehicleSeats& seats) {
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    // A ground drive steered by the main hand resembles walking only if the turning stick is in
    // that hand. A vehicle with neither kind of drive gets no steering hint.
    const Ref<GroundDrive> drive = seats.object.Get<GroundDrive>();
    const bool flies{seats.object.Get<FlightDrive>()};
    TutorialAchievements* const lesson = GetAchivement(flies ? FlyingLesson : SteeringLesson);
    // The hint would light the sticks as they are on foot.
    const bool isAsOnFoot =
        flies ? AppSettings::instance->defaultFlyingMode == FlyingMode::flyingPlatform
              : drive && (!drive->byMainHand || rig.LeftStickTurns() == (rig.MainHand() == rig.LeftHand));
    if (!lesson || lesson->achieved || !isAsOnFoot)
        return "";
    const std::vector<std::string>& controls = flies ? Flying : Driving;
    // Moves on by one control a frame at most. With Driving, trying the last one takes the index
    // from 2 to 3, which ends the round: the index returns to 0 before it can be used again, and
    // the lesson is counted once.
    controlsTried += IsTried(controls[controlsTried]);
    if (controlsTried < controls.size()) {
        const std::string& next = controls[controlsTried];
        // Only the hint shown is changed. The list keeps HintTurn, because IsTried looks for that
        // key to read the sideways lean.
        return next == "HintTurn" && !GroundDrive::IsTurnSmooth() ? "HintTurnInSteps" : next;
    }
    controlsTried = 0;
    Count(*lesson);
    return "";
}

bool OnBoardingManager::HasStopped(const VehicleSeats& seats) {
    constexpr float Step = 0.3f, Long = 3;
    // Measured from where the vehicle last came to rest, not from the last frame, so slow creeping
    // adds up: in steps of 0.1, the fourth starts the clock again.
    if (Distance(seats.transform.Position(), stoodAt) > Step) {
        stoodAt = seats.transform.Position();
        secondsStood = 0;
    }
    secondsStood += FrameTime();
    return secondsStood > Long && HasTimeToRead();
}

std::string OnBoardingManager::DriversHint(const VehicleSeats& seats) {
    const GunHandles& handles = *seats.handles;
    const TutorialAchievements* const leaving = GetAchivement(LeavingLesson);
    // Who drives on may have to stop often. Who is to build next hasn't stopped to look about.
    constexpr float SecondsToRead = 2;
    const std::optional<MatchMode::Errand> errand =
        MatchMode::played ? MatchMode::played->Elsewhere() : std::nullopt;
    const bool isToBuild = errand && errand->isNamed;
    // Only the moment when building becomes the next errand clears the time, so the way out can be
    // told again then, and isn't restarted on every frame after.
    if (!std::exchange(wasToBuild, isToBuild) && isToBuild)
        secondsTold = 0;
    // The hint counts as told only once it has left the display, so it doesn't vanish under the
    // reader's eyes after two seconds.
    const bool wasTold = secondsTold > SecondsToRead && drivingHint != WayOff;
    const bool knowsWayOff = !leaving || leaving->achieved || wasTold;
    // A short press does nothing, so whoever tries that seeks the way out.
    constexpr float SecondsToRemind = 4;
    // Asking for the arc refills the four seconds each frame. The reminder goes before everything
    // below, even for those who have finished the leaving lesson.
    secondsToRemind = handles.IsArcAskedFor() ? SecondsToRemind : secondsToRemind - FrameTime();
    if (secondsToRemind > 0)
        return WayOff;
    if (handles.IsHeldByBoth()) {
        hasHeldHandles = true;
        secondsByOne = 0;
        const std::string steering = SteeringHint(seats);
        // The way out waits until no steering hint is left. HasStopped is asked only when it could
        // be shown, so its clock doesn't run during the steering hints.
        const bool canLeave = steering.empty() && !knowsWayOff && GunHandles::YieldToArc();
        return canLeave && HasStopped(seats) ? WayOff : steering;
    }
    // Letting go with either hand starts the round of controls again from the first.
    controlsTried = 0;
    // The other hand may press a button of the cabin, and then be forgotten.
    constexpr float SecondsToPress = 3;
    // Counts the time with just one hand on the handles; with none it falls to zero. Whoever knows
    // the way out is thus reminded to grip after three seconds by one hand, and not at all with
    // both hands free.
    secondsByOne = handles.IsHeld() ? secondsByOne + FrameTime() : 0;
    if (knowsWayOff)
        return secondsByOne > SecondsToPress ? "GripHandles" : "";
    // Until both hands have held the handles, the hint is to grip them. After that, letting go of
    // both is taken as wanting to leave.
    return hasHeldHandles && !handles.IsHeld() ? WayOff : "GripHandles";
}

std::string OnBoardingManager::DrivingHint() {
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    const bool isFlat = AppSettings::instance->FPSMode;
    // At a screen, all that its driver can do is listed.
    if (!rig || Lessons::instance || (isFlat && rig->isOnVehicle))
        return "";
    // One may get on the next straight from the last, and each has controls of its own.
    if (std::exchange(ridden, rig->currentVehicle) != rig->currentVehicle) {
        // The index must not pass from one vehicle to another: 3 is the last entry of Flying, but
        // past the end of Driving.
        controlsTried = 0;
        secondsToRemind = 0;
    }
    if (rig->isOnVehicle && rig->currentVehicle) {
        const Ref<VehicleSeats> seats = rig->currentVehicle->Get<VehicleSeats>();
        return seats && seats->IsDrivenHere() && seats->handles ? DriversHint(*seats) : "";
    }
    secondsTold = 0;
    // Reached only off the vehicle, so having held the handles before means that the player got
    // off. Dying clears the flag without counting, and clearing it at once keeps one exit from
    // counting twice.
    if (std::exchange(hasHeldHandles, false) && !rig->IsDead())
        Count(LeavingLesson);
    const TutorialAchievements* const lesson = GetAchivement(DrivingLesson);
    // A payload in the hands shuts the arc, and so does the menu. From above its button gives orders.
    if (!lesson || lesson->achieved || !rig->teleportEnabled || rig->contextualUIOpen || IsViewerAbove())
        return "";
    // At a screen, the sight says it of all that it points at.
    if (const std::string hint = isFlat ? "" : wayAboard.HintNow(); !hint.empty())
        return hint;
    // Accepts tanks as well. NearestFor measures to the alert's place, so the distance to the
    // vehicle itself is checked again below.
    const Alert* const vehicle = NearestFor(*lesson, [](const Alert&) { return true; });
    if (!vehicle ||
        Distance(vehicle->alertObject->transform.Position(), rig->transform.Position()) > NearVehicle)
        return "";
    const Ref<VehicleSeats> seats = vehicle->alertObject->Get<VehicleSeats>();
    const bool isOffered =
        seats && seats->teleportPoint->object.IsActive() && seats->teleportPoint->IsValidPoint();
    return isOffered && HasTimeToRead() ? "HintHoldToBoard" : "";
}

void OnBoardingManager::TeachDriving() {
    const std::string hint = DrivingHint();
    // DrivingHint reads both this time and the hint of the frame before, so both are updated only
    // after it has answered.
    secondsTold += hint == WayOff ? FrameTime() : 0;
    // Acts only on a change. If an empty hint called Hide on every frame, it would wipe out hints
    // that others show.
    if (std::exchange(drivingHint, hint) == hint)
        return;
    if (hint.empty())
        ControlHint::Hide();
    else
        ControlHint::Show(DeedOf(hint), hint);
}

void OnBoardingManager::OnLateFrame() {
    TeachDriving();
    if (!tutorialAlertController)
        return;
    // Badges and lessons share their index, so both lists need the same length before the loop.
    badges.resize(achievements.size());
    // Whoever is led through lessons is shown one thing at a time.
    const bool isLed =
        Lessons::instance || (drivingHint.empty() && ControlHint::Shown() != Controls::Deed::None);
    for (std::size_t place = 0; place < achievements.size(); ++place) {
        const TutorialAchievements& lesson = achievements[place];
        // A lesson without a name never gets a badge, though its alerts can still serve the
        // driving hint.
        const Alert* const nearest =
            isLed || lesson.achieved || lesson.name.empty() ? nullptr : NearestFor(lesson, HasSign);
        Ref<TutorialAlertController>& badge = badges[place];
        // A badge is made when its lesson first has something to point at, and then kept. Later,
        // when nothing is near, it is handed null instead of being destroyed.
        if (nearest && !badge) {
            badge = Create(tutorialAlertController);
            badge->SetParameters(lesson.name, lesson.icon, lesson.deed);
        }
        if (badge)
            badge->HangOver(nearest ? nearest->place : nullptr, nearest ? nearest->offset : Vector3());
    }
}

const OnBoardingManager::Alert* OnBoardingManager::NearestFor(const TutorialAchievements& lesson,
                                                              bool (*suits)(const Alert&)) const {
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    // From a seat nothing can be taken, and nobody helped. The control that they name builds now.
    if (!rig || rig->IsDead() || rig->isOnVehicle || rig->IsPlacing() ||
        AppSettings::instance->gameState == GameState::GameEnded)
        return nullptr;
    const Alert* nearest = nullptr;
    // Farther away nobody would go for it.
    float distance = 40;
    // The limit shrinks with each find: of alerts at 30, 12 and 20 units, the first two are taken
    // in turn and the third is refused. The pointer returned leads into alerts and holds only
    // until that list changes.
    for (const Alert& alert : alerts)
        if (alert.achievementId == lesson.id && alert.alertObject && alert.place && alert.place->IsActive() &&
            !IsAsGoodAsNew(alert) && suits(alert))
            if (const float away = Distance(alert.place->transform.Position(), rig->transform.Position());
                away < distance) {
                nearest = &alert;
                distance = away;
            }
    return nearest;
}

// ---- Holding the match

void OnBoardingManager::StopAliens() {
    if (!canPauseWaves)
        return;
    pauseWaves = true;
    // Only agents that are running are stopped and listed. One that was off already is therefore
    // not started by ResumeAliens, and a second call doesn't list the same agent again.
    for (const Ref<ZelvorActor>& actor : livingActors->All())
        if (const Ref<Agent> agent = actor->talvecRef ? actor->talvecRef->m_NavMeshAgent : nullptr;
            agent && agent->IsEnabled() && actor->teamId == ZelvorActor::AlienTeam) {
            agent->SetEnabled(false);
            stoppedAgents.push_back(agent);
        }
}

void OnBoardingManager::ResumeAliens() {
    pauseWaves = false;
    // The list is emptied as it is taken, so resuming twice does no more than once. An agent may
    // have gone in the meantime, hence the check.
    for (const Ref<Agent>& agent : std::exchange(stoppedAgents, {}))
        if (agent)
            agent->SetEnabled(true);
}
