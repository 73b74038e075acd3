#pragma once

#include "engine/objects/Component.h"

/// Lets the switch on its object say whether others may join the missions that the player starts. The choice
/// is kept; at first it is on for experienced players.
class OthersMayJoin : public Component {
public:
    static void Describe(ClassOf<OthersMayJoin>&) {}

private:
    void OnEnabled() override;
    void OnFirstFrame() override;
};
