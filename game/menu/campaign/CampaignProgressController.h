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
    /// The first battle is one more step, and who has won a mission is past it.
    static int PercentDone(bool hasWonFirstBattle, int won, int missions);
    /// The stars, from 1 to 4, that these wins are worth in a campaign of so many missions.
    static int CheckDifficulty(const std::vector<std::string>& completed, int count);

private:
    void OnFirstFrame() override { SetCampaignProgress(); }
};
