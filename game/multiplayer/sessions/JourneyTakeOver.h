#pragma once

#include "engine/objects/Component.h"

/// Leaves nobody behind the loading screen when the master goes in the middle of a change of scene. Once the
/// players have set out, the new master takes them on to the room's level; before that they stay.
class JourneyTakeOver : public Component {
public:
    static void Describe(ClassOf<JourneyTakeOver>&) {}

private:
    void OnCreated() override;

    void OnMasterChanged();
};
