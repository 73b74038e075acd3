#include "game/editor/pages/Refusal.h"

#include "game/command_ui/menu/ContextualUIController.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/sound/SoundManager.h"

void SayNo(const std::string& reason) {
    SoundManager::instance->NotValid();
    ContextualUIController::instance->ShowBanner(LocalizationManager::GetText(reason), true);
}
