#include "game/match/waves/MineralPool.h"

#include "engine/network/Network.h"
#include "game/multiplayer/replication/Properties.h"

void MineralPool::Describe(ClassOf<MineralPool>& it) {
    it.Field("resources", &MineralPool::resources);
    it.Field("sharedResources", &MineralPool::sharedResources);
}

void MineralPool::Earn(float seconds) {
    if (maxResources != 0 && resourcesGiven > maxResources)
        return;
    resources += seconds * resourcesXSecond;
    resourcesGiven += seconds * resourcesXSecond;
}

void MineralPool::PublishInTime(float seconds) {
    updateResourcesTimer -= seconds;
    if (updateResourcesTimer < 0)
        PublishResources();
}

void MineralPool::PublishResources() {
    updateResourcesTimer = 1;
    PlayerKeys::Resources.Write(network->Room().Me(), resources);
}
