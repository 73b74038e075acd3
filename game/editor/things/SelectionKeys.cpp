#include "game/editor/things/SelectionKeys.h"

#include "engine/input/Input.h"
#include "game/editor/Deeds.h"
#include "game/editor/things/EditorActor.h"
#include "game/editor/things/EditorSelection.h"

bool SelectionKeys::IsUndoPressed() {
    return input->Get(Key::Z).wentDown &&
           (input->Get(Key::LeftControl).isHeld || input->Get(Key::RightControl).isHeld);
}

void SelectionKeys::OnFrame() {
    const Ref<EditorActor> thing = EditorSelection::instance->Last();
    if (IsUndoPressed() && !(thing && thing->IsCarried()))
        Deeds::instance->TakeBackLast();
    else if (thing && (input->Get(Key::Y).wentDown || input->Get(Key::Delete).wentDown))
        thing->Group().Delete();
}
