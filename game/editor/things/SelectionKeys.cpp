#include "game/editor/things/SelectionKeys.h"

#include "engine/input/Input.h"
#include "game/editor/ground/GroundTool.h"
#include "game/editor/things/DeletedThings.h"
#include "game/editor/things/EditorActor.h"
#include "game/editor/things/EditorSelection.h"

bool SelectionKeys::IsUndoPressed() {
    return input->Get(Key::Z).wentDown &&
           (input->Get(Key::LeftControl).isHeld || input->Get(Key::RightControl).isHeld);
}

void SelectionKeys::OnFrame() {
    const Ref<EditorActor> thing = EditorSelection::instance->Last();
    // Whoever works on the ground means that.
    if (IsUndoPressed() && GroundTool::instance->IsResting() &&
        (!thing || (!thing->IsCarried() && !thing->CanTakeBack())))
        return DeletedThings::instance->BringBack();
    if (!thing)
        return;
    if (input->Get(Key::Y).wentDown || input->Get(Key::Delete).wentDown)
        thing->Group().Delete();
    else if (IsUndoPressed() && !thing->IsCarried())
        thing->TakeBack();
}
