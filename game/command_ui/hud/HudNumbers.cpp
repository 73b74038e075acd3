#include "game/command_ui/hud/HudNumbers.h"

#include <algorithm>
#include <cmath>

#include "engine/Game.h"
#include "engine/panels/Bar.h"
#include "engine/panels/Text.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/command_ui/hud/MainObjectiveAttackAlert.h"
#include "game/command_ui/hud/MatchNews.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/match/GameControllerBase.h"

namespace {

void ShowUnlessEmpty(Text& label, const std::string& text) {
    label.object.SetActive(!text.empty());
    label.SetText(text);
}

/// What the player loses the match with. Where gates are attacked too, the hub's objective may be such a one,
/// and it is the weakest of one's own.
Ref<ZelvorActor> DefendedActor(const GameControllerBase& hub) {
    const GameType mode = AppSettings::instance->gameType;
    if (mode != GameType::CaptureTheFlag && mode != GameType::Domination)
        return ZelvorActor::Of(hub.MainObjective);
    Ref<ZelvorActor> weakest;
    for (const Ref<ZelvorActor>& gate : hub.warpGates)
        if (gate && !gate->IsDead && gate->IsOnLocalTeam() &&
            (!weakest || gate->HealthShare() < weakest->HealthShare()))
            weakest = gate;
    return weakest;
}

}  // namespace

void HudNumbers::Describe(ClassOf<HudNumbers>& it) {
    it.Field("health", &HudNumbers::health);
    it.Field("minerals", &HudNumbers::minerals);
    it.Field("timer", &HudNumbers::timer);
    it.Field("healthBar", &HudNumbers::healthBar);
    it.Field("timerName", &HudNumbers::timerName);
    it.Field("progress", &HudNumbers::progress);
    it.Field("task", &HudNumbers::task);
    it.Field("threat", &HudNumbers::threat);
    it.Field("objectiveBar", &HudNumbers::objectiveBar);
    it.Field("objectiveAlarm", &HudNumbers::objectiveAlarm);
    it.Field("frameRate", &HudNumbers::frameRate);
}

void HudNumbers::OnLateFrame() {
    if (const Ref<ZelvorCharacter> character = ZelvorCharacter::Local()) {
        health->SetText(LocalizationManager::GetNumber(std::max(character->CurrentHealth, 0)));
        ShowHealthOn(*healthBar, *character);
    }
    if (frameRate->object.IsActive())
        frameRate->SetText(std::to_string(Game::Current()->clock.FrameRate()) + " fps");

    const Ref<GameControllerBase> hub = GameControllerBase::instance;
    if (!hub)
        return;
    minerals->SetText(MineralsText(*hub));
    const bool isWaiting = AppSettings::instance->gameState == GameState::WaitingToStart;
    ShowUnlessEmpty(*timer, isWaiting ? "" : HudTimer(*hub));
    ShowUnlessEmpty(*timerName, timer->object.IsActiveSelf() ? HudTimerName(*hub) : "");

    const std::string stage = StageLine(), waves = WaveLine(*hub), nests = NestsLine(*hub);
    ShowUnlessEmpty(*progress, stage.empty() ? waves : stage);
    ShowUnlessEmpty(*task, TaskLine(*hub));
    ShowUnlessEmpty(*threat, !nests.empty() || stage.empty() ? nests : waves);
    Ref<ZelvorActor> objective = DefendedActor(*hub);
    if (objective && (objective->isIndestructible || !objective->object.IsActive()))
        objective = nullptr;
    objectiveBar->object.Parent()->SetActive(bool(objective));
    if (objective)
        ShowHealthOn(*objectiveBar, *objective);
    objectiveAlarm->SetActive(objective && MainObjectiveAttackAlert::CallsForHelp(objective->object));
    progress->object.Parent()->SetActive(objective || progress->object.IsActiveSelf() ||
                                         task->object.IsActiveSelf());
}
