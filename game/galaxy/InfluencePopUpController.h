#pragma once

#include "engine/panels/Bar.h"
#include "engine/panels/Text.h"

/// Tells after a win what it has done for its planet: the bar grows, and then it is said whether the planet
/// is ours. How far it grows is the service's word, if that comes in time, and else reckoned here. On a
/// `RewardPopUp`.
class InfluencePopUpController : public Component {
public:
    static void Describe(ClassOf<InfluencePopUpController>& it);

    // ---- Set by the template

    Ref<Text> planetName, totalInfluence, result;
    Ref<Bar> keltarInfluence;
    /// Of the whole bar, in a second.
    float fillSpeed = 0.5f;

    /// What all players of the match have earned.
    void Prepare(int earned);
    /// The service has refused the match.
    void TakeBack();

private:
    void OnEnabled() override;
    void OnFrame() override;
    void Grow();
    void HearOfWar();
    void ShowResult();

    float currentShare = 0, targetShare = 0;
    bool isGrowing = false;
    /// The key of what is said in the end.
    std::string outcome;
};
