/*
 * Turns a gate's number, holder and danger into a letter, a shape and a colour. SetState may be
 * called every frame: it remembers what it showed last and touches the panel only when something
 * differs.
 */
#include "game/match/modes/panels/SupremacyIconController.h"

#include "engine/panels/Picture.h"
#include "engine/panels/Text.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/match/modes/objects/GateTeamVisualizer.h"

void SupremacyIconController::Describe(ClassOf<SupremacyIconController>& it) {
    it.Field("icon", &SupremacyIconController::icon);
    it.Field("border", &SupremacyIconController::border);
    it.Field("action", &SupremacyIconController::action);
}

SupremacyIconController::StatusLook SupremacyIconController::LookOf(Status status, bool isAttacked) {
    if (status == Status::Ally)
        return isAttacked ? StatusLook{"warning", "warning"} : StatusLook{"defend", "own"};
    // An attack changes the look of an own gate only; for the other two states the flag has no
    // effect.
    if (status == Status::Rival)
        return {"attack", "rival"};
    // What the players don't hold in Domination, the aliens do.
    const bool isOfAliens = !ModeNow().IsVersus();
    return isOfAliens ? StatusLook{"alien", "alien"} : StatusLook{"flag", "quiet"};
}

void SupremacyIconController::SetState(int gate, Status status, bool isAttacked) {
    const std::tuple state(gate, status, isAttacked);
    // Stores the new state and compares the old one in one go. At first nothing is stored, so the
    // first call always draws.
    if (std::exchange(shown, state) == state)
        return;
    const StatusLook look = LookOf(status, isAttacked);
    icon->SetText(GateTeamVisualizer::LetterOf(gate));
    icon->SetIcon(look.shape);
    icon->SetColour(look.colour);
    border->SetColour(look.colour);
    if (action)
        action->SetText(LocalizationManager::GetText(status == Status::Ally ? "Defend" : "Capture"));
}
