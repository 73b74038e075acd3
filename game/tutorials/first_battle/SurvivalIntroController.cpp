/*
 * Runs the first battle as a row of lessons. For each step Teach first sets what the battle may do
 * meanwhile, such as waves, jet pack and signs, and then hands back a routine that ends once the
 * player has done the deed. The routines share the guide, whose goal shows the way, and the stage,
 * through which marks, arrows and changed settings go. Catching falls, calling crates for the hurt
 * and answering deaths run beside the steps. Skipping a step puts player and units where its deed
 * would have left them.
 */
#include "game/tutorials/first_battle/SurvivalIntroController.h"

#include <algorithm>

#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "engine/objects/Scene.h"
#include "game/actors/LivingActors.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/orders/ControllableActor.h"
#include "game/actors/rewards/DropshipCaller.h"
#include "game/actors/rewards/DropshipParachute.h"
#include "game/effects/cinematics/SurvivalCinematicController.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"
#include "game/match/GameControllerBase.h"
#include "game/match/modes/GameControllerSurvival.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/player/PersonalInventoryController.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/movement/RigTravel.h"
#include "game/tutorials/ControlHint.h"
#include "game/tutorials/JetPackArcTutorial.h"
#include "game/tutorials/LessonGuide.h"
#include "game/tutorials/NewcomerQuestion.h"
#include "game/tutorials/OnBoardingManager.h"
#include "game/tutorials/ReloadIndicatorController.h"
#include "game/tutorials/arrival/IntroManager.h"
#include "game/units/TalvecAIEventsManager.h"
#include "game/units/TalvecAISystem.h"
#include "game/vehicles/ships/ExtractionShipController.h"
#include "game/weapons/guns/VRGunHandler.h"

namespace {

using Controls::Deed;

/// The nearest to the main hand.
Ref<SceneObject> GunOnBody() {
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    const Vector3 hand = rig.MainHand()->transform.Position();
    Ref<SceneObject> nearest;
    if (!rig.inventoryController)
        return nullptr;
    // The multitool and whatever has no gun handler are passed over. With nothing left the result
    // is null, and there is no gun to point at.
    for (const Ref<VRInteractableItem>& item : rig.inventoryController->GetInventoryItems())
        if (item->itemId != "Multi" && item->object.Get<VRGunHandler>() &&
            (!nearest ||
             Distance(item->transform.Position(), hand) < Distance(nearest->transform.Position(), hand)))
            nearest = item->object;
    return nearest;
}

/// Of who has put it away, or has taken the multitool, whose trigger shoots nothing.
void AskForGun() {
    ControlHint::Show(Deed::Grip, "GripTake", Deed::Weapons);
}

}  // namespace

void SurvivalIntroController::Describe(ClassOf<SurvivalIntroController>& it) {
    it.Inherits<Lessons>();
    // The wave manager has had its turn of the frame before the lessons read its list of aliens or
    // write its countdown.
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
    it.Field("havens", &SurvivalIntroController::havens);
    it.Field("towers", &SurvivalIntroController::towers);
    it.Field("letsTryAgain", &SurvivalIntroController::letsTryAgain);
    it.Field("armyComing", &SurvivalIntroController::armyComing);
    it.Field("shipIsHere", &SurvivalIntroController::shipIsHere);
}

void SurvivalIntroController::OnCreated() {
    Lessons::OnCreated();
    // However one has come here, before the hub and its modes ask.
    AppSettings::instance->PrepareSoloMatch(object.GetScene()->Name());
    // Asked once at the start and kept, so that what OnGameEnded saves on winning can't change the
    // answer it needs right afterwards.
    isNewcomer = NewcomerQuestion::IsNewcomer();
}

void SurvivalIntroController::OnFirstFrame() {
    GameControllerBase::instance->GameEnded.Add(*this, &SurvivalIntroController::OnGameEnded);
    // No ship with crates comes between the lessons, but to who is hurt.
    constexpr float Never = 90000;
    GameControllerBase::instance->waveManager->dropShipPeriod = Never;
    Start(HealLearner());
}

Routine SurvivalIntroController::HealLearner() {
    constexpr float BetweenShips = 30;
    // The pause follows a call and doesn't come before the first: the first need is met at once,
    // the next no sooner than thirty seconds later.
    for (;; co_await Seconds(BetweenShips)) {
        co_await Until([this] { return NeedsCrate(); });
        object.Get<DropshipCaller>()->CallDropShipTo(FeetOfLearner());
    }
}

// A healing crate that is still about counts as help, so no second one is called while it is
// there. The dead get none either.
bool SurvivalIntroController::NeedsCrate() const {
    const Ref<ZelvorCharacter> learner = ZelvorCharacter::Local();
    // Before that, another crate is to be opened, and the gun put away.
    return IsTeaching() && currentStep >= StepOf(SecondBeacon) && GameControllerBase::IsRunning() &&
           learner && !learner->IsDead && learner->HealthShare() < DropshipParachute::HurtShare &&
           OnBoardingManager::HasTimeToRead() &&
           std::ranges::none_of(
               FindAll<DropshipParachute>(), [](const auto& crate) { return crate->Heals(); });
}

// Called as the fade out of the dark begins. Step 0 is set here and not in OnFirstFrame, so that
// the first words don't fall into the darkness before it.
void SurvivalIntroController::InitAssistant() {
    assistant->Catch();
    SetStep(0);
}

void SurvivalIntroController::OnFrame() {
    // A first look around, and a body, come before the first word.
    if (IsTeaching() && (!Learner().myCharacter || RigTravel::IsBehindLoadingScreen()))
        return;
    Lessons::OnFrame();
    // Runs at any step, not just at the jump, since one can fall later too. CatchFall chooses by
    // the current step on which side the player is put back.
    if (IsTeaching())
        CatchFall();
}

// The comparisons below rely on the order of the steps: moving a step changes which waves, signs
// and buildings it has.
Routine SurvivalIntroController::Teach(int step) {
    const Task task = TaskOf<Task>(step);
    // The tower comes after the wave and so must be named by itself. Waves run while one is to be
    // beaten, rest during the climb, and run again while the player holds out.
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
    // A step without a deed leaves the switch and ends in Pass. The others return their own
    // routine.
    switch (task) {
        case Nothing:
            // Nobody has asked for this battle, and a headset shows no keys.
            if (step == 0 && !AppSettings::instance->FPSMode)
                ControlHint::Show(Deed::GamePage, "HintMenu");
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
            // Brings the units over, which can't jump the gap by themselves, and leaves the player
            // where they are.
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
    // Ends at once for whoever holds a gun already. The nearest gun is looked for anew each frame,
    // as it changes with the hand.
    const Ref<SceneObject> arrows = stage.Bring("Reload indicator", {});
    const Ref<VRInteractor> hand = Learner().MainHand();
    for (; !HoldsAGun(); co_await NextFrame())
        // In a headset guns hang on the body, out of sight.
        arrows->Get<ReloadIndicatorController>()->LeadTo(
            AppSettings::instance->FPSMode ? nullptr : GunOnBody(), hand);
}

Routine SurvivalIntroController::BeginMatch() {
    GameControllerBase::instance->StartGameBase();
    // Relies on OnFrame, which holds the lessons back until there is a character. The handler
    // hangs on that character and not on this step, so a death in a later step is answered as
    // well.
    Learner().myCharacter->DeathEvent.Add(*this, [this] { Start(AvengePlayer()); });
    co_await Until(&GameControllerBase::IsRunning);
}

Routine SurvivalIntroController::AvengePlayer() {
    constexpr float UntilTheCall = 2;
    // Taken before the wait: two seconds later the player may stand somewhere else.
    const Vector3 place = FeetOfLearner();
    co_await Seconds(UntilTheCall);
    object.Get<DropshipCaller>()->CallEagleTo(place);
}

// Ends when the mode's level has reached the stage and the aliens nearby are dealt with. The
// guards come by value because the routine outlives the call, and a reference could dangle. The
// second and third beacon need no more than the guide's lead; the first also gets a mark and hints
// for walking.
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
        co_await BeatPursuers();
        co_return;
    }
    // The way sets out beside what one looks at, which is the beacon.
    constexpr float FewSteps = 8;
    // Measured in a straight line from the start, not along the path: at 9 the mark is hidden, and
    // whoever goes back to 5 sees it again.
    const Vector3 start = FeetOfLearner();
    const Ref<SceneObject> mark = Mark(assistant->object, "follow", 2.3f);
    for (; Mode().currentLevel < stageIndex; co_await NextFrame()) {
        const bool isOnTheWay = Distance(start, FeetOfLearner()) > FewSteps;
        mark->SetActive(!isOnTheWay);
        ShowHowToAdvance(isOnTheWay);
    }
    // Gone before the pursuers are marked, so that two marks don't ask for different things.
    mark->SetActive(false);
    co_await BeatPursuers();
}

Routine SurvivalIntroController::BeatPursuers() {
    constexpr double Patience = 30;
    const Clock& clock = Game::Current()->clock;
    // One limit for all of them together. If the first alien takes twenty seconds, ten are left
    // for the rest, and then the lesson goes on whether they are dead or not.
    const double end = clock.Now() + Patience;
    Ref<ZelvorActor> alien = AlienNearby();
    if (!alien)
        co_return;
    // Borrows the voice of the later step about the wave, so its place in the list is looked up
    // and not written as a number.
    Tell("LessonWave", steps[std::size_t(StepOf(BeatWave))].voiceOver);
    // The loop below never clears the guide's target itself. The guide is captured as a reference
    // of its own and checked, since it may be gone by then.
    stage.Afterwards([guide = assistant] {
        if (guide)
            guide->target = nullptr;
    });
    for (; alien && clock.Now() < end; alien = AlienNearby()) {
        const Ref<SceneObject> mark = Mark(alien->object, "alien", 2);
        assistant->target = alien;
        // The body runs before the check because AlienNearby doesn't ask whether an alien is dead:
        // one that is dead but still listed would otherwise be chosen again and again without a
        // frame passing.
        do {
            ShowHowToAdvance(true);
            co_await NextFrame();
        } while (alien && !alien->IsDead && clock.Now() < end);
        if (mark)
            mark->Destroy();
    }
}

// The nearest within 25 of the player's feet, or null, which ends BeatPursuers and turns the hints
// back to walking.
Ref<ZelvorActor> SurvivalIntroController::AlienNearby() {
    constexpr float Alarming = 25;
    const Vector3 feet = FeetOfLearner();
    Ref<ZelvorActor> nearest;
    for (const Ref<ZelvorActor>& actor : livingActors->Within(feet, Alarming))
        if (actor->talvecRef && actor->teamId == ZelvorActor::AlienTeam &&
            (!nearest ||
             Distance(actor->transform.Position(), feet) < Distance(nearest->transform.Position(), feet)))
            nearest = actor;
    return nearest;
}

void SurvivalIntroController::ShowHowToAdvance(bool isOnTheWay) const {
    // Someone without an entry yet counts as having no kills. After the first kill the hints for
    // gun and trigger stop, even with an alien close by.
    const bool hasKilled = PlayerKeys::Kills.Of(network->Room().Me()).value_or(0) > 0;
    if (AlienNearby() && !hasKilled && !HoldsAGun())
        AskForGun();
    else if (AlienNearby() && !hasKilled)
        ControlHint::Show(Deed::Fire, "HintFire");
    else if (isOnTheWay)
        ControlHint::Hide();
    else
        ShowHowToWalk();
}

Routine SurvivalIntroController::Open() {
    // A box that is already gone counts as opened.
    if (!rewardBox)
        co_return;
    Lead(rewardBox->object);
    stage.Show(rewardBox->object.FindChild("Sign"));
    // The box may die or vanish altogether between two frames, so both are asked before it is
    // used.
    for (; rewardBox && !rewardBox->IsDead; co_await NextFrame())
        if (HoldsAGun())
            ShowControl();
        else
            AskForGun();
}

Routine SurvivalIntroController::SurviveAWave() {
    WaveManager& director = *GameControllerBase::instance->waveManager;
    assistant->goal.reset();
    // Sets the count back to the first wave and shortens the wait, so that the player needn't sit
    // through a whole interval.
    director.currentWaveIndex = 0;
    director.waveCountdown = 1;
    // Shared, because the handler may still be called when this routine has ended, and a reference
    // to a local flag would then dangle.
    const auto isBeaten = std::make_shared<bool>(false);
    director.WaveClearedEvent.Add(*this, [isBeaten] { *isBeaten = true; });
    // They are far away at first, and nobody knows from where they come.
    Ref<ZelvorActor> foremost;
    // The mark stays with one alien until that one is dead or gone. Then the first living one in
    // the list follows, which needn't be the nearest. Between two aliens there may be none, and
    // the search goes on each frame until the wave is cleared.
    for (Ref<SceneObject> mark; !*isBeaten; co_await NextFrame()) {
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

Routine SurvivalIntroController::HoldUntilTheShip() {
    constexpr float BetweenSwarms = 32, ArmyComes = 40, FriendsCome = 30, Failsafe = 90;
    WaveManager& director = *GameControllerBase::instance->waveManager;
    const Ref<SurvivalCinematicController> army = object.Get<SurvivalCinematicController>();
    // The worst of them come before the friends do.
    stage.Set(director, &WaveManager::waveInterval, BetweenSwarms);
    director.waveCountdown = 1;
    Mode().waitingForExtraction = true;
    // The falling timer sets the pace: below 40 the army is announced, below 30 it appears, so the
    // words have about ten seconds to be heard.
    co_await Until([this] { return Mode().extractionTimer < ArmyComes; });
    Tell("LessonArmy", armyComing);
    co_await Until([this] { return Mode().extractionTimer < FriendsCome; });
    // The forced end and the ship's departure are set to the same moment, ninety seconds from now.
    // Change them together, or the ship leaves at another time than the battle ends.
    Delay(Failsafe, &SurvivalIntroController::GameEndedFailSafe);
    Mode().shipLeavesAt = Game::Current()->clock.Now() + Failsafe;
    if (army) {
        army->SpawnFinalArmy();
        army->SpawnFinalEnemyArmy();
    }
    // There is no ship at first, so it is checked before it is asked about boarding.
    co_await Until([this] { return Mode().extractionShip && Mode().extractionShip->IsBoarding(); });
    Tell("LessonBoard", shipIsHere);
    // Whoever falls now would come back at its ramp, and be aboard without a step.
    stage.Set(*GameControllerBase::instance, &GameControllerBase::playerSpawnLocationsA, havens);
    const SceneObject& ship = Mode().extractionShip->object;
    const Ref<SceneObject> door = ship.FindChild("Exit");
    // In place of its own, which hangs above the hull.
    ship.FindChild("Sign")->SetActive(false);
    Mark(ship.FindChild("Destination"), "flag", 2);
    const Ref<SceneObject> arc = stage.Bring("Jump arc", {});
    arc->Get<JetPackArcTutorial>()->teleportDestination = door;
    // This step has no deed of its own and lasts until the battle is over, by boarding, defeat or
    // the failsafe.
    for (; GameControllerBase::IsRunning(); co_await NextFrame()) {
        // No stick leads down from there.
        const bool mustGetDown = IsOnTower();
        arc->SetActive(mustGetDown && CanJump());
        // On the ground no hint is needed. On a deck the choice goes from jumping to teleporting,
        // and whoever can do neither is put at the ship's door at once, since no hint would get
        // them down.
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
    // After a defeat nothing is saved, and no ship is awaited at the hangar.
    if (!GameControllerBase::instance->LastGameWon)
        return;
    Saved::Write(AppSettings::hasCompledIntroPrefKey, 1);
    // The ship goes on to the hangar, where somebody waits; also after who wins it twice before going there.
    if (isNewcomer)
        IntroManager::AwaitPlayer();
}

void SurvivalIntroController::GameEndedFailSafe() {
    // The delay isn't called off when the battle ends sooner, so a battle that is over must be
    // left as it is.
    if (!GameControllerBase::IsRunning())
        return;
    LogInfo("Game Ended Failsafe");
    GameControllerBase::instance->SetGameEnded(true);
}

// Later steps build on what a deed leaves behind: a droid that follows, player and units beyond
// the gap, the player up on a deck. Droid is asked at its own step alone, because it makes a new
// droid where there is none.
void SurvivalIntroController::OnSkipped(int step) {
    // The next words are that it fights beside its player.
    if (const Ref<TalvecAISystem> droid = step == StepOf(WinDroid) ? Droid() : nullptr)
        droid->object.Get<ControllableActor>()->FollowMe(false);
    if (step == StepOf(Jump))
        BringAcross(true);
    if (step == StepOf(Tower))
        Learner().MovePlayerTo(towers.front()->transform);
}

// ---- What they share

std::optional<Vector3> SurvivalIntroController::Goal() const {
    // A mark goes before the guide's goal, as it shows the more exact place. Without either there
    // is no goal.
    const std::optional<Vector3> marked = Lessons::Goal();
    return marked ? marked : assistant->goal;
}

GameControllerSurvival& SurvivalIntroController::Mode() const {
    // Used unchecked, so the mode must sit on the same object as the lessons.
    return *object.Get<GameControllerSurvival>();
}

void SurvivalIntroController::HoldWaves() {
    if (OnBoardingManager::instance)
        stage.Set(*OnBoardingManager::instance, &OnBoardingManager::stopWaves, true);
}

void SurvivalIntroController::Lead(Vector3 place) {
    // Stays until the next Lead or a reset, which is why steps without a place of their own clear
    // it first.
    assistant->goal = place;
}

void SurvivalIntroController::Lead(const SceneObject& to) {
    Lead(to.transform.Position());
}

void SurvivalIntroController::PlaceGuard(const SceneObject& place) const {
    constexpr int Sight = 18;
    WaveManager& director = *GameControllerBase::instance->waveManager;
    // The size of the list tells whether an alien was made. From 3 to 4, the last entry is the new
    // guard; still at 3, the last entry is some other alien, which would be given a guard's
    // orders.
    const std::size_t before = director.aliveEnemies.size();
    director.SpawnEnemy("BugModel2AI", Ref<SceneObject>(const_cast<SceneObject&>(place)), nullptr, false);
    if (director.aliveEnemies.size() == before)
        return;
    // Raised once the guard is known to exist, so that one that wasn't made is never counted.
    ++director.pendingToKill;
    TalvecAISystem& alien = *director.aliveEnemies.back()->talvecRef;
    TalvecAIEventsManager& orders = *alien.TalvecEventsManagerComponent;
    // With no target but its own place, the guard stays at its post and doesn't march on the base.
    alien.defaultTargetTransform = nullptr;
    alien.defaultTargetPosition = alien.transform.Position();
    // It stands still on purpose, which must not be taken for being stuck.
    alien.ExplodeIfNotMoving = false;
    // Less than the 25 at which AlienNearby reports it: at a distance of 20 the player is already
    // told to take the gun or fire, while the guard hasn't noticed them yet.
    alien.DetectionRadius = Sight;
    orders.ChangeWanderType(UnitTuning::WanderType::Stationary);
    orders.SetDestinationPosition(alien.transform.Position());
    orders.ChangeBehavior(UnitTuning::CurrentBehavior::Aggressive);
    orders.ChangeConfidence(UnitTuning::ConfidenceType::Brave);
}
