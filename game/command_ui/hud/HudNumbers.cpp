#include "game/command_ui/hud/HudNumbers.h"

#include <algorithm>
#include <cmath>

#include "engine/Game.h"
#include "engine/panels/Bar.h"
#include "engine/panels/Text.h"
#include "engine/text/NumberText.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/command_ui/hud/MatchNews.h"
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
    it.Field("wave", &HudNumbers::wave);
    it.Field("objectiveBar", &HudNumbers::objectiveBar);
    it.Field("frameRate", &HudNumbers::frameRate);
}

void HudNumbers::OnLateFrame() {
    if (const Ref<ZelvorCharacter> character = ZelvorCharacter::Local()) {
        health->SetText(Grouped(std::max(character->CurrentHealth, 0)));
        ShowHealthOn(*healthBar, *character);
    }
    if (frameRate->object.IsActive())
        frameRate->SetText(std::to_string(Game::Current()->clock.FrameRate()) + " fps");

    const Ref<GameControllerBase> hub = GameControllerBase::instance;
    if (!hub)
        return;
    minerals->SetText(MineralsText(*hub));
    ShowUnlessEmpty(*timer, HudTimer(*hub));
    ShowUnlessEmpty(*wave, WaveLine(*hub));

    const Ref<ZelvorActor> objective = ZelvorActor::Of(hub->MainObjective);
    objectiveBar->object.Parent()->SetActive(bool(objective));
    if (objective)
        ShowHealthOn(*objectiveBar, *objective);
    wave->object.Parent()->SetActive(objective || wave->object.IsActiveSelf());
}
