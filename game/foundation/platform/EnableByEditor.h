#pragma once

#include "game/foundation/platform/ObjectSwitch.h"

/// Switches objects in the world editor. Kept for levels that the editor opens too.
class EnableByEditor : public ObjectSwitch {
public:
    static void Describe(ClassOf<EnableByEditor>& it);

private:
    void OnCreated() override;
};
