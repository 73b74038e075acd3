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

/// What the player loses the match with. In Capture the flag the hub's objective is the rivals'.
Ref<ZelvorActor> DefendedActor(const GameControllerBase& hub) {
    if (AppSettings::instance->gameType != GameType::CaptureTheFlag)
        return ZelvorActor::Of(hub.MainObjective);
    const auto own = std::ranges::find_if(
        hub.warpGates, [](const Ref<ZelvorActor>& gate) { return gate && gate->IsOnLocalTeam(); });
    return own == hub.warpGates.end() ? nullptr : *own;
}

bool CallsForHelp(Ref<ZelvorActor> objective) {
    const auto alert = objective ? objective->object.GetBelow<MainObjectiveAttackAlert>() : nullptr;
    return alert && alert->uiRoot->IsActive();
}

}  // namespace

void HudNumbers::Describe(ClassOf<HudNumbers>& it) {
    it.Field("health", &HudNumbers::health);
    it.Field("minerals", &HudNumbers::minerals);
    it.Field("timer", &HudNumbers::timer);
    it.Field("healthBar", &HudNumbers::healthBar);
    it.Field("wave", &HudNumbers::wave);
    it.Field("task", &HudNumbers::task);
    it.Field("nests", &HudNumbers::nests);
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
    ShowUnlessEmpty(*wave, WaveLine(*hub));

    ShowUnlessEmpty(*task, TaskLine(*hub));
    ShowUnlessEmpty(*nests, NestsLine(*hub));
    Ref<ZelvorActor> objective = DefendedActor(*hub);
    if (objective && (objective->isIndestructible || !objective->object.IsActive()))
        objective = nullptr;
    objectiveBar->object.Parent()->SetActive(bool(objective));
    if (objective)
        ShowHealthOn(*objectiveBar, *objective);
    objectiveAlarm->SetActive(CallsForHelp(objective));
    wave->object.Parent()->SetActive(objective || wave->object.IsActiveSelf() || task->object.IsActiveSelf());
}
