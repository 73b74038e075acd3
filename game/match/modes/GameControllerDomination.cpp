/*
 * Runs a match over several gates, each held by the players as owner 0 or left to the aliens, and
 * decides which gate the waves go for. As the master, Rule plants the first nests, gives up fallen
 * gates and ends the match when none is held. A new target sets activeBase and raises draws, and
 * both are part of the mode's progress. Refresh compares draws with aimedDraw and turns the wave
 * manager to the new gate when they differ. The two remote calls only show and announce what was
 * won or lost.
 */
#include "game/match/modes/GameControllerDomination.h"

#include <algorithm>

#include "engine/network/Network.h"
#include "game/actors/LivingActors.h"
#include "game/actors/hive/AlienSpawner.h"
#include "game/command_ui/hud/MainObjectiveAttackAlert.h"
#include "game/command_ui/hud/PlayerHUDController.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/foundation/utilities/Dice.h"
#include "game/match/GameControllerBase.h"
#include "game/match/results/PlayedLevel.h"
#include "game/player/ZelvorPlayerController.h"

namespace {

/// What stands so near to a gate belongs to the fight for it.
constexpr float AroundGate = 25;

Ref<PlayerHUDController> HudOfDomination() {
    return ZelvorPlayerController::instance ? ZelvorPlayerController::instance->HUD : nullptr;
}

}  // namespace

void GameControllerDomination::Describe(ClassOf<GameControllerDomination>& it) {
    it.Inherits<BasesMode>();
    it.Field("waveIntervals", &GameControllerDomination::waveIntervals);
    it.Field("holding", &GameControllerDomination::holding);
    it.Field("attackAllGates", &GameControllerDomination::attackAllGates);
    it.Field("alertClips", &GameControllerDomination::alertClips);
    it.Remote("BaseOnNetworked", &GameControllerDomination::BaseOnNetworked, From::Master);
    it.Remote("BaseOffNetworked", &GameControllerDomination::BaseOffNetworked, From::Master);
}

int GameControllerDomination::GetAllBasesTimer() const {
    const std::size_t players = network->Room().Players().size();
    // Two players need 180 seconds, three need 240, any other number 120, each times holding. With
    // holding at 1.5, two players have to hold out for 270.
    return static_cast<int>(holding * (players == 2 ? 180 : players == 3 ? 240 : 120));
}

// ---- On every peer

void GameControllerDomination::Begin() {
    BasesMode::Begin();
    // The players own the first gate from the beginning, so Rule puts no nest there and doesn't
    // find the match lost at once.
    owners.front() = 0;
    WaveManager& director = *GameControllerBase::instance->waveManager;
    // Until the start the difficulty may change. No wave must go for a gate that is left out.
    director.GameStartingEvent.Add(*this, &GameControllerDomination::LeaveOutGatesForOne);
    // Added after LeaveOutGatesForOne, so that the first draw is made among the gates that remain.
    for (Event<>* event :
         {&director.GameStartingEvent, &director.WaveStartedEvent, &director.WaveClearedEvent})
        event->Add(*this, &GameControllerDomination::WaveCleared);
}

// Applies to a lone player on a level of four gates. Gates whose BaseDifficultyActivator rules
// them out go first; then the lot fills up to two on Easy and one on Normal, so with one ruled out
// on Easy, one more is drawn. If the first gate has an activator, there is no lot and the flags
// alone decide.
void GameControllerDomination::LeaveOutGatesForOne() {
    using enum AppSettings::Difficulty;
    const AppSettings::Difficulty difficulty = AppSettings::instance->difficulty;
    if (!Decides() || !IsSinglePlayerMode() || stages.size() != 4 ||
        (difficulty != Easy && difficulty != Normal))
        return;
    std::vector<Ref<SceneObject>> spare;
    for (const Ref<StageConfig>& stage : stages) {
        const Ref<BaseDifficultyActivator> kept = stage->mainBase->Get<BaseDifficultyActivator>();
        if (kept && !(difficulty == Easy ? kept->Easy : kept->Normal))
            spare.push_back(stage->mainBase);
    }
    // By lot, but never the one at which the player begins.
    if (!stages.front()->mainBase->Get<BaseDifficultyActivator>())
        while (std::ssize(spare) < (difficulty == Easy ? 2 : 1))
            if (const Ref<SceneObject> gate = stages[dice->Int(1, 4)]->mainBase;
                !std::ranges::count(spare, gate))
                spare.push_back(gate);
    // If the flags rule out every gate, all of them stay, or there would be nothing to fight for.
    if (spare.size() < stages.size())
        for (const Ref<SceneObject>& gate : spare)
            network->Destroy(*gate);
    DropMissingGates();
}

ValueList GameControllerDomination::Progress() const {
    ValueList progress = BasesMode::Progress();
    // TakeProgress reads these in the same order, after those of BasesMode, so both methods have
    // to change together.
    progress.push_back(activeBase);
    progress.push_back(draws);
    return progress;
}

void GameControllerDomination::TakeProgress(StateReader& progress) {
    BasesMode::TakeProgress(progress);
    // The number is read even if it names no stage, so that draws still comes from its own place.
    // A bad one is dropped because activeBase is used as an index into stages.
    if (const int gate = progress.Read<int>(); IsStage(gate))
        activeBase = gate;
    draws = progress.Read<int>();
}

void GameControllerDomination::Refresh() {
    ShowBaseAlert(LocalizationManager::GetText("Captured bases") + " " + std::to_string(basesOn()) + "/" +
                  std::to_string(stages.size()));
    BasesMode::Refresh();
    // With intervals of 60, 45 and 30, two held gates give 45 and four give 30, the last entry. No
    // held gate counts as one.
    if (!waveIntervals.empty())
        GameControllerBase::instance->waveManager->waveInterval =
            waveIntervals[std::clamp<std::size_t>(basesOn(), 1, waveIntervals.size()) - 1];
    // aimedDraw begins at -1 and draws at 0, so the first Refresh aims the waves as well. Since
    // draws are compared and not gates, drawing the same gate again also sends the living aliens
    // there anew.
    if (std::exchange(aimedDraw, draws) != draws)
        ChangeWaveManagerTarget();
}

void GameControllerDomination::Follow() {
    WatchLastGate();
    // As soon as one gate is lost, the spoken countdown starts over.
    if (allBasesOn())
        voice.Say(alertClips, allBasesOnTimer);
    else
        voice.Restart();
}

void GameControllerDomination::WatchLastGate() {
    // What one is to do must not change with each alien that gets to the gate.
    constexpr float StaysInDanger = 8;
    // Every call for help sets the time back to eight seconds, so Task changes back after eight
    // seconds without one. Winning a second gate ends the danger at once.
    secondsInDanger = std::max(secondsInDanger - FrameTime(), 0.0f);
    if (basesOn() != 1) {
        secondsInDanger = 0;
        return;
    }
    // Exactly one gate is held here, so the search is sure to find it.
    const auto last = static_cast<int>(std::ranges::find(owners, 0) - owners.begin());
    if (MainObjectiveAttackAlert::CallsForHelp(GateAt(last).object))
        secondsInDanger = StaysInDanger;
}

void GameControllerDomination::BaseOnNetworked(int gate) {
    const Ref<PlayerHUDController> hud = HudOfDomination();
    if (!IsPlayed() || !IsStage(gate) || !hud)
        return;
    if (allBasesOn())
        hud->ShowAllBasesCaptured();
    else
        hud->ShowNewBaseCaptured();
}

void GameControllerDomination::BaseOffNetworked(int gate) {
    if (!IsPlayed() || !IsStage(gate))
        return;
    // For the last gate there is no message, as Rule ends the match then. The clip is played
    // regardless of the HUD.
    if (const Ref<PlayerHUDController> hud = HudOfDomination(); hud && basesOn() > 0)
        hud->ShowNewBaseLost();
    if (SoundManager& sound = *SoundManager::instance; gate < std::ssize(sound.baseCapturedClips))
        sound.Announce(sound.baseCapturedClips[gate], Speech::Urgency::Warning);
}

std::string GameControllerDomination::Task() const {
    return LocalizationManager::GetText(allBasesOn()          ? "Hold all bases"
                                        : secondsInDanger > 0 ? "Defend the base"
                                                              : "Capture all bases");
}

std::string GameControllerDomination::WhyItEnded() const {
    return GameControllerBase::instance->LastGameWon ? "AllBases" : "Your last base has fallen";
}

Ref<SceneObject> GameControllerDomination::GetRespawnTransform(int team, const SceneObject& character) const {
    return OwnerOf(0) == team ? nullptr : BasesMode::GetRespawnTransform(team, character);
}

// ---- Gates, as the master

void GameControllerDomination::Rule() {
    // At the start only: a later master leaves cleared gates as they are.
    if (!std::exchange(hasNests, true) && GameControllerBase::instance->gameDuration < 1)
        for (int gate = 0; gate < std::ssize(owners); ++gate)
            if (owners[gate] != 0)
                SetBaseCapturedByAliens(gate);
    // BaseOff changes the owner, so a dead gate is handled once and not at each pass.
    for (int gate = 0; gate < std::ssize(owners); ++gate)
        if (owners[gate] == 0 && GateAt(gate).IsDead)
            BaseOff(gate);
    // A lost match ends here, before the rules of BasesMode get their turn.
    if (basesOn() == 0)
        return GameControllerBase::instance->SetGameEnded(false);
    BasesMode::Rule();
}

void GameControllerDomination::TellCapture(int gate, int) {
    // The swarm does not look on while the countdown runs.
    if (allBasesOn())
        GameControllerBase::instance->waveManager->waveCountdown = 0;
    Call(To::All, &GameControllerDomination::BaseOnNetworked, gate);
}

void GameControllerDomination::WinWithAllBases(int) {
    GameControllerBase::instance->SetGameEnded(true);
}

void GameControllerDomination::BaseOff(int gate) {
    // The owner must change first, because SetNextActiveBase looks for a gate that is still held.
    // If the waves were going for another gate, their target stays.
    SetOwner(gate, ZelvorActor::NoTeam);
    Call(To::All, &GameControllerDomination::BaseOffNetworked, gate);
    SetBaseCapturedByAliens(gate);
    if (gate == activeBase)
        SetNextActiveBase();
}

void GameControllerDomination::SetBaseCapturedByAliens(int gate) const {
    constexpr float InTheGate = 5;
    const Vector3 place = GateAt(gate).transform.Position();
    // A nest that already sits within 5 of the gate is enough, so none is put on top of it.
    if (std::ranges::none_of(livingActors->Within(place, InTheGate),
                             [](const Ref<ZelvorActor>& actor) { return bool(Cast<AlienSpawner>(*actor)); }))
        network->Create("SK_ScaramarSpawner", place, {}, OwnedBy::Room)
            ->Get<AlienSpawner>()
            ->SetSpawnerInSelfDefenseMode();
}

// ---- Where the waves go

bool GameControllerDomination::DrawsWaves(int index) const {
    const ZelvorStructure& gate = GateAt(index);
    const auto isManned = [&](const Ref<ZelvorActor>& actor) {
        using enum ZelvorActor::ActorType;
        // The gate stands in the middle of its own circle and must not count itself. Besides bots
        // and structures, no other type of actor makes a lost gate worth a wave.
        return actor.Get() != &gate && (actor->actorType == Bot || actor->actorType == Structure);
    };
    return owners[index] == 0 ||
           std::ranges::any_of(
               livingActors->OthersWithin(ZelvorActor::AlienTeam, gate.transform.Position(), AroundGate),
               isManned);
}

// Called at the start of the match and at the beginning and end of each wave, so the target can
// change twice per wave.
void GameControllerDomination::WaveCleared() {
    if (!Decides())
        return;
    std::vector<int> candidates;
    for (int gate = 0; gate < std::ssize(owners); ++gate)
        if (DrawsWaves(gate))
            candidates.push_back(gate);
    // With no gate worth attacking, the last target stays.
    if (candidates.empty())
        return;
    activeBase = dice->Pick(candidates);
    ++draws;
    Publish();
}

void GameControllerDomination::SetNextActiveBase() {
    // Here the first held gate is taken, not one by lot. If gate 1 of three falls while 0 and 2
    // are held, the waves turn to gate 0.
    const auto held = std::ranges::find(owners, 0);
    if (held == owners.end())
        return;
    activeBase = static_cast<int>(held - owners.begin());
    ++draws;
    Publish();
}

void GameControllerDomination::ChangeWaveManagerTarget() {
    GameControllerBase& hub = *GameControllerBase::instance;
    // A stage without groups leaves the wave manager those it had.
    if (std::vector<AttackGroup> groups = GetStageAttackGroups(); !groups.empty())
        hub.waveManager->attackGroups = std::move(groups);
    hub.MainObjective = stages[activeBase]->mainBase;
    hub.DropshipPoints = stages[activeBase]->dropPoints;
    hub.waveManager->SetWavesTarget(hub.MainObjective);
    // Aliens already on their way would otherwise keep going for the former gate.
    SendAliveEnemiesToPosition(hub.MainObjective->transform.Position());
}

std::vector<AttackGroup> GameControllerDomination::GetStageAttackGroups() const {
    if (!attackAllGates)
        return stages[activeBase]->attackGroups;
    std::vector<AttackGroup> groups;
    for (int gate = 0; gate < std::ssize(stages); ++gate)
        if (DrawsWaves(gate))
            for (AttackGroup group : stages[gate]->attackGroups) {
                // The group is a copy, so the stage's own one keeps its target. Two gates with two
                // and three groups give a wave of five, each bound for the gate it came from.
                group.preferredTarget = stages[gate]->mainBase;
                groups.push_back(std::move(group));
            }
    return groups;
}
