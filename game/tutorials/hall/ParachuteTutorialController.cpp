/*
 * When the crate on the same object dies, its listed rewards are created in a row beside it, each
 * with its own loot.
 */
#include "game/tutorials/hall/ParachuteTutorialController.h"

#include "engine/network/Network.h"
#include "game/actors/rewards/DropshipParachute.h"

void ParachuteTutorialController::Describe(ClassOf<ParachuteTutorialController>& it) {
    it.Field("rewards", &ParachuteTutorialController::rewards);
}

void ParachuteTutorialController::OnFirstFrame() {
    object.Get<DropshipParachute>()->DeathEvent.Add(*this, &ParachuteTutorialController::SpawnReward);
}

void ParachuteTutorialController::SpawnReward() {
    constexpr float Apart = 1.8f, Height = 1.2f;
    // The master alone creates them, so that a death heard on several machines leaves one set.
    if (!network->Room().IsMaster())
        return;
    const DropshipParachute& crate = *object.Get<DropshipParachute>();
    // Steps through -1, 1, 3, so two rewards lie at -1.8 and 1.8 and a third at 5.4.
    float side = -1;
    for (const std::string& reward : rewards) {
        Loot loot = Loot::FromText(reward);
        loot.opener = crate.KilledById;
        network->Create(crate.reward->Name(),
                        transform.PointToWorld(Vector3::Right * (Apart * side)) + Vector3::Up * Height, {},
                        OwnedBy::Room, loot.ToData());
        side += 2;
    }
}
