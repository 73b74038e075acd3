/*
 * Shows the line exactly while the player is a giant, checked each late frame.
 */
#include "game/command_ui/hud/GiantHint.h"

#include "game/player/ZelvorPlayerController.h"

void GiantHint::OnLateFrame() {
    line->SetActive(ZelvorPlayerController::instance->IsGiant());
}
