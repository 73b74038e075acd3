/*
 * Looks once a second whether a fully spawned wave has gone without any loss of health for too
 * long, and then kills those of its enemies that are marked for it. IsFought compares the summed
 * health of both sides with the last look, and IsWaveWaiting limits the count to a master whose
 * wave has nothing left to send.
 */
#include "game/match/waves/Stragglers.h"

#include <utility>

#include "engine/network/Network.h"
#include "game/actors/LivingActors.h"
#include "game/match/GameControllerBase.h"
#include "game/units/TalvecAISystem.h"

namespace {

constexpr float SecondsBetweenLooks = 1;

}  // namespace

void Stragglers::Describe(ClassOf<Stragglers>& it) {
    it.Field("patience", &Stragglers::patience);
}

void Stragglers::OnFirstFrame() {
    Repeat(SecondsBetweenLooks, SecondsBetweenLooks, &Stragglers::Look);
}

void Stragglers::Look() {
    // Called before the other test and on every look, because it also stores the new sums; if it
    // were skipped, a later look would compare with old ones.
    const bool isFought = IsFought();
    quietSeconds = isFought || !IsWaveWaiting() ? 0 : quietSeconds + SecondsBetweenLooks;
    if (quietSeconds < patience)
        return;
    // If some survive, they get the full patience again before the next attempt.
    quietSeconds = 0;
    // A copy, since deaths may change the manager's list during the loop.
    for (const Ref<ZelvorActor>& enemy : std::vector(GameControllerBase::instance->waveManager->aliveEnemies))
        if (enemy && !enemy->IsDead && enemy->talvecRef && enemy->talvecRef->ExplodeIfNotMoving &&
            !enemy->talvecRef->isMindControlled)
            enemy->talvecRef->Perish(DamageType::Bullet, 10);
}

bool Stragglers::IsWaveWaiting() {
    using enum WaveManager::Spawnstate;
    const WaveManager& director = *GameControllerBase::instance->waveManager;
    return network->Room().IsMaster() && GameControllerBase::IsRunning() && !director.externalSpawn &&
           (director.state == Spawning || director.state == WaveSpawnCompleted) &&
           director.enemiesLeftToSpawn == 0 && director.bossesLeftToSpawn == 0 &&
           !director.aliveEnemies.empty();
}

bool Stragglers::IsFought() {
    int aliens = 0, others = 0;
    for (const Ref<ZelvorActor>& actor : livingActors->All())
        (actor->teamId == ZelvorActor::AlienTeam ? aliens : others) += actor->CurrentHealth;
    // What is built or repaired adds to it.
    const bool haveAliensLost = std::exchange(healthOfAliens, aliens) > aliens;
    // Both sums are stored before the results are joined; a direct "or" could leave the second one
    // old.
    const bool haveOthersLost = std::exchange(healthOfOthers, others) > others;
    return haveAliensLost || haveOthersLost;
}
