#include "game/command_ui/hud/HudNumbers.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <vector>

#include "engine/Game.h"
#include "engine/panels/Bar.h"
#include "engine/panels/Text.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/visuals/Floating.h"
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
/// and it is one's own gates.
std::vector<Ref<ZelvorActor>> DefendedActors(const GameControllerBase& hub) {
    const GameType mode = AppSettings::instance->gameType;
    std::vector<Ref<ZelvorActor>> defended;
    if (mode == GameType::CaptureTheFlag || mode == GameType::Domination)
        std::ranges::copy_if(hub.warpGates, std::back_inserter(defended), [](const Ref<ZelvorActor>& gate) {
            return gate && !gate->IsDead && gate->IsOnLocalTeam();
        });
    else
        for (const Ref<SceneObject>& one : MainObjectiveAttackAlert::Defended())
            if (const Ref<ZelvorActor> actor = ZelvorActor::Of(one))
                defended.push_back(actor);
    std::erase_if(defended, [](const Ref<ZelvorActor>& actor) {
        return actor->isIndestructible || !actor->object.IsActive();
    });
    return defended;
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
    const std::vector<Ref<ZelvorActor>> defended = DefendedActors(*hub);
    objectiveBar->object.Parent()->SetActive(!defended.empty());
    if (!defended.empty())
        ShowHealthOn(*objectiveBar,
                     **std::ranges::min_element(
                         defended, {}, [](const Ref<ZelvorActor>& actor) { return actor->HealthShare(); }));
    ShowAlarm(defended);
    progress->object.Parent()->SetActive(!defended.empty() || progress->object.IsActiveSelf() ||
                                         task->object.IsActiveSelf());
}

void HudNumbers::ShowAlarm(const std::vector<Ref<ZelvorActor>>& defended) const {
    const auto attacked = std::ranges::find_if(defended, [](const Ref<ZelvorActor>& actor) {
        return MainObjectiveAttackAlert::CallsForHelp(actor->object);
    });
    objectiveAlarm->SetActive(attacked != defended.end());
    if (const Ref<SceneObject> viewer = Viewer(); viewer && attacked != defended.end())
        alarmArrow->transform.SetLocalRotation(
            Quaternion::Euler(0, 0, 90 - BearingOf((*attacked)->transform.Position(), viewer->transform)));
}
