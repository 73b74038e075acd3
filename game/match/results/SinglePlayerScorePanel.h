#pragma once

#include "engine/objects/SceneObject.h"

class Bar;
class Text;

/// The figures of a match that was played alone, on the five pages of the `Tabs` beside it.
class SinglePlayerScorePanel : public Component {
public:
    static void Describe(ClassOf<SinglePlayerScorePanel>& it);

    // Set by the template, a page a line.
    Ref<Text> combatTxt, armyTxt, resourcesTxt, technologyTxt, totalScoreTxt;
    Ref<Text> combatScoreTxt, combatKillsTxt, combatDeathsTxt;
    Ref<Text> builtStructuresTxt, spawnedUnitsTxt;
    Ref<Text> gatheredMineralsTxt, mineralsCollectionRatioTxt;
    Ref<Text> upgradesTxt, repairedTxt, recycledTxt;
    /// A hidden bar, which is copied for each deposit; where there are ten or more, one stands for all.
    Ref<Bar> mineralSourcesIndicator;

    /// Fills all pages, once.
    void SetPlayerInfo();

private:
    void ShowMineralSources() const;
};
