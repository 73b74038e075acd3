/*
 * Asks `Controls` anew in each late frame and writes the answer, with the hand before the name
 * where both hands have such a control.
 */
#include "game/player/ControlSign.h"

#include "engine/panels/Text.h"
#include "game/foundation/language/LocalizationManager.h"

void ControlSign::OnLateFrame() {
    const Controls::Control control = Controls::For(deed);
    const char* const side = control.hand == Side::Left ? "Left" : "Right";
    Text& text = *object.Get<Text>();
    text.SetIcon(control.icon);
    text.SetText(control.isPaired ? LocalizationManager::GetText(side) + " " + control.name : control.name);
}
