#pragma once

#include "engine/objects/Component.h"

/// Makes the `Button` beside it take back the last of the `Deeds`. It is grey while there is none.
class UndoButton : public Component {
public:
    static void Describe(ClassOf<UndoButton>&) {}

private:
    void OnCreated() override;
    void OnFrame() override;
};
