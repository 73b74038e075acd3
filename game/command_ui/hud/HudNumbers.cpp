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

/// Of several that have one name, such as a side's gates, the weakest.
std::vector<Ref<ZelvorActor>> WeakestOfEachName(const std::vector<Ref<ZelvorActor>>& actors) {
    std::vector<Ref<ZelvorActor>> weakest;
    for (const Ref<ZelvorActor>& actor : actors) {
        const auto same = std::ranges::find_if(
            weakest, [&](const Ref<ZelvorActor>& other) { return other->actorName == actor->actorName; });
        if (same == weakest.end())
            weakest.push_back(actor);
        else if (actor->HealthShare() < (*same)->HealthShare())
            *same = actor;
    }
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
    it.Field("guarded", &HudNumbers::guarded);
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
    ShowGuarded(guarded);
    ShowAlarm(guarded);
    progress->object.Parent()->SetActive(!guarded.empty() || progress->object.IsActiveSelf() ||
                                         task->object.IsActiveSelf());
}

void HudNumbers::ShowGuarded(const std::vector<Ref<ZelvorActor>>& actors) const {
    const std::vector<Ref<ZelvorActor>> shown = WeakestOfEachName(actors);
    for (std::size_t i = 0; i < guarded.size(); ++i) {
        guarded[i]->SetActive(i < shown.size());
        if (i >= shown.size())
            continue;
        guarded[i]->FindChild("Name")->Get<Text>()->SetText(NameOfGuarded(*shown[i]));
        ShowHealthOn(*guarded[i]->FindChild("Bar")->Get<Bar>(), *shown[i]);
    }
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
