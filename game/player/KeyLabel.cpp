/*
 * Takes the text's first wording as the key's name, then writes that key's label over it each
 * frame.
 */
#include "game/player/KeyLabel.h"

#include "engine/input/Input.h"
#include "engine/panels/Text.h"

void KeyLabel::OnCreated() {
    key = object.Get<Text>()->Get();
}

void KeyLabel::OnLateFrame() {
    object.Get<Text>()->SetText(input->layout.LabelsIn(key));
}
