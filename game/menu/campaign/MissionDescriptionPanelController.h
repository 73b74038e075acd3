#pragma once

#include "engine/panels/Picture.h"
#include "engine/panels/Text.h"
#include "game/foundation/settings/MatchSettings.h"
#include "game/foundation/settings/PlayerReward.h"

class LeaderBoardUIController;
class RewardsInfoController;

/// Tells of the chosen mission.
class MissionDescriptionPanelController : public Component {
public:
    static void Describe(ClassOf<MissionDescriptionPanelController>& it);

    Ref<Picture> picture;
    Ref<Text> txtTitle, txtSubtitle, txtMissionDesc;
    /// What the next win brings for research.
    Ref<Text> reward;
    /// Explains that, for whoever presses it.
    Ref<RewardsInfoController> rewardInfo;

    /// The best one of the mission.
    Ref<LeaderBoardUIController> score;

    void SetMissionDesc(const MatchSettings::LevelsData& level);
    void ShowReward(const PlayerReward& promise);
    void ExplainReward();

    /// The first win of a level brings the most, and hard ones more than easy ones.
    static PlayerReward RewardOf(const MatchSettings::LevelsData& level,
                                 MatchSettings::Difficulty difficulty);
};
