#pragma once

#include "engine/objects/Component.h"

/// What the keyboard does to the things that are selected: Y and Delete end them, and Control and Z take the
/// last move back. Without such a move, Control and Z bring back what was deleted last, and pressed again
/// what was deleted before that.
class SelectionKeys : public Component {
public:
    static void Describe(ClassOf<SelectionKeys>&) {}

    static bool IsUndoPressed();

private:
    void OnFrame() override;
};
