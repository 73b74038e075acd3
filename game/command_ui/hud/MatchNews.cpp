/*
 * Turns the state of the match into short lines of text, mostly by trying sources in a fixed order
 * and returning the first that has something to say. An empty string means that there is nothing
 * to show, and the functions build on it: IntercomMessage goes from the count to the room and then
 * to the task. Conditions that several lines share are in the helpers at the top, so that a timer
 * and its name, or a task and its count, agree. Nothing is kept between calls, and the hub is
 * expected to have its wave manager.
 */
#include "game/command_ui/hud/MatchNews.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "engine/objects/Find.h"
#include "engine/panels/Bar.h"
#include "engine/text/Strings.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/PlaceRules.h"
#include "game/foundation/language/Filled.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/match/GameControllerBase.h"
#include "game/match/LeftAlone.h"
#include "game/match/Lives.h"
#include "game/match/WaveManager.h"
#include "game/match/modes/StagedMode.h"
#include "game/match/strategist/Overmind.h"
#include "game/world/generator/DungeonGenerator.h"
#include "game/world/generator/DungeonSeal.h"

namespace {

using WaveState = WaveManager::Spawnstate;
using ClockOfMode = ModeTraits::Clock;

std::string OneOf(const std::string& key, int index, std::size_t count) {
    // The index counts from zero and is held within the range: of 5, index 0 gives "1 / 5", and
    // index 5, one past the end, still gives "5 / 5". The count must be at least 1, since
    // std::clamp needs a lower bound that is not above the upper one.
    const int last = static_cast<int>(count);
    return LocalizationManager::GetText(key) + " " + std::to_string(std::clamp(index + 1, 1, last)) + " / " +
           std::to_string(last);
}

/// No clock runs then: the next wave comes when this one is dead.
bool IsClearingWave(const GameControllerBase& hub) {
    return hub.waveManager->state == WaveState::Spawning && !hub.waveManager->externalSpawn &&
           AppSettings::instance->waveTrigger == WaveTrigger::OnClear && ModeNow().countsWaves;
}

/// They bring the stage's end nearer. None do that are without end, nor the one into which nests breed.
bool DoWavesCount(const GameControllerBase& hub, const StagedMode& mode) {
    const WaveManager& waves = *hub.waveManager;
    const bool isFed = waves.currentWaveIndex == 0 && waves.pendingSpawners > 0;
    return GameControllerBase::IsRunning() && hub.announceWaves && !mode.HoldsWaves() && !isFed &&
           waves.state != WaveState::GameStarting;
}

std::string CountdownOfMode() {
    // The callers take an empty string as no countdown and go on to another clock.
    return MatchMode::played && GameControllerBase::IsRunning() ? MatchMode::played->Countdown() : "";
}

bool IsWaveAwaited(const GameControllerBase& hub) {
    const bool isHeld = MatchMode::played && MatchMode::played->HoldsWaves();
    return hub.waveManager->state != WaveState::Spawning && !isHeld;
}

int CountNestsToDestroy(const GameControllerBase& hub) {
    const Ref<Overmind> hive = Overmind::instance;
    // The hive's own count holds only in modes against it; in others, or while there is no
    // Overmind, the spawners still pending in the wave manager count as the nests.
    return hive && ModeNow().isAgainstHive ? hive->countL1Spawners + hive->countL2Spawners
                                           : hub.waveManager->pendingSpawners;
}

std::string TaskOfMode() {
    return MatchMode::played ? MatchMode::played->Task() : "";
}

/// No other clock matters then.
bool IsCountingToWave(const GameControllerBase& hub) {
    if (!PlaceRules::Here().hasGoal || !CountdownOfMode().empty() ||
        AppSettings::instance->durationType == DurationType::FixedTime)
        return false;
    if (ModeNow().clock == ClockOfMode::NextWave)
        return IsWaveAwaited(hub);
    // Modes with another clock still count to a wave if they are versus modes with aliens allowed.
    return AppSettings::instance->IsPlayingInVersusMode() && AppSettings::instance->allowPvPAliens;
}

bool AreNestsTheTask(const GameControllerBase& hub) {
    // A task of the mode's own goes before the nests, and at zero nests this ends, so TaskLine
    // moves on to its later choices.
    return GameControllerBase::IsRunning() && TaskOfMode().empty() && !ModeNow().isThroughRooms &&
           !AppSettings::instance->IsPlayingInVersusMode() && CountNestsToDestroy(hub) > 0;
}

}  // namespace

std::string MineralsText(GameControllerBase& hub) {
    // Rounded down, so that 99.9 reads as 99 and does not promise a mineral that is not there yet.
    return "$" + LocalizationManager::GetNumber(std::floor(hub.availableResources()));
}

std::string LivesText(const GameControllerBase& hub) {
    const std::optional<int> lives = hub.LivesLeft();
    // No value gives an empty string, on which the wrist screen hides the field; zero lives still
    // give "0".
    return lives ? std::to_string(*lives) : "";
}

std::string StageLine() {
    const auto mode = MatchMode::Played<StagedMode>();
    return mode ? OneOf("Stage", mode->currentLevel, mode->CountStages()) : "";
}

std::string WaveLine(GameControllerBase& hub) {
    // Only a staged mode has to pass DoWavesCount; any other goes straight to the checks below.
    if (const auto mode = MatchMode::Played<StagedMode>(); mode && !DoWavesCount(hub, *mode))
        return "";
    const WaveManager& waves = *hub.waveManager;
    if (!ModeNow().countsWaves || waves.externalSpawn || waves.waves.empty())
        return "";
    return OneOf("Wave", waves.currentWaveIndex, waves.waves.size());
}

std::string RoomLine() {
    const Ref<DungeonGenerator> dungeon = ModeNow().isThroughRooms ? FindFirst<DungeonGenerator>() : nullptr;
    const Ref<ZelvorCharacter> me = ZelvorCharacter::Local();
    const std::optional<int> room =
        dungeon && me ? dungeon->FindRoom(me->transform.Position()) : std::nullopt;
    // A room is found only where there is a dungeon, so the pointer is set whenever it is used
    // here.
    return room ? OneOf("Room", *room, dungeon->Rooms().size()) : "";
}

std::string TaskLine(GameControllerBase& hub) {
    if (!GameControllerBase::IsRunning() || !PlaceRules::Here().hasGoal)
        return "";
    if (const std::optional<LeftAlone> alone = LeftAlone::Find()) {
        // Rounded up, so that 61.2 seconds read as 1 minute and 2 seconds, and the last fraction
        // of a second still counts as 1.
        const int seconds = static_cast<int>(std::ceil(alone->seconds));
        return Filled("RivalsGone", ClockText({seconds / 60, seconds % 60}));
    }
    if (const std::string task = TaskOfMode(); !task.empty())
        return task;
    if (AreNestsTheTask(hub))
        return LocalizationManager::GetText("Destroy the nests");
    if (const Ref<ZelvorCharacter> me = ZelvorCharacter::Local();
        ModeNow().isForRivalGate && me && IsOutOfLives(*me))
        return LocalizationManager::GetText("OutOfLives");
    // With the doors closed but nobody left to kill, the general task of the mode stands instead.
    if (DungeonSeal::FindClosed() && hub.waveManager->pendingToKill > 0)
        return LocalizationManager::GetText("Doors sealed. Aliens left: ") +
               std::to_string(hub.waveManager->pendingToKill);
    return LocalizationManager::GetText(ModeNow().task);
}

std::string NestsLine(GameControllerBase& hub) {
    return AreNestsTheTask(hub) ? MatchAlerts::NestsLeft(CountNestsToDestroy(hub)) : "";
}

std::string HudTimer(GameControllerBase& hub) {
    // A lesson has it beside its words.
    if (const std::string countdown = CountdownOfMode(); !countdown.empty())
        return PlaceRules::Here().hasLessons ? "" : countdown;
    if (AppSettings::instance->durationType == DurationType::FixedTime)
        return hub.GetGameTimer();
    if (IsCountingToWave(hub))
        return hub.GetWaveTimer();
    // The time played, but not where at other times a countdown stands in its place.
    return ModeNow().clock == ClockOfMode::TimePlayed ? hub.GetGameDuration() : "";
}

std::string HudTimerName(GameControllerBase& hub) {
    // The same test lets HudTimer choose the wave's clock. It fails during a countdown of the mode
    // or in a match of fixed time, so the name does not appear beside those clocks.
    return IsCountingToWave(hub) ? LocalizationManager::GetText("Next wave") : "";
}

std::string IntercomTimer(GameControllerBase& hub) {
    if (AppSettings::instance->gameState == GameState::GameEnded || !PlaceRules::Here().hasGoal)
        return "";
    if (const std::string countdown = CountdownOfMode(); !countdown.empty())
        return countdown;
    const ModeTraits& mode = ModeNow();
    if (mode.clock == ClockOfMode::TimePlayed)
        return hub.GetGameDuration();
    // On the way between two stages nothing is counted either, and a clock would seem to have stopped.
    if (mode.asksForStart && hub.waveManager->state == WaveState::WaitingToStart)
        return GameControllerBase::IsRunning() ? "" : "00:00";
    if (mode.clock == ClockOfMode::None || IsClearingWave(hub))
        return "";
    // While the wave spawns there is no next one to wait for, so this mode falls through to the
    // game's timer.
    if (mode.clock == ClockOfMode::NextWave && hub.waveManager->state != WaveState::Spawning)
        return hub.announceWaves ? hub.GetWaveTimer() : "";
    return hub.GetGameTimer();
}

std::string CountLine(GameControllerBase& hub) {
    const std::string waves = WaveLine(hub);
    // The wave is the finer count, so the stage shows only where no wave is counted.
    return waves.empty() ? StageLine() : waves;
}

std::string IntercomMessage(GameControllerBase& hub) {
    const WaveState state = hub.waveManager->state;
    // The end goes before every other news, and a draw is asked for before the winner, or it would
    // read as a defeat.
    if (AppSettings::instance->gameState == GameState::GameEnded)
        return LocalizationManager::GetText(hub.IsDrawn()     ? "Draw"
                                            : hub.LastGameWon ? "VICTORY!"
                                                              : "DEFEATED");
    if (state == WaveState::WaitingToStart && ModeNow().asksForStart) {
        const bool isUnderWay = MatchMode::played && GameControllerBase::IsRunning();
        return isUnderWay ? MatchMode::played->Task() : LocalizationManager::GetText("Press start");
    }
    if (IsClearingWave(hub) && hub.announceWaves)
        return LocalizationManager::GetText("ENEMIES INCOMING!") + "<br>" + CountLine(hub);
    if (const std::string count = CountLine(hub); !count.empty())
        return count;
    // Where nothing is counted, the task is the news, and so it is while it keeps the doors closed.
    const std::string room = DungeonSeal::FindClosed() ? "" : RoomLine();
    return room.empty() ? TaskLine(hub) : room;
}

void ShowHealthOn(Bar& bar, const ZelvorActor& actor) {
    // Death empties the bar whatever share the actor still reports.
    const float share = actor.IsDead ? 0 : actor.HealthShare();
    bar.SetValue(share);
    // A share exactly at the limit keeps the player's own colour.
    bar.SetColour(share < LowHealthShare ? "danger" : "own");
}
