#pragma once

#include "engine/panels/Button.h"
#include "engine/panels/Text.h"

/// The bonus for every third mission of the galaxy, as a dialog. It is larger the harder they were.
class GalaxyRewardsUIController : public Component {
public:
    static void Describe(ClassOf<GalaxyRewardsUIController>& it);

    // Set by the template.
    Ref<Text> txtRewardValue;
    Ref<Button> take;

    /// Opens once there are three.
    void Offer();
    void ObtainReward();

private:
    void OnCreated() override;
};
