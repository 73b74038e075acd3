#pragma once

#include "game/spares/devices/ObjectSwitch.h"

/// Switches objects where things of maps only stand to be seen, as in the editor. Kept for levels that the
/// editor opens too.
class EnableByEditor : public ObjectSwitch {
public:
    static void Describe(ClassOf<EnableByEditor>& it);

private:
    void OnCreated() override;
};
