#pragma once

#include "engine/objects/Component.h"

/// What the keyboard does on the table: Y and Delete end the things that are selected. Control and Z take the
/// last of the `Deeds` back, whatever is selected or in hand; with Shift, or with Y, it is done again.
class SelectionKeys : public Component {
public:
    static void Describe(ClassOf<SelectionKeys>&) {}

    static bool IsUndoPressed();
    /// Not while a question or the panel for publishing is open: who begins to type there means no thing.
    static bool MayDelete();

private:
    static bool IsRedoPressed();

    void OnFrame() override;
};
