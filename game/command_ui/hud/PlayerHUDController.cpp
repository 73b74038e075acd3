#include "game/command_ui/hud/PlayerHUDController.h"

// TODO
void PlayerHUDController::Describe(ClassOf<PlayerHUDController>&) {}
void PlayerHUDController::ShowDamage(Vector3) {}
void PlayerHUDController::ShowPlayerFrozen() {}
void PlayerHUDController::ShowPlayerDied() {}
void PlayerHUDController::ShowPlayerDiedWithOutRespawns() {}
void PlayerHUDController::ShowScore() {}
void PlayerHUDController::ShowRespawned() {}
void PlayerHUDController::ResetHUD() {}
void PlayerHUDController::ResetPlayerDiedDelayed() {}
void PlayerHUDController::ConfigureLowPass(float) {}
void PlayerHUDController::ShowMic(bool) {}
void PlayerHUDController::OnFirstFrame() {}
void PlayerHUDController::OnFrame() {}
void PlayerHUDController::OnDestroyed() {}
