#pragma once

#include "engine/objects/SceneObject.h"

class Text;

/// The standings at a glance, where players fight each other: this player's numbers and rank, within the team
/// where there are teams, and the totals of both sides.
class QuickScoreController : public Component {
public:
    static void Describe(ClassOf<QuickScoreController>& it);

    // Set by the template.
    Ref<Text> kills, deaths, score, position;
    Ref<Text> teamPoints, rivalPoints, lblTeamAPoints, lblTeamBPoints;
    /// Hidden where each is on their own.
    Ref<SceneObject> teamData, rivalData;

private:
    void OnEnabled() override { infoTimer = 0; }
    void OnFrame() override;

    void GetInfo() const;

    float infoTimer = 0;
};
