#include "game/command_ui/hud/HudNumbers.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/Game.h"
#include "engine/panels/Bar.h"
#include "engine/panels/Text.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/visuals/Floating.h"
#include "game/command_ui/hud/Guarded.h"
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
    it.Field("objectiveAlarm", &HudNumbers::objectiveAlarm);
    it.Field("alarmArrow", &HudNumbers::alarmArrow);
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
    const std::string count = stage.empty() ? waves : stage;
    ShowUnlessEmpty(*progress, count.empty() ? RoomLine() : count);
    ShowUnlessEmpty(*task, TaskLine(*hub));
    ShowUnlessEmpty(*threat, !nests.empty() || stage.empty() ? nests : waves);
    const std::vector<Ref<ZelvorActor>> guarded = GuardedActors();
    ShowAlarm(guarded);
    progress->object.Parent()->SetActive(!guarded.empty() || progress->object.IsActiveSelf() ||
                                         task->object.IsActiveSelf());
}

void HudNumbers::ShowAlarm(const std::vector<Ref<ZelvorActor>>& actors) const {
    const auto attacked = std::ranges::find_if(actors, [](const Ref<ZelvorActor>& actor) {
        return MainObjectiveAttackAlert::CallsForHelp(actor->object);
    });
    objectiveAlarm->SetActive(attacked != actors.end());
    if (const Ref<SceneObject> viewer = Viewer(); viewer && attacked != actors.end())
        alarmArrow->transform.SetLocalRotation(
            Quaternion::Euler(0, 0, 90 - BearingOf((*attacked)->transform.Position(), viewer->transform)));
}
