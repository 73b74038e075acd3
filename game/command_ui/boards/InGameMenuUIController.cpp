#include "game/command_ui/boards/InGameMenuUIController.h"

// TODO
void InGameMenuUIController::Describe(ClassOf<InGameMenuUIController>&) {}
void InGameMenuUIController::ActivateBotButtons() {}
void InGameMenuUIController::OnGameStarted() {}
void InGameMenuUIController::OnFirstFrame() {}
void InGameMenuUIController::OnFrame() {}
