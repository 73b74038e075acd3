/*
 * Keeps a developer panel up to date. Each frame decides first whether the panel is up, and only
 * then writes the frame rate, the `Overmind`'s state and the number of living enemies. Messages
 * take another way: `ShowDebugText` collects them and writes them at once, whether the panel is up
 * or not.
 */
#include "game/match/strategist/DebugCanvasController.h"

#include "engine/panels/Text.h"
#include "engine/text/NumberText.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/match/GameControllerBase.h"
#include "game/match/strategist/Overmind.h"

void DebugCanvasController::Describe(ClassOf<DebugCanvasController>& it) {
    it.Field("panel", &DebugCanvasController::panel);
    it.Field("txtFPS", &DebugCanvasController::txtFPS);
    it.Field("txtMessages", &DebugCanvasController::txtMessages);
    it.Field("txtOvermindState", &DebugCanvasController::txtOvermindState);
    it.Field("txtStrategyCounter", &DebugCanvasController::txtStrategyCounter);
    it.Field("txtTheatLevel", &DebugCanvasController::txtTheatLevel);
    it.Field("txtCyclesToAttack", &DebugCanvasController::txtCyclesToAttack);
    it.Field("txtMinerals", &DebugCanvasController::txtMinerals);
    it.Field("txtEnemies", &DebugCanvasController::txtEnemies);
}

void DebugCanvasController::OnCreated() {
    // The first one created stays the instance; a later one doesn't replace it while it is set.
    if (!instance)
        instance = *this;
}

void DebugCanvasController::OnFrame() {
    const AppSettings& settings = *AppSettings::instance;
    const ModeTraits& mode = ModeNow();
    // Decided anew each frame, so a change of god mode shows without further calls.
    panel->SetActive(settings.GodMode && (mode.isAgainstHive || mode.hasNestsOfStages));
    if (!panel->IsActiveSelf())
        return;
    txtFPS->SetPlainText(std::to_string(settings.FPSCounter()));
    // The panel can be up in a mode without the hive, so the mode is asked again here.
    if (mode.isAgainstHive && Overmind::instance)
        ShowOvermindState(*Overmind::instance);
    // Without a controller or a wave manager the text keeps what it last said.
    if (const Ref<GameControllerBase> hub = GameControllerBase::instance; hub && hub->waveManager)
        txtEnemies->SetPlainText("Enemies: " + std::to_string(hub->waveManager->aliveEnemies.size()));
}

void DebugCanvasController::ShowOvermindState(const Overmind& overmind) const {
    const int threat = overmind.currentThreatLevel;
    txtOvermindState->SetPlainText(std::string(NameOf(overmind.currentStrategy)));
    txtStrategyCounter->SetPlainText(Grouped(overmind.strategyTimer, 1));
    txtTheatLevel->SetPlainText("Threat Lvl:" + std::to_string(threat));
    // Green up to `Safe`, yellow at exactly `Exposed`, and red for the rest.
    txtTheatLevel->SetColour(threat <= Overmind::Safe      ? Colour{0, 1, 0}
                             : threat == Overmind::Exposed ? Colour{1, 0.9f, 0}
                                                           : Colour{1, 0, 0});
    txtCyclesToAttack->SetPlainText(Grouped(overmind.cyclesToNewAttack));
    txtMinerals->SetPlainText("Minerals: " + std::to_string(overmind.resources));
}

void DebugCanvasController::ShowDebugText(const std::string& message) {
    constexpr std::size_t Longest = 1024, Kept = 1020;
    // Cut before the new message goes in front, so that this one stays whole and the oldest are
    // lost at the end. The text may therefore exceed the limit until the next call: 1100
    // characters are shown, then cut to 1020.
    if (messages.size() > Longest)
        messages.resize(Kept);
    messages = message + "\n" + messages;
    txtMessages->SetPlainText(messages);
}
