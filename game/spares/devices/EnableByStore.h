#pragma once

#include "game/foundation/settings/BuildSettings.h"
#include "game/spares/devices/ObjectSwitch.h"

/// Switches objects in the build for one store. Kept for a build that one store alone sells.
class EnableByStore : public ObjectSwitch {
public:
    static void Describe(ClassOf<EnableByStore>& it);

    BuildSettings::Store ifStore = BuildSettings::Store::Steam;

private:
    void OnFirstFrame() override;
};
