/*
 * Plays the sound of a refusal and shows a banner, or ends the hint when a typed number was taken
 * as it is.
 */
#include "game/editor/pages/Refusal.h"

#include <cmath>

#include "game/command_ui/menu/ContextualUIController.h"
#include "game/foundation/language/Filled.h"
#include "game/foundation/sound/SoundManager.h"

namespace {

void Refuse(const std::string& why) {
    SoundManager::instance->NotValid();
    ContextualUIController::instance->ShowBanner(why, true);
}

}  // namespace

void SayNo(const std::string& reason, const std::string& part) {
    Refuse(Filled(reason, part));
}

void SayIfOther(std::optional<float> typed, float now, const std::string& shown, const std::string& allowed) {
    // Relative to the number now: at 50, up to 0.05 off counts as taken; at 0 only 0 does.
    constexpr float Share = 0.001f;
    const bool isTaken = typed && std::abs(*typed - now) <= Share * std::abs(now);
    // The end of the scene ends the typing, too.
    if (!ContextualUIController::instance)
        return;
    if (isTaken)
        return ContextualUIController::instance->EndHint();
    // 2.4 typed with 2 now was rounded; 12 typed with 10 now is another number, so that banner
    // names the range, too.
    const bool isRounded = typed && std::round(*typed) == now;
    Refuse(isRounded ? Filled("RoundedNumber", shown)
                     : Replaced(Filled("OtherNumber", shown), "{1}", allowed));
}
