#pragma once

#include <string>

#include "engine/objects/SceneObject.h"
#include "game/foundation/tables/TechUpgradesConfiguration.h"

class Text;

/// A dialog that explains what can be earned, or a technology. Amounts and the avatar's name are shown as
/// they are; `rewardTxt` is the key of a text, and an empty icon leaves the last one.
class RewardsInfoController : public Component {
public:
    static void Describe(ClassOf<RewardsInfoController>& it);

    // ---- Set by the template

    Ref<Text> titleTxt, infoTxt;
    /// Large, with the reward's sign.
    Ref<Text> centeredInfoTxt;
    /// What has to be achieved first.
    Ref<Text> achievementTxt;

    void SetResearchInfo(const TechUpgradesConfiguration::UpgradesData& thisUpgrade);
    void SetMineralRewardInfo(const std::string& minerals, const std::string& rewardTxt,
                              const std::string& icon);
    void SetAvatarRewardInfo(const std::string& avatar, const std::string& rewardTxt,
                             const std::string& icon);
    void SetExperienceRewardInfo(const std::string& experience, const std::string& rewardTxt,
                                 const std::string& icon);
    void SetResearchPointsRewardInfo(const std::string& points, const std::string& rewardTxt,
                                     const std::string& icon);

private:
    void Show(const std::string& title, const std::string& centred, const std::string& rewardTxt,
              const std::string& icon);
};
