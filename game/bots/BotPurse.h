#pragma once

#include <string>
#include <vector>

#include "engine/objects/SceneObject.h"

/// A bot's minerals, and the units that it buys with them. The master keeps the books, and tells the others.
class BotPurse : public Component {
public:
    static void Describe(ClassOf<BotPurse>& it);

    // ---- Set by the template

    /// Rows of the structures table; a map may forbid some.
    std::vector<std::string> possibleSpawnUnits;
    /// Of all bots together, so many live at most.
    int maxStructuresToCreate = 15;
    /// Seconds from one try to the next.
    float minCreateStructuresTimer = 30, maxCreateStructuresTimer = 40;

    float botCurrentResources = 0;

    /// As the master. Nothing happens when it can't pay, or may not have this unit or any more.
    void SpawnNewUnit(const std::string& structure);
    bool MayBuy(const std::string& structure) const;

private:
    void OnFirstFrame() override;
    void OnFrame() override;

    float SecondsToNextUnit() const;
    void Earn();
    void SetBotResources(float resources, float given);
    void SpawnUnitNetwork(int viewId, int teamId, int ownerId);

    float resourcesGiven = 0;
    float updateResourcesTimer = 0, currentStructuresTimer = 0;
};
