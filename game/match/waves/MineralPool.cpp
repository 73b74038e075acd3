/*
 * Adds income to this player's minerals and copies the sum to the player's room property, at once
 * when it has fallen below the published value, otherwise when a timer of one second has run out.
 */
#include "game/match/waves/MineralPool.h"

#include "engine/network/Network.h"
#include "game/multiplayer/replication/Properties.h"

void MineralPool::Describe(ClassOf<MineralPool>& it) {
    it.Field("resources", &MineralPool::resources);
    it.Field("sharedResources", &MineralPool::sharedResources);
}

void MineralPool::Earn(float seconds) {
    // The limit is tested before paying, so the last payment may pass it: at a limit of 100 with
    // 99.5 given, one more second at rate 1 brings 100.5.
    if (maxResources != 0 && resourcesGiven > maxResources)
        return;
    resources += seconds * resourcesXSecond;
    resourcesGiven += seconds * resourcesXSecond;
}

void MineralPool::PublishInTime(float seconds) {
    updateResourcesTimer -= seconds;
    const float published = PlayerKeys::Resources.Of(network->Room().Me()).value_or(0);
    // Who leaves comes back with what was published last, so nothing is spent in silence.
    if (resources < published || (updateResourcesTimer < 0 && resources != published))
        PublishResources();
}

void MineralPool::PublishResources() {
    updateResourcesTimer = 1;
    PlayerKeys::Resources.Write(network->Room().Me(), resources);
}
