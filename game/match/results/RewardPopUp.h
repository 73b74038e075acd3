#pragma once

#include <string>

#include "engine/objects/SceneObject.h"

class Text;

/// A dialog that tells of one reward, below a `RewardQueue`.
class RewardPopUp : public Component {
public:
    static void Describe(ClassOf<RewardPopUp>& it);

    /// With the reward's sign.
    Ref<Text> rewardText;

    /// Shown as it stands.
    void SetRewardText(const std::string& text);
    void SetRewardImage(const std::string& icon);
    /// It takes no answer in its first moments: whoever still fires would give it unread.
    void Open();
    /// Makes way for the next.
    void Dismiss();

private:
    void TakeAnswers();
};
