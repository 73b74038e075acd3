#pragma once

#include <string>
#include <vector>

#include "engine/panels/Bar.h"
#include "engine/panels/Text.h"

/// Shows how much of the campaign is won; once all of it is, how hard that was.
class CampaignProgressController : public Component {
public:
    static void Describe(ClassOf<CampaignProgressController>& it);

    Ref<Text> progressTxt;
    Ref<Bar> progressSlider;

    void SetCampaignProgress() const;
    /// The share of all missions that are won. The first battle is one of them only for who has won it:
    /// nobody has to, and so the share never falls.
    static int PercentDone(bool hasWonFirstBattle, int won, int missions);
    /// The stars, from 1 to 4, that these wins are worth in a campaign of so many missions.
    static int CheckDifficulty(const std::vector<std::string>& completed, int count);

private:
    void OnFirstFrame() override { SetCampaignProgress(); }
};
