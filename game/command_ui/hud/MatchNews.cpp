#include "game/command_ui/hud/MatchNews.h"

#include <algorithm>
#include <cmath>

#include "engine/panels/Bar.h"
#include "game/actors/ZelvorActor.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/match/GameControllerBase.h"
#include "game/match/WaveManager.h"
#include "game/match/modes/GameControllerProtect.h"
#include "game/match/modes/GameControllerSurvival.h"

namespace {

using WaveState = WaveManager::Spawnstate;

std::string OneOf(const std::string& key, int index, std::size_t count) {
    const int last = static_cast<int>(count);
    return LocalizationManager::GetText(key) + " " + std::to_string(std::clamp(index + 1, 1, last)) + " / " +
           std::to_string(last);
}

bool IsMode(GameType mode) {
    return AppSettings::instance->gameType == mode;
}

/// No clock runs then: the next wave comes when this one is dead.
bool IsClearingWave(const GameControllerBase& hub) {
    return hub.waveManager->state == WaveState::Spawning && !hub.waveManager->externalSpawn &&
           AppSettings::instance->waveTrigger == WaveTrigger::OnClear &&
           !AppSettings::instance->IsPlayingInVersusMode() && !IsMode(GameType::Domination);
}

}  // namespace

std::string MineralsText(GameControllerBase& hub) {
    return "$" + LocalizationManager::GetNumber(std::floor(hub.availableResources()));
}

std::string WaveLine(GameControllerBase& hub) {
    if (const auto survival = hub.object.Get<GameControllerSurvival>();
        survival && IsMode(GameType::Survival))
        return survival->stages.empty() ? ""
                                        : OneOf("Stage", survival->currentLevel, survival->stages.size());
    const WaveManager& waves = *hub.waveManager;
    if (AppSettings::instance->IsPlayingInVersusMode() || waves.externalSpawn || waves.waves.empty())
        return "";
    return OneOf("Wave", waves.currentWaveIndex, waves.waves.size());
}

std::string HudTimer(GameControllerBase& hub) {
    if (IsMode(GameType::Defense) || IsMode(GameType::Protect))
        return hub.waveManager->state == WaveState::Spawning ? "" : hub.GetWaveTimer();
    if (AppSettings::instance->IsPlayingInVersusMode())
        return AppSettings::instance->allowPvPAliens ? hub.GetWaveTimer() : "";
    return hub.GetGameTimer();
}

std::string IntercomTimer(GameControllerBase& hub) {
    if (IsMode(GameType::Conquer))
        return hub.GetGameDuration();
    if (IsMode(GameType::Survival))
        return "";
    if (hub.waveManager->state == WaveState::WaitingToStart)
        return "00:00";
    if (IsMode(GameType::CaptureTheFlag) || IsMode(GameType::Domination) || IsClearingWave(hub))
        return "";
    if ((IsMode(GameType::Defense) || IsMode(GameType::Protect)) &&
        hub.waveManager->state != WaveState::Spawning)
        return hub.announceWaves ? hub.GetWaveTimer() : "";
    return hub.GetGameTimer();
}

std::string IntercomMessage(GameControllerBase& hub) {
    const WaveState state = hub.waveManager->state;
    if (AppSettings::instance->gameState == GameState::GameEnded)
        return LocalizationManager::GetText(hub.LastGameWon ? "VICTORY!" : "DEFEATED");
    if (state == WaveState::WaitingToStart && !IsMode(GameType::Survival)) {
        const Ref<GameControllerProtect> protect = hub.object.Get<GameControllerProtect>();
        const bool isUnderWay = IsMode(GameType::Protect) && protect && protect->currentLevel > 0;
        return LocalizationManager::GetText(isUnderWay ? "Go to next point" : "Press start");
    }
    if (state == WaveState::CoolDown && IsMode(GameType::Domination))
        return "";
    if (IsClearingWave(hub) && hub.announceWaves)
        return LocalizationManager::GetText("ENEMIES INCOMING!") + "<br>" + WaveLine(hub);
    return WaveLine(hub);
}

void ShowHealthOn(Bar& bar, const ZelvorActor& actor) {
    const float share = actor.IsDead ? 0 : actor.HealthShare();
    bar.SetValue(share);
    bar.SetColour(share < LowHealthShare ? "danger" : "own");
}
