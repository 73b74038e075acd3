/*
 * Turns the crate on its object into one that already lies landed, with its name and loot taken
 * from the creation data.
 */
#include "game/actors/placed/LootBoxNetworkInitializer.h"

#include "game/actors/rewards/DropshipParachute.h"

void LootBoxNetworkInitializer::OnNetworkCreated(const ValueList& data) {
    const std::string* name = data.empty() ? nullptr : std::get_if<std::string>(&data[0]);
    if (!name)
        return;
    object.SetName(*name);
    DropshipParachute& crate = *object.Get<DropshipParachute>();
    crate.landed = true;
    // With 0 the crate's own frame check never counts it as expired.
    crate.despawnTimer = 0;
    crate.predefinedRewards = SpawnParams(data);
}
