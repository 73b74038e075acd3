#pragma once

#include "engine/panels/Bar.h"
#include "engine/panels/Text.h"

/// Shows the player's rank, the way to the next, and what the player owns. Each of its parts may be left out.
class UserProfilePanelController : public Component {
public:
    static void Describe(ClassOf<UserProfilePanelController>& it);

    /// Sign and number.
    Ref<Text> emblem;
    /// Sign and name.
    Ref<Text> rankName;
    /// "1,200 / 2,400"
    Ref<Text> experience;
    Ref<Bar> progress;
    Ref<Text> minerals, researchPoints;

    void Refresh();

private:
    void OnFirstFrame() override;
};
