/*
 * Refreshes the view's numbers in every late frame, in two parts. The first needs only the local
 * character and shows the health of the body or of the vehicle around it. The second needs the
 * match's controller, and without one its labels stay as they were. Order matters there, since the
 * timer's name and the panel around the progress depend on whether labels filled just before are
 * active.
 */
#include "game/command_ui/hud/HudNumbers.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/Game.h"
#include "engine/panels/Bar.h"
#include "engine/panels/Box.h"
#include "engine/panels/Text.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/visuals/Floating.h"
#include "game/command_ui/hud/Guarded.h"
#include "game/command_ui/hud/MainObjectiveAttackAlert.h"
#include "game/command_ui/hud/MatchNews.h"
#include "game/command_ui/hud/ScoreLine.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/match/GameControllerBase.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/vehicles/CockpitPanel.h"

namespace {

// An empty text is how callers hide a label. OnLateFrame reads the active state set here for the
// timer, the progress and the task.
void ShowUnlessEmpty(Text& label, const std::string& text) {
    label.object.SetActive(!text.empty());
    label.SetText(text);
}

/// What this player rides; may be none.
Ref<ZelvorActor> HullAround() {
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    return rig && rig->isOnVehicle && rig->currentVehicle ? ZelvorActor::Of(rig->currentVehicle) : nullptr;
}

}  // namespace

void HudNumbers::Describe(ClassOf<HudNumbers>& it) {
    it.Field("health", &HudNumbers::health);
    it.Field("minerals", &HudNumbers::minerals);
    it.Field("lives", &HudNumbers::lives);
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
        // As in the cabin, whose panels a mouse player sees only on looking down.
        constexpr float FailingHull = 0.2f;
        // While riding, body is the hull, so the number and the bar below both tell the vehicle's
        // health and not the player's.
        const Ref<ZelvorActor> hull = HullAround(), body = hull ? hull : Ref<ZelvorActor>(character);
        // A hull's share of exactly 0.2 already replaces the number with the call to eject.
        // Without a hull the number stays however low it gets, and health below zero reads as 0.
        health->SetText(hull && hull->HealthShare() <= FailingHull
                            ? LocalizationManager::GetText("Eject")
                            : LocalizationManager::GetNumber(std::max(body->CurrentHealth, 0)));
        health->SetIcon(hull ? "defend" : "health");
        ShowHealthOn(*healthBar, *body);
        // Ahead lie the upper ends of the cabin's panels. The hand menu would cover what is so high.
        constexpr float AbovePanels = 490;
        Box& vitals = *healthBar->object.Parent()->Get<Box>();
        const bool rises =
            hull && AppSettings::instance->FPSMode && !ZelvorPlayerController::instance->contextualUIOpen;
        const float height = rises ? AbovePanels : 0;
        // The offset is set only in frames where the height changes, such as on boarding or when
        // the menu opens.
        if (vitals.Offset().y != height)
            vitals.SetOffset({0, height});
        vitals.object.SetActive(!CockpitPanel::IsRead());
    }
    if (frameRate->object.IsActive())
        frameRate->SetText(std::to_string(Game::Current()->clock.FrameRate()) + " fps");

    const Ref<GameControllerBase> hub = GameControllerBase::instance;
    if (!hub)
        return;
    minerals->SetText(MineralsText(*hub));
    ShowUnlessEmpty(*lives, ScoreLine::TellsLives() ? "" : LivesText(*hub));
    const bool isWaiting = AppSettings::instance->gameState == GameState::WaitingToStart;
    ShowUnlessEmpty(*timer, isWaiting ? "" : HudTimer(*hub));
    // Must follow the line of the timer, whose label it asks. IsActiveSelf looks at the label's
    // own switch.
    ShowUnlessEmpty(*timerName, timer->object.IsActiveSelf() ? HudTimerName(*hub) : "");

    // The stage has the first claim on the progress label, then the waves, then the room. If a
    // stage takes it, the waves move to the threat label, unless nests are named there. With a
    // stage, waves and nests all at once, the waves aren't shown.
    const std::string stage = StageLine(), waves = WaveLine(*hub), nests = NestsLine(*hub);
    const std::string count = stage.empty() ? waves : stage;
    ShowUnlessEmpty(*progress, count.empty() ? RoomLine() : count);
    ShowUnlessEmpty(*task, TaskLine(*hub));
    ShowUnlessEmpty(*threat, !nests.empty() || stage.empty() ? nests : waves);
    const std::vector<Ref<ZelvorActor>> guarded = GuardedActors();
    ShowAlarm(guarded);
    // Comes after the labels are filled, because it reads their state. The panel stays while
    // anything is guarded, even if both labels are empty.
    progress->object.Parent()->SetActive(!guarded.empty() || progress->object.IsActiveSelf() ||
                                         task->object.IsActiveSelf());
}

void HudNumbers::ShowAlarm(const std::vector<Ref<ZelvorActor>>& actors) const {
    // Of several, the one that is about to fall.
    Ref<ZelvorActor> attacked;
    // Only actors that call for help compete. If two at 0.7 and 0.3 do, the one at 0.3 wins, even
    // when a third at 0.1 is left alone.
    for (const Ref<ZelvorActor>& actor : actors)
        if (MainObjectiveAttackAlert::CallsForHelp(actor->object) &&
            (!attacked || actor->HealthShare() < attacked->HealthShare()))
            attacked = actor;
    objectiveAlarm->SetActive(bool(attacked));
    // A bearing of 0 turns the arrow by 90 and a bearing of 90 leaves it unturned. With no viewer
    // or nobody attacked, the arrow keeps its last turn.
    if (const Ref<SceneObject> viewer = Viewer(); viewer && attacked)
        alarmArrow->transform.SetLocalRotation(
            Quaternion::Euler(0, 0, 90 - BearingOf(attacked->transform.Position(), viewer->transform)));
}
