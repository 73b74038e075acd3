#pragma once

#include "engine/panels/Picture.h"
#include "engine/panels/Text.h"
#include "game/foundation/settings/MatchSettings.h"

class LeaderBoardUIController;
class RewardsInfoController;

/// Tells of the chosen mission.
class MissionDescriptionPanelController : public Component {
public:
    static void Describe(ClassOf<MissionDescriptionPanelController>& it);

    Ref<Picture> picture;
    Ref<Text> txtTitle, txtSubtitle, txtMissionDesc;
    /// What the first win brings for research; hidden after that.
    Ref<Text> reward;
    /// Explains that, for whoever presses it.
    Ref<RewardsInfoController> rewardInfo;

    /// The best one of the mission.
    Ref<LeaderBoardUIController> score;

    void SetMissionDesc(const MatchSettings::LevelsData& level);
    void ExplainReward();
};
