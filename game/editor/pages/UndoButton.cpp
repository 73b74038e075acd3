/*
 * One flag picks both what a press does and what is asked in each frame, so the button is usable
 * just when its own direction has something.
 */
#include "game/editor/pages/UndoButton.h"

#include "engine/objects/SceneObject.h"
#include "engine/panels/Button.h"
#include "game/editor/draft/Deeds.h"

void UndoButton::OnCreated() {
    object.Get<Button>()->Pressed.Add(
        *this, [this] { again ? Deeds::instance->DoAgain() : Deeds::instance->TakeBackLast(); });
}

void UndoButton::OnFrame() {
    object.Get<Button>()->SetUsable(again ? Deeds::instance->HasUndone() : Deeds::instance->HasAny());
}
