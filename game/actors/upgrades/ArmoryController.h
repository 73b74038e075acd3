#pragma once

#include "engine/time/Routine.h"
#include "game/actors/ZelvorStructure.h"
#include "game/foundation/tables/ArmoryUpgradesConfiguration.h"

/// The structure at which players research. Each player researches alone, one thing at a time, and the others
/// see nothing of it.
class ArmoryController : public ZelvorStructure {
public:
    static void Describe(ClassOf<ArmoryController>& it);

    using UpgradesData = ArmoryUpgradesConfiguration::UpgradesData;

    // Set by the template.
    /// Turns during research.
    Ref<SceneObject> antenna;
    /// Where a researched grenade appears.
    Ref<SceneObject> spawnTransform;
    /// A part for guns lies there for whoever takes it, and then the next: one for each player. It is a
    /// template.
    Ref<SceneObject> rack, gunPart;

    bool researching = false;
    /// Whole seconds that are done, and that it takes.
    int progress = 0, researchCost = 0;
    /// For the panel, in the player's language.
    std::string currentResearch;
    UpgradesData currentUpgrade;

    /// What its panel shows, in the table's order: of each chain the level that is next, or the last.
    static std::vector<UpgradesData> ListedResearch();
    /// Whether its button can be pressed.
    bool MayResearch(const UpgradesData& upgrade) const;
    /// Pays and starts. False, and nothing is paid, when it may not be or minerals lack.
    bool BuyResearch(const UpgradesData& upgrade);
    /// Without paying.
    void StartResearch(const UpgradesData& upgrade);

private:
    void OnFrame() override;

    Routine RunResearch();
    void Complete();
    void FillRack();

    /// On the way between two bases, as extractors do.
    bool rests = false;
    Ref<SceneObject> laidOut;
    std::size_t partsLaidOut = 0;
};
