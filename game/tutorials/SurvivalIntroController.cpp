/*
 * Leads a player through a survival match as a row of lessons, from holding a gun to boarding the
 * ship. `Teach` first sets up what a step needs of the world, then hands back one coroutine that
 * ends when its deed is done. Frame by frame the coroutines mark places, give hints and steer the
 * assistant through its goal, while `CatchFall` runs beside them and counts falls for the jump.
 * Temporary changes go through `stage`, so a lesson that is cut short leaves them there to be
 * taken back.
 */
#include "game/tutorials/SurvivalIntroController.h"

#include <algorithm>

#include "engine/network/Network.h"
#include "engine/objects/Create.h"
#include "engine/objects/Scene.h"
#include "engine/paths/Agent.h"
#include "engine/paths/Paths.h"
#include "engine/sound/SoundSource.h"
#include "game/actors/AskMatch.h"
#include "game/actors/LivingActors.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/rewards/DropshipCaller.h"
#include "game/actors/rewards/DropshipParachute.h"
#include "game/command_ui/menu/ContextualUIController.h"
#include "game/command_ui/menu/ContextualUIEditActor.h"
#include "game/effects/cinematics/SurvivalCinematicController.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"
#include "game/match/GameControllerBase.h"
#include "game/match/modes/GameControllerSurvival.h"
#include "game/player/PersonalInventoryController.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/movement/RigTravel.h"
#include "game/tutorials/ControlHint.h"
#include "game/tutorials/JetPackArcTutorial.h"
#include "game/tutorials/LessonGuide.h"
#include "game/tutorials/NewcomerQuestion.h"
#include "game/tutorials/OnBoardingManager.h"
#include "game/tutorials/ReloadIndicatorController.h"
#include "game/vehicles_ai/unit_ai/TalvecAIEventsManager.h"
#include "game/vehicles_ai/unit_ai/TalvecAISystem.h"
#include "game/vehicles_ai/vehicles/ships/ExtractionShipController.h"
#include "game/weapons/guns/VRGunHandler.h"

namespace {

using Controls::Deed;

constexpr const char* Droid5 = "CombatDroid";

/// The nearest to the main hand.
Ref<SceneObject> GunOnBody() {
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    const Vector3 hand = rig.MainHand()->transform.Position();
    Ref<SceneObject> nearest;
    if (!rig.inventoryController)
        return nullptr;
    // The item called "Multi" is passed over even if it has a gun handler. Without an inventory,
    // or with no gun in it, the answer is null; at equal distances the first one found stays.
    for (const Ref<VRInteractableItem>& item : rig.inventoryController->GetInventoryItems())
        if (item->itemId != "Multi" && item->object.Get<VRGunHandler>() &&
            (!nearest ||
             Distance(item->transform.Position(), hand) < Distance(nearest->transform.Position(), hand)))
            nearest = item->object;
    return nearest;
}

}  // namespace

void SurvivalIntroController::Describe(ClassOf<SurvivalIntroController>& it) {
    it.Inherits<Lessons>();
    it.RunsAfter<WaveManager>();
    it.Field("assistant", &SurvivalIntroController::assistant);
    it.Field("firstGuards", &SurvivalIntroController::firstGuards);
    it.Field("secondGuards", &SurvivalIntroController::secondGuards);
    it.Field("thirdGuards", &SurvivalIntroController::thirdGuards);
    it.Field("rewardBox", &SurvivalIntroController::rewardBox);
    it.Field("jumpStart", &SurvivalIntroController::jumpStart);
    it.Field("jetPackDestination", &SurvivalIntroController::jetPackDestination);
    it.Field("depthOfFall", &SurvivalIntroController::depthOfFall);
    it.Field("startsAcross", &SurvivalIntroController::startsAcross);
    it.Field("towers", &SurvivalIntroController::towers);
    it.Field("letsTryAgain", &SurvivalIntroController::letsTryAgain);
    it.Field("armyComing", &SurvivalIntroController::armyComing);
    it.Field("shipIsHere", &SurvivalIntroController::shipIsHere);
}

void SurvivalIntroController::OnCreated() {
    Lessons::OnCreated();
    // However one has come here, before the hub and its modes ask.
    AppSettings::instance->PrepareSoloMatch(object.GetScene()->Name());
    // Asked once and kept until the end: `OnGameEnded` writes that the intro is done before it
    // looks at this answer.
    isNewcomer = NewcomerQuestion::IsNewcomer();
}

void SurvivalIntroController::OnFirstFrame() {
    GameControllerBase::instance->GameEnded.Add(*this, &SurvivalIntroController::OnGameEnded);
    // No ship with crates comes between the lessons.
    constexpr float Never = 90000;
    GameControllerBase::instance->waveManager->dropShipPeriod = Never;
}

void SurvivalIntroController::InitAssistant() {
    assistant->Catch();
    SetStep(0);
}

// `CatchFall` comes after the lessons' own frame and runs whatever the step, since one can fall in
// others than the jump, too. While the body is awaited, both are held back.
void SurvivalIntroController::OnFrame() {
    // A first look around, and a body, come before the first word.
    if (IsTeaching() && (!Learner().myCharacter || RigTravel::IsBehindLoadingScreen()))
        return;
    Lessons::OnFrame();
    if (IsTeaching())
        CatchFall();
}

// The preparations are made here, and the waiting is done in the coroutine returned; `Nothing` has
// none of its own and goes on to `Pass`. Most conditions compare places in the order of steps, so
// whoever skips ahead finds the same settings as one who has done every lesson.
Routine SurvivalIntroController::Teach(int step) {
    const Task task = TaskOf<Task>(step);
    // Waves are held up to `BeatWave`, let go for that one, and held again for the climb.
    // `HoldOut` needs them, so nothing is set there.
    if (step < StepOf(BeatWave) || task == Tower)
        HoldWaves();
    // A sign for the ship would lead away from what is asked for before it.
    if (step >= StepOf(ThirdBeacon) && step <= StepOf(Tower))
        stage.Set(Mode(), &GameControllerSurvival::shipLocalizator, nullptr);
    // In this mode it rests otherwise.
    Learner().jetPackDisabled = step < StepOf(Jump);
    if (step < StepOf(BuildDroid))
        stage.Set(*AppSettings::instance, &AppSettings::contextualBasicStructuresEnabled, false);
    // What was to be ordered or built there is done, and at a flat screen the menu holds the view.
    if ((task == SecondBeacon || task == BeatWave) && Learner().contextualUIOpen)
        Learner().CloseContextualUI(true);
    switch (task) {
        case Nothing:
            break;
        case TakeWeapon:
            return HoldAWeapon();
        case StartMatch:
            return BeginMatch();
        case FirstBeacon:
            // Nowhere else is there time to reload in peace.
            if (OnBoardingManager::instance)
                stage.Set(*OnBoardingManager::instance, &OnBoardingManager::canPauseWaves, true);
            return Reach(1, firstGuards);
        case OpenCrate:
            return Open();
        case TakeMultitool:
            return HoldMultitool();
        case WinDroid:
            return MakeCompanion();
        case SecondBeacon:
            return Reach(2, secondGuards);
        case Jump:
            return Cross();
        case ThirdBeacon:
            BringAcross(false);
            return Reach(3, thirdGuards);
        case BuildDroid:
            return BuildACombatDroid();
        case BeatWave:
            return SurviveAWave();
        case Tower:
            return ClimbATower();
        case HoldOut:
            return HoldUntilTheShip();
    }
    return Pass();
}

// ---- The deeds

Routine SurvivalIntroController::HoldAWeapon() {
    // The lead is given anew in each frame, as the nearest gun changes with the hand. Null is
    // handed over at a flat screen, and when no gun is found.
    const Ref<SceneObject> arrows = stage.Bring("Reload indicator", {});
    const Ref<VRInteractor> hand = Learner().MainHand();
    for (; !HoldsAGun(); co_await NextFrame())
        // In a headset guns hang on the body, out of sight.
        arrows->Get<ReloadIndicatorController>()->LeadTo(
            AppSettings::instance->FPSMode ? nullptr : GunOnBody(), hand);
}

Routine SurvivalIntroController::BeginMatch() {
    GameControllerBase::instance->StartGameBase();
    Learner().myCharacter->DeathEvent.Add(*this, [this] { Start(AvengePlayer()); });
    co_await Until(&GameControllerBase::IsRunning);
}

Routine SurvivalIntroController::AvengePlayer() {
    constexpr float UntilTheCall = 2;
    // Taken before the pause: two seconds later the player may stand elsewhere, and the eagle is
    // to come where they fell.
    const Vector3 place = FeetOfLearner();
    co_await Seconds(UntilTheCall);
    object.Get<DropshipCaller>()->CallEagleTo(place);
}

// It ends when `currentLevel` has reached the index, which also picks the stage to lead to. Only
// the first beacon comes with hints on walking and firing: an index of 2 or 3 just waits and
// returns early. The guards are placed before any waiting, so they are there when the player sets
// out.
Routine SurvivalIntroController::Reach(int stageIndex, std::vector<Ref<SceneObject>> guards) {
    Mode().InvokeStageConfig();
    // Nobody jumps twice because of a death.
    if (IsAcross())
        stage.Set(*GameControllerBase::instance, &GameControllerBase::playerSpawnLocationsA, startsAcross);
    Lead(*Mode().stages[std::size_t(stageIndex)]->mainBase);
    for (const Ref<SceneObject>& place : guards)
        PlaceGuard(*place);
    if (stageIndex > 1) {
        co_await Until([=, this] { return Mode().currentLevel >= stageIndex; });
        co_return;
    }
    // The way sets out beside what one looks at, which is the beacon.
    constexpr float FewSteps = 8;
    const Vector3 start = FeetOfLearner();
    const Ref<SceneObject> mark = Mark(assistant->object, "follow", 2.3f);
    for (; Mode().currentLevel < stageIndex; co_await NextFrame()) {
        // Measured in a straight line from where the lesson began: seven metres out the mark on
        // the assistant still shows, nine metres out it is hidden, and it comes back if the player
        // does.
        const bool isOnTheWay = Distance(start, FeetOfLearner()) > FewSteps;
        mark->SetActive(!isOnTheWay);
        ShowHowToAdvance(isOnTheWay);
    }
}

void SurvivalIntroController::ShowHowToAdvance(bool isOnTheWay) const {
    constexpr float Alarming = 25;
    const bool isAlienNear = std::ranges::any_of(livingActors->All(), [](const Ref<ZelvorActor>& actor) {
        return actor->talvecRef && actor->teamId == ZelvorActor::AlienTeam &&
               Distance(actor->transform.Position(), FeetOfLearner()) < Alarming;
    });
    // An alien within 25 metres outranks the rest, so the hint to fire shows even before the first
    // step.
    if (isAlienNear)
        ControlHint::Show(Deed::Fire, "HintFire");
    else if (isOnTheWay)
        ControlHint::Hide();
    else if (RigTravel::Teleports())
        ControlHint::Show(Deed::Fly, "Teleport");
    else
        ControlHint::Show(Deed::Walk, "HintWalk");
}

Routine SurvivalIntroController::Open() {
    // The box may be gone already, or go while it is waited for; both end the lesson.
    if (!rewardBox)
        co_return;
    Lead(rewardBox->object);
    stage.Show(rewardBox->object.FindChild("Sign"));
    co_await Until([this] { return !rewardBox || rewardBox->IsDead; });
}

Routine SurvivalIntroController::HoldMultitool() {
    assistant->goal.reset();
    co_await Until([] { return Learner().HoldsMultitool(); });
}

Routine SurvivalIntroController::MakeCompanion() {
    Ref<TalvecAISystem> marked;
    // It looks like a droid, too: it goes ahead, so that it doesn't come between.
    Lead(*Mode().stages[2]->mainBase);
    const ContextualUIController& menu = *Learner().contextualUIController;
    PointOut(menu.UnitPage().object.FindChild("Orders/Follow me"));
    const Ref<SceneObject> arrows = stage.Bring("Reload indicator", {});
    // All three must hold: a droid that still guards a place, or has nobody to follow, hasn't
    // taken the order yet.
    const auto follows = [](const TalvecAISystem& droid) {
        return droid.BehaviorRef == UnitTuning::CurrentBehavior::Companion && droid.CurrentFollowTarget &&
               !droid.TalvecEventsManagerComponent->GuardedPosition();
    };
    for (;; co_await NextFrame()) {
        // Asked for in each frame, because `Droid` finds or makes another when this one dies.
        const Ref<TalvecAISystem> droid = Droid();
        // A new one gets its feet on the ground first.
        if (!droid || !droid->m_NavMeshAgent || !droid->m_NavMeshAgent->IsOnGround())
            continue;
        if (follows(*droid))
            co_return;
        // True once for each new droid: `exchange` hands back the former one, null at first. So a
        // replacement gets its mark and its call, and the same droid isn't sent off again in every
        // frame.
        if (std::exchange(marked, droid) != droid) {
            Mark(droid->object, "droid", 2.6f);
            CallIntoView(*droid);
        }
        LetStandStill(*droid);
        // Selection decides the rest. Unselected, the player is told about the droid and an open
        // menu is closed; selected, the order is asked for and, in a headset, the arrows lead to
        // the open menu.
        const bool isSelected = std::ranges::count(Learner().selectedUnits, Ref<ZelvorActor>(*droid)) > 0;
        Tell(isSelected ? "LessonOrder" : "LessonDroid");
        // It comes back with the droid's orders. Until then it would hold the view at a flat screen, and hide
        // what a headset shows at the hands.
        if (!isSelected && Learner().contextualUIOpen)
            Learner().CloseContextualUI(false);
        // In a headset it opens on the other hand, which may hang out of sight.
        const bool isMenuAside = isSelected && !AppSettings::instance->FPSMode && Learner().contextualUIOpen;
        arrows->Get<ReloadIndicatorController>()->LeadTo(isMenuAside ? menu.canvas : nullptr,
                                                         Learner().MainHand());
        if (!Learner().HoldsMultitool())
            ControlHint::Show(Deed::HandMenu, "MultiLongName");
        else if (!isSelected)
            ControlHint::Show(Deed::Fire, "HintSelect");
        else
            ControlHint::Hide();
    }
}

// Ends what the droid was about, and sends it ahead only if it isn't well in view: between 2.5 and
// 12 metres off and within 25 degrees of the gaze it may stay. At 6 metres and 40 degrees it is
// called; if no free ground is found ahead, it gets no new place.
void SurvivalIntroController::CallIntoView(TalvecAISystem& droid) {
    constexpr float Near = 2.5f, Far = 12, InView = 25;
    const Vector3 way = droid.transform.Position() - FeetOfLearner();
    const Vector3 gaze = Learner().centerEyeAnchor->transform.Forward().Flat();
    const bool isInView = way.Length() > Near && way.Length() < Far && Angle(gaze, way.Flat()) < InView;
    TalvecAIEventsManager& orders = *droid.TalvecEventsManagerComponent;
    orders.ChangeWanderType(UnitTuning::WanderType::Stationary);
    droid.CurrentMovementState = UnitTuning::MovementState::Run;
    droid.m_NavMeshAgent->ResetPath();
    if (const auto place = isInView ? std::nullopt : FreeGroundAhead())
        orders.HeadFor(*place);
}

void SurvivalIntroController::LetStandStill(TalvecAISystem& droid) {
    Agent& legs = *droid.m_NavMeshAgent;
    // Called in each frame, so it must not cut short the walk that `CallIntoView` ordered. With a
    // stopping distance of 1 metre, the droid is on its way until 1.1 metres remain. Legs already
    // stopped are left alone too, and no further undoing is noted for them.
    const bool isOnItsWay = legs.HasPath() && legs.RemainingDistance() > legs.stoppingDistance + 0.1f;
    if (isOnItsWay || legs.IsStopped())
        return;
    // Units step out of the way of whoever looks at them, and this one is to be aimed at.
    droid.TalvecEventsManagerComponent->StopFollowing();
    stage.Afterwards([droid = Ref<TalvecAISystem>(droid)] {
        if (droid)
            droid->TalvecEventsManagerComponent->ResumeFollowing();
    });
}

Routine SurvivalIntroController::Cross() {
    constexpr int Patience = 3;
    // The robot waits beside the bridge, not before who jumps off it.
    const Transform& edge = jumpStart->transform;
    // The assistant's offset is turned with the direction of the gap, so it waits on the same side
    // whichever way the level lies.
    const Quaternion across =
        Quaternion::Look((jetPackDestination->transform.Position() - edge.Position()).Flat());
    Lead(edge.Position() + across * Vector3(-4, 0, -5));
    // Both are kept up by `CatchFall`, and start afresh so that earlier falls and jumps don't
    // count as attempts here.
    fallsIntoGap = 0;
    hasJumped = false;
    if (CanJump()) {
        // First to the edge: from farther away no jump gets across.
        const Ref<SceneObject> edgeMark = Mark(jumpStart, "flag", 1.5f);
        const Ref<SceneObject> farMark = Mark(jetPackDestination, "flag", 1.5f);
        const Ref<SceneObject> arc = stage.Bring("Jump arc", {});
        arc->Get<JetPackArcTutorial>()->teleportDestination = jetPackDestination;
        // Three falls end the loop, and the player is carried over below; the same happens at once
        // to who can't jump.
        for (; !IsAcross() && fallsIntoGap < Patience; co_await NextFrame()) {
            // A launch of length zero means that no arc gets across from here. Who is in the air
            // counts as in reach, or the marks would change back to the edge during the flight.
            const bool isInReach =
                Learner().isJumping ||
                JetPackArcTutorial::LaunchTo(FeetOfLearner(), jetPackDestination->transform.Position())
                        .Length() > 0;
            edgeMark->SetActive(!isInReach);
            farMark->SetActive(isInReach);
            arc->SetActive(isInReach);
            if (isInReach)
                ControlHint::Show(Deed::Fly, "HintHoldToJump");
            else
                ControlHint::Show(Deed::Walk, "HintWalk");
        }
    }
    if (!IsAcross())
        BringAcross(true);
}

// The lower end of the gap is what counts: with ends at 12 and 10 metres and a `depthOfFall` of 4,
// feet at 6 or below have fallen. Who is still jumping, or dead, is left alone.
void SurvivalIntroController::CatchFall() {
    const float floor =
        std::min(jumpStart->transform.Position().y, jetPackDestination->transform.Position().y);
    // Remembered, since the jump is over by the time the fall is noticed.
    hasJumped = hasJumped || Learner().isJumping;
    // Who is on the way again needs no word about the last attempt.
    if (currentStep == StepOf(Jump) && Learner().isJumping)
        Tell("");
    if (Learner().isJumping || Learner().IsDead() || FeetOfLearner().y > floor - depthOfFall)
        return;
    // No way leads out of there. The start is far away by then.
    Learner().MovePlayerTo((currentStep <= StepOf(Jump) ? jumpStart : startsAcross.front())->transform);
    if (currentStep != StepOf(Jump))
        return;
    // Only falls in the jump lesson get this far; `Cross` reads the count and gives up at three.
    ++fallsIntoGap;
    // Who has just walked over the edge hasn't aimed at all.
    if (std::exchange(hasJumped, false))
        Tell("LessonTryAgain", letsTryAgain);
}

Routine SurvivalIntroController::BuildACombatDroid() {
    assistant->goal.reset();
    co_await Build(Droid5);
    ControlHint::Hide();
    // It will run at the first alien, and nobody would know what the minerals have bought.
    constexpr float FirstSight = 3;
    if (lastBuilt)
        Mark(lastBuilt, "droid", 2.6f);
    co_await Seconds(FirstSight);
}

Routine SurvivalIntroController::SurviveAWave() {
    WaveManager& director = *GameControllerBase::instance->waveManager;
    assistant->goal.reset();
    director.currentWaveIndex = 0;
    director.waveCountdown = 1;
    // Shared with the handler, which may still be called when this routine and its locals are
    // gone, as after a skip. A plain local captured by reference would be dead by then.
    const auto isBeaten = std::make_shared<bool>(false);
    director.WaveClearedEvent.Add(*this, [isBeaten] { *isBeaten = true; });
    // They are far away at first, and nobody knows from where they come.
    Ref<ZelvorActor> foremost;
    for (Ref<SceneObject> mark; !*isBeaten; co_await NextFrame()) {
        // The mark stays on one alien until it dies, and only then goes to the next living one, by
        // the order of the list and not by distance. While none is there yet, the search is made
        // again in each frame.
        if (foremost && !foremost->IsDead)
            continue;
        if (mark)
            mark->Destroy();
        const auto next = std::ranges::find_if(
            director.aliveEnemies, [](const Ref<ZelvorActor>& alien) { return alien && !alien->IsDead; });
        foremost = next == director.aliveEnemies.end() ? nullptr : *next;
        mark = foremost ? Mark(foremost->object, "alien", 2) : nullptr;
    }
}

Routine SurvivalIntroController::ClimbATower() {
    constexpr float InReach = 20;
    const auto distance = [](const Ref<SceneObject>& deck) {
        return Distance(FeetOfLearner(), deck->transform.Position());
    };
    // One that stands in view is better than a nearer one behind.
    const auto effort = [&](const Ref<SceneObject>& deck) {
        // Ten degrees off the gaze weigh as much as a metre of way. A deck 10 metres off straight
        // behind costs 10 + 18 = 28; one 25 metres off straight ahead costs 25 and is chosen.
        constexpr float MetresADegree = 0.1f;
        const Vector3 way = (deck->transform.Position() - FeetOfLearner()).Flat();
        return distance(deck) +
               MetresADegree * Angle(Learner().centerEyeAnchor->transform.Forward().Flat(), way);
    };
    // The arc that one jumps along locks onto a deck, and lifts those who don't jump too.
    if (!Controls::For(Deed::Fly)) {
        Learner().MovePlayerTo(towers.front()->transform);
        co_return;
    }
    for (Ref<SceneObject> marked, mark; !IsOnTower(); co_await NextFrame()) {
        const Ref<SceneObject> nearest = *std::ranges::min_element(towers, {}, effort);
        if (IsRightBelow(*nearest)) {
            // Forgotten along with its mark, so that the same deck gets a new one once the player
            // has stepped back.
            marked = nullptr;
            if (mark)
                mark->Destroy();
            co_await StepBackFrom(nearest);
            continue;
        }
        if (std::exchange(marked, nearest) != nearest) {
            if (mark)
                mark->Destroy();
            mark = Mark(nearest, "tower", 2.5f);
        }
        if (RigTravel::Teleports())
            ControlHint::Show(Deed::Fly, "Teleport");
        else if (distance(nearest) < InReach)
            ShowControl();
        else
            ControlHint::Show(Deed::Walk, "HintWalk");
    }
}

bool SurvivalIntroController::IsRightBelow(const SceneObject& deck) {
    // From so near, the top is too steep overhead to aim at.
    constexpr float Beside = 3.5f, Lower = 2;
    const Vector3 way = deck.transform.Position() - FeetOfLearner();
    // The height is asked for as well, so that one who stands on the deck isn't taken to be below
    // it.
    return way.Flat().Length() < Beside && way.y > Lower;
}

Routine SurvivalIntroController::StepBackFrom(Ref<SceneObject> deck) {
    // Six metres let the player go, against the 3.5 in `IsRightBelow` that hold them: the
    // difference keeps a small step from starting this over.
    constexpr float Enough = 6, Away = 7.5f, Room = 2, Height = 1.5f;
    const Vector3 foot =
        deck->transform.Position() + Vector3::Up * (FeetOfLearner().y - deck->transform.Position().y);
    const Vector3 back = (FeetOfLearner() - foot).Flat().Normalized();
    std::optional<Vector3> place;
    // First straight on from the deck through the player, then ever farther round to both sides,
    // and at last behind the deck. The first point found is kept.
    for (const float turn : {0, 60, -60, 120, -120, 180})
        if (!place)
            place = Paths::instance->NearestPoint(foot + Quaternion::Euler(0, turn, 0) * back * Away, Room);
    const Ref<SceneObject> site = CreateEmpty("Way back", {.position = place.value_or(foot)});
    stage.Adopt(site);
    Mark(site, "flag", Height);
    Tell("LessonStepBack");
    if (RigTravel::Teleports())
        ControlHint::Show(Deed::Fly, "Teleport");
    else
        ControlHint::Show(Deed::Walk, "HintWalk");
    // Who has got up there all the same needn't go back.
    co_await Until([=, this] { return IsOnTower() || (FeetOfLearner() - foot).Flat().Length() > Enough; });
    // Taken away here, as the climb goes on and the stage would keep it until the lesson's end.
    // The undoing noted by `Adopt` then finds it gone.
    site->Destroy();
    Tell("");
}

Routine SurvivalIntroController::HoldUntilTheShip() {
    constexpr float BetweenSwarms = 32, ArmyComes = 40, FriendsCome = 30, Failsafe = 90;
    WaveManager& director = *GameControllerBase::instance->waveManager;
    const Ref<SurvivalCinematicController> army = object.Get<SurvivalCinematicController>();
    // It uses them up.
    const std::vector<Ref<SceneObject>> placesOfFriends =
        army ? army->spawnPoints : std::vector<Ref<SceneObject>>();
    // The worst of them come before the friends do.
    stage.Set(director, &WaveManager::waveInterval, BetweenSwarms);
    director.waveCountdown = 1;
    Mode().waitingForExtraction = true;
    // `extractionTimer` counts down, so the two waits follow each other: the warning comes below
    // 40, the armies below 30.
    co_await Until([this] { return Mode().extractionTimer < ArmyComes; });
    Tell("LessonArmy", armyComing);
    co_await Until([this] { return Mode().extractionTimer < FriendsCome; });
    // Set going before the ship is waited for, so that the match doesn't hang on its coming, or on
    // the player getting aboard.
    Delay(Failsafe, &SurvivalIntroController::GameEndedFailSafe);
    // Without the cinematic controller no army comes, and the places where the player comes back
    // aren't changed below.
    if (army) {
        army->SpawnFinalArmy();
        army->SpawnFinalEnemyArmy();
    }
    co_await Until([this] { return Mode().extractionShip && Mode().extractionShip->IsBoarding(); });
    Tell("LessonBoard", shipIsHere);
    // Whoever falls now would come back at its ramp, and be aboard without a step.
    if (!placesOfFriends.empty())
        stage.Set(*GameControllerBase::instance, &GameControllerBase::playerSpawnLocationsA, placesOfFriends);
    const SceneObject& ship = Mode().extractionShip->object;
    const Ref<SceneObject> door = ship.FindChild("Exit");
    // In place of its own, which hangs above the hull.
    ship.FindChild("Sign")->SetActive(false);
    Mark(door, "flag", 2);
    const Ref<SceneObject> arc = stage.Bring("Jump arc", {});
    arc->Get<JetPackArcTutorial>()->teleportDestination = door;
    // Runs until the match is over. On the ground the mark at the door is enough; on a tower one
    // is told to jump or to teleport, and who can do neither is moved to the door.
    for (; GameControllerBase::IsRunning(); co_await NextFrame()) {
        // No stick leads down from there.
        const bool mustGetDown = IsOnTower();
        arc->SetActive(mustGetDown && CanJump());
        if (!mustGetDown)
            ControlHint::Hide();
        else if (CanJump())
            ControlHint::Show(Deed::Fly, "HintHoldToJump");
        else if (RigTravel::Teleports())
            ControlHint::Show(Deed::Fly, "Teleport");
        else
            Learner().MovePlayerTo(door->transform);
    }
}

// ---- The end

void SurvivalIntroController::OnGameEnded() {
    // It would walk before the end board.
    assistant->object.SetActive(false);
    if (!GameControllerBase::instance->LastGameWon)
        return;
    Saved::Write(AppSettings::hasCompledIntroPrefKey, 1);
    // The ship goes on to the hangar, where somebody waits; also after who wins it twice before going there.
    if (isNewcomer)
        AppSettings::instance->FirstTimePlaying = true;
}

void SurvivalIntroController::GameEndedFailSafe() {
    // The match may have ended in the usual way before the delay was up, and must not be ended
    // twice.
    if (!GameControllerBase::IsRunning())
        return;
    LogInfo("Game Ended Failsafe");
    GameControllerBase::instance->SetGameEnded(true);
}

// What follows these two counts on where the player stands, so whoever skips one is put where it
// would have ended.
void SurvivalIntroController::OnSkipped(int step) {
    if (step == StepOf(Jump))
        BringAcross(true);
    if (step == StepOf(Tower))
        Learner().MovePlayerTo(towers.front()->transform);
}

// ---- What they share

std::optional<Vector3> SurvivalIntroController::Goal() const {
    // What a lesson has marked comes before the place given to `Lead`, which serves only when
    // nothing is marked.
    const std::optional<Vector3> marked = Lessons::Goal();
    return marked ? marked : assistant->goal;
}

bool SurvivalIntroController::IsOnTower() const {
    constexpr float OnDeck = 2, Below = 1;
    return std::ranges::any_of(towers, [](const Ref<SceneObject>& deck) {
        const Vector3 way = FeetOfLearner() - deck->transform.Position();
        // With a deck at 10 metres, feet at 9.2 count and feet at 8.8 don't, as long as they are
        // less than two metres from its position seen from above.
        return way.Flat().Length() < OnDeck && way.y > -Below;
    });
}

GameControllerSurvival& SurvivalIntroController::Mode() const {
    return *object.Get<GameControllerSurvival>();
}

void SurvivalIntroController::HoldWaves() {
    if (OnBoardingManager::instance)
        stage.Set(*OnBoardingManager::instance, &OnBoardingManager::stopWaves, true);
}

void SurvivalIntroController::Lead(Vector3 place) {
    assistant->goal = place;
}

void SurvivalIntroController::Lead(const SceneObject& to) {
    Lead(to.transform.Position());
}

void SurvivalIntroController::PlaceGuard(const SceneObject& place) const {
    constexpr int Sight = 18;
    WaveManager& director = *GameControllerBase::instance->waveManager;
    const std::size_t before = director.aliveEnemies.size();
    director.SpawnEnemy("BugModel2AI", Ref<SceneObject>(const_cast<SceneObject&>(place)), nullptr, false);
    // The length of the list tells whether an alien came. Only if it grew is the last one the new
    // guard; otherwise the orders below would go to an earlier enemy, or the list might be empty.
    if (director.aliveEnemies.size() == before)
        return;
    ++director.pendingToKill;
    TalvecAISystem& alien = *director.aliveEnemies.back()->talvecRef;
    TalvecAIEventsManager& orders = *alien.TalvecEventsManagerComponent;
    // The place it stands on becomes its target, so that it waits there instead of setting out.
    // Since it is meant to stand still, `ExplodeIfNotMoving` has to be off.
    alien.defaultTargetTransform = nullptr;
    alien.defaultTargetPosition = alien.transform.Position();
    alien.ExplodeIfNotMoving = false;
    alien.DetectionRadius = Sight;
    orders.ChangeWanderType(UnitTuning::WanderType::Stationary);
    orders.SetDestinationPosition(alien.transform.Position());
    orders.ChangeBehavior(UnitTuning::CurrentBehavior::Aggressive);
    orders.ChangeConfidence(UnitTuning::ConfidenceType::Brave);
}

Ref<TalvecAISystem> SurvivalIntroController::Droid() {
    // Three ways, in this order: the one already known while it lives, then an own unit among the
    // living, and at last a new one at the assistant's place. So a droid that the player already
    // has is used before another is made.
    if (rewardBot && !rewardBot->IsDead)
        return rewardBot;
    for (const Ref<ZelvorActor>& actor : livingActors->All())
        if (IsOwnUnit(*actor))
            return rewardBot = actor->talvecRef;
    const Ref<SceneObject> made =
        network->Create(Droid5, assistant->transform.Position(), assistant->transform.Rotation());
    rewardBot = made->Get<TalvecAISystem>();
    rewardBot->actorSupply = 0;
    AskMatch::SetUpStructure(*rewardBot, ZelvorCharacter::Local()->teamId);
    network->Create("MaterializeSFX", made->transform.Position(), {});
    return rewardBot;
}

bool SurvivalIntroController::IsAcross() const {
    constexpr float MostOfTheWay = 0.8f, LowerThanGoal = 1;
    const Vector3 start = jumpStart->transform.Position(), goal = jetPackDestination->transform.Position();
    const Vector3 way = (goal - start).Flat(), gone = (FeetOfLearner() - start).Flat();
    // With the goal 10 metres off, more than 8 must be gone along the line, and the feet must be
    // less than 1 metre below the goal. Steps to the side add nothing, and flying over the far
    // edge isn't an arrival yet.
    return !Learner().isJumping && Dot(gone, way.Normalized()) > way.Length() * MostOfTheWay &&
           FeetOfLearner().y > goal.y - LowerThanGoal;
}

void SurvivalIntroController::BringAcross(bool withPlayer) {
    const Transform& goal = jetPackDestination->transform;
    if (withPlayer)
        Learner().MovePlayerTo(goal);
    // The own units come along even when the player is left where they are, as at the start of
    // `ThirdBeacon`: whoever jumped over has left them behind. Units without an agent stay, as
    // there is nothing to warp.
    for (const Ref<ZelvorActor>& actor : livingActors->All())
        if (IsOwnUnit(*actor) && actor->talvecRef->m_NavMeshAgent)
            actor->talvecRef->m_NavMeshAgent->Warp(goal.Position());
    assistant->Catch();
}
