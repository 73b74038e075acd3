#pragma once

#include "engine/panels/Button.h"
#include "engine/panels/Text.h"

/// The bonus for every third mission of the galaxy, which waits on the page until the player takes it. It is
/// larger the harder they were.
class GalaxyRewardsUIController : public Component {
public:
    static void Describe(ClassOf<GalaxyRewardsUIController>& it);

    // Set by the template.
    Ref<Text> txtRewardValue;
    Ref<Button> take;

    /// It is there once three are won.
    void SetRewardState();
    void ObtainReward();

private:
    void OnCreated() override;
};
