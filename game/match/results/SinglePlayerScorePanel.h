#pragma once

#include "engine/objects/SceneObject.h"

class Text;

/// The figures of a match that was played alone, on the five pages of the `Tabs` beside it.
class SinglePlayerScorePanel : public Component {
public:
    static void Describe(ClassOf<SinglePlayerScorePanel>& it);

    // Set by the template, a page a line.
    Ref<Text> combatTxt, armyTxt, resourcesTxt, technologyTxt, totalScoreTxt;
    Ref<Text> combatScoreTxt, combatKillsTxt, combatDeathsTxt;
    Ref<Text> builtStructuresTxt, spawnedUnitsTxt;
    Ref<Text> gatheredMineralsTxt;
    Ref<Text> upgradesTxt, repairedTxt, recycledTxt;

    /// Fills all pages, once.
    void SetPlayerInfo();
};
