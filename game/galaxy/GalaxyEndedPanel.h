#pragma once

#include "engine/objects/Event.h"
#include "engine/panels/Button.h"
#include "engine/panels/Text.h"

/// Tells how the campaign has ended in which the player fought, hands out its reward, and leads to the next.
class GalaxyEndedPanel : public Component {
public:
    static void Describe(ClassOf<GalaxyEndedPanel>& it);

    /// The player's campaign is over, or another one is fought by now.
    static bool IsNeeded();

    // ---- Set by the template

    Ref<Text> title;
    /// Until the next campaign begins.
    Ref<Text> timeToNextCampaign;
    Ref<Button> claimRewardButton, joinNewCampaign;

    Event<> Joined;

    void Show();

private:
    void OnFirstFrame() override;
    void OnFrame() override;

    static bool CanClaim();
    void ClaimGalaxyReward();
};
