#include "game/command_ui/hud/InterComManager.h"

// TODO
void InterComManager::Describe(ClassOf<InterComManager>&) {}
void InterComManager::SetPosition() {}
void InterComManager::SetPlayerColor(Vector3) {}
void InterComManager::UpdateDominationCapturedBases() {}
void InterComManager::OnFrame() {}
