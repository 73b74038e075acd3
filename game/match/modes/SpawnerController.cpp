/*
 * Wakes the alien nests of one stage when its first wave starts, and keeps the alert about them up
 * to date. Each controller holds the nests of a single stage, and the static functions find the
 * one whose stage is being played. The master alone picks which nests wake and writes their number
 * to the wave manager; the other peers only look at the nests a second later. All of it is idle in
 * modes without nests of stages.
 */
#include "game/match/modes/SpawnerController.h"

#include <algorithm>

#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "game/actors/hive/AlienSpawner.h"
#include "game/command_ui/hud/PlayerHUDController.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/foundation/utilities/Dice.h"
#include "game/match/GameControllerBase.h"
#include "game/match/modes/GameControllerProtect.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/movement/RigTravel.h"

namespace {

/// In Protect a nest is hidden until it wakes.
bool HasWoken(const AlienSpawner& nest) {
    // Asks for the nest's own active flag, so a hidden parent does not make it count as asleep.
    return nest.spawnerIsEnabled && nest.object.IsActiveSelf();
}

}  // namespace

void SpawnerController::Describe(ClassOf<SpawnerController>& it) {
    it.RunsAfter<WaveManager>();
    it.Field("spawners", &SpawnerController::spawners);
    it.Field("stage", &SpawnerController::stage);
}

Ref<SpawnerController> SpawnerController::OfStage(int stage) {
    // Inactive controllers are searched too. If two have the same stage, the first one found is
    // taken, and without a match the answer is null.
    if (ModeNow().hasNestsOfStages)
        for (const Ref<SpawnerController>& controller : FindAll<SpawnerController>(Inactive::Include))
            if (controller->stage == stage)
                return controller;
    return nullptr;
}

Ref<SpawnerController> SpawnerController::OfPresentStage() {
    const auto protect = GameControllerBase::instance->object.Get<GameControllerProtect>();
    return protect ? OfStage(protect->currentLevel) : nullptr;
}

bool SpawnerController::Counts(const AlienSpawner& nest) {
    // The hub is tested first, so a nest can be asked about where no match is running.
    if (!GameControllerBase::instance || !ModeNow().hasNestsOfStages)
        return false;
    const auto protect = GameControllerBase::instance->object.Get<GameControllerProtect>();
    // A woken nest counts only in its own stage, and only while the wave manager still has nests
    // pending.
    return protect && HasWoken(nest) && nest.stageNum == protect->currentLevel &&
           GameControllerBase::instance->waveManager->pendingSpawners > 0;
}

bool SpawnerController::AreAwaited() const {
    // In a Custom game ActivateSpawners wakes nothing, so there is nothing to wait for.
    return !spawners.empty() && !HaveWoken() &&
           AppSettings::instance->difficulty != AppSettings::Difficulty::Custom;
}

Ref<AlienSpawner> SpawnerController::NearestAwake() const {
    const Vector3 player = RigTravel::Feet(*ZelvorPlayerController::instance);
    Ref<AlienSpawner> nearest;
    // Dead and missing nests are passed over. Of two equally near ones the first in the list
    // stays, and the result is null if none is awake.
    for (const Ref<AlienSpawner>& nest : spawners)
        if (nest && HasWoken(*nest) && !nest->IsDead &&
            (!nearest ||
             Distance(nest->transform.Position(), player) < Distance(nearest->transform.Position(), player)))
            nearest = nest;
    return nearest;
}

void SpawnerController::TellOfFallenNest() {
    constexpr float UntilAllHaveCounted = 1;
    // The delay belongs to the controller of the present stage, and gives the count time to settle
    // before it is shown.
    if (const Ref<SpawnerController> stage = OfPresentStage())
        stage->Delay(UntilAllHaveCounted, &SpawnerController::ShowNestsLeft);
}

void SpawnerController::TellOfNewNest() {
    if (const Ref<PlayerHUDController> hud = PlayerHUDController::Current(); hud && OfPresentStage())
        hud->ShowNestFounded();
}

void SpawnerController::OnFirstFrame() {
    // Counts compares this number with the present stage, so every nest gets it before the first
    // wave.
    for (const Ref<AlienSpawner>& nest : spawners)
        if (nest)
            nest->stageNum = stage;
    GameControllerBase& hub = *GameControllerBase::instance;
    hub.waveManager->WaveStartedEvent.Add(*this, &SpawnerController::OnWaveStarted);
    hub.waveManager->WaveClearedEvent.Add(*this, &SpawnerController::LetRest);
    hub.GameEnded.Add(*this, &SpawnerController::LetRest);
    // For a newcomer, who has missed the wave's start.
    hub.GameStarted.Add(*this, &SpawnerController::ShowAlert);
}

bool SpawnerController::IsPresentStage() const {
    const auto protect = GameControllerBase::instance->object.Get<GameControllerProtect>();
    return protect && protect->currentLevel == stage && ModeNow().hasNestsOfStages;
}

bool SpawnerController::HaveWoken() const {
    // Any one sign will do: this peer has already seen a wave start here, a nest is gone
    // altogether, which is taken as having woken once, or one is awake now.
    return initialSpawners > 0 || std::ranges::any_of(spawners, [](const Ref<AlienSpawner>& nest) {
               return !nest || HasWoken(*nest);
           });
}

int SpawnerController::CountAwake() const {
    return static_cast<int>(std::ranges::count_if(
        spawners, [](const Ref<AlienSpawner>& nest) { return nest && HasWoken(*nest) && !nest->IsDead; }));
}

void SpawnerController::OnWaveStarted() {
    if (!IsPresentStage())
        return;
    // Has to be read before initialSpawners is set, because HaveWoken is true as soon as that is
    // above 0 and no nest would ever be activated.
    const bool haveWoken = HaveWoken();
    // One nest more than there are players, so 3 players get up to 4. It is set once and kept, so
    // later waves of the same stage wake no further ones.
    if (initialSpawners == 0)
        initialSpawners = static_cast<int>(network->Room().Players().size()) + 1;
    if (!haveWoken && network->Room().IsMaster())
        ActivateSpawners();
    // The others hear of the nests only after the wave's start.
    Delay(1, &SpawnerController::ShowAlert);
}

void SpawnerController::ActivateSpawners() {
    if (AppSettings::instance->difficulty == AppSettings::Difficulty::Custom)
        return;
    // First as chance has it, then whichever are left.
    for (const float chance : {0.5f, 1.0f})
        for (const Ref<AlienSpawner>& nest : spawners)
            if (!HasWoken(*nest) && CountAwake() < initialSpawners && dice->Float() <= chance)
                nest->SetActiveSpawner();
    // Counts needs this to be above 0.
    GameControllerBase::instance->waveManager->pendingSpawners = CountAwake();
}

void SpawnerController::ShowAlert() {
    if (!IsPresentStage())
        return;
    using Alert = GameControllerBase::Alert;
    std::vector<Alert>& alerts = GameControllerBase::instance->activeAlerts;
    // The old alert goes first, so repeated calls never leave two of them, and none stays once no
    // nest is awake.
    std::erase_if(alerts, [](const Alert& alert) { return alert.type == Alert::AlertType::Spawner; });
    if (CountAwake() > 0)
        alerts.push_back({Alert::AlertType::Spawner, ""});
}

void SpawnerController::ShowNestsLeft() {
    const Ref<PlayerHUDController> hud = PlayerHUDController::Current();
    // Asked again here, since the stage or the match may have ended during the delay.
    if (hud && IsPresentStage() && GameControllerBase::IsRunning())
        hud->ShowNestsLeft();
}

void SpawnerController::LetRest() {
    for (const Ref<AlienSpawner>& nest : spawners)
        if (nest)
            nest->DeactivateSpawner();
    // Comes after the loop, so that the alert is judged by the nests as they are now.
    ShowAlert();
}
