#pragma once

#include "engine/objects/Component.h"

/// Makes the `Button` beside it take back the last of the `Deeds`, or do again what was taken back. It is
/// grey while there is none.
class UndoButton : public Component {
public:
    static void Describe(ClassOf<UndoButton>& it) { it.Field("again", &UndoButton::again); }

    bool again = false;

private:
    void OnCreated() override;
    void OnFrame() override;
};
