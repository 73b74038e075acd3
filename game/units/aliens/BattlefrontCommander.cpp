/*
 * Answers the death of an alien by moving others that stood near the same line of fire to points
 * around the shooter. AlienDied works out those points once per reaction, then filters the living
 * actors near the dead one by team, gate and angle, and gives each that passes a random point. The
 * time of the last reaction is what spaces the reactions out.
 */
#include "game/units/aliens/BattlefrontCommander.h"

#include "engine/paths/Agent.h"
#include "game/actors/LivingActors.h"
#include "game/foundation/utilities/Dice.h"
#include "game/units/TalvecAISystem.h"

namespace {

/// Around the shooter, neither before nor behind.
std::vector<Vector3> FlanksOf(Vector3 shooter, Vector3 lineOfFire) {
    constexpr float Radius = 5;
    std::vector<Vector3> flanks;
    for (float degrees = 0; degrees < 360; degrees += 30) {
        const Vector3 offset = Quaternion::Euler(0, degrees, 0).Forward() * Radius;
        // Tests twelve points. With the line of fire at 0 degrees, those at 60, 90, 120, 240, 270
        // and 300 stay, and the six within 45 degrees of the line on either end drop out.
        if (Angle(offset, lineOfFire) > 45 && Angle(offset, -lineOfFire) > 45)
            flanks.push_back(shooter + offset);
    }
    return flanks;
}

bool IsBitingTheGate(TalvecAISystem& alien) {
    const Ref<ZelvorActor> target = alien.GetCurrentTargetActor();
    return alien.Attacking && target && target->actorNameId == ZelvorActor::ActorNameId::WarpGate;
}

}  // namespace

void BattlefrontCommander::OnCreated() {
    if (!instance)
        instance = *this;
    // Starting from now also holds back a reaction in the first second after creation.
    lastReaction = Game::Current()->clock.Now();
}

void BattlefrontCommander::AlienDied(TalvecAISystem& alien) {
    constexpr float Around = 30, SameLine = 35;
    const double now = Game::Current()->clock.Now();
    if (!alien.LastHitBy || now - lastReaction < 1)
        return;
    // Set before anybody is found to send, so a death with no ally nearby uses up the second too.
    lastReaction = now;

    const Vector3 shooter = alien.LastHitBy->transform.Position();
    const Vector3 lineOfFire = shooter - alien.transform.Position();
    const std::vector<Vector3> flanks = FlanksOf(shooter, lineOfFire);
    for (const Ref<ZelvorActor>& actor : livingActors->Within(alien.transform.Position(), Around)) {
        const Ref<TalvecAISystem> ally = actor->talvecRef;
        // Both vectors end at the shooter, so a small angle means that the two aliens were seen
        // from there in nearly the same direction.
        if (!ally || ally->teamId != ZelvorActor::AlienTeam || flanks.empty() || IsBitingTheGate(*ally) ||
            Angle(lineOfFire, shooter - ally->transform.Position()) >= SameLine)
            continue;
        const Vector3 flank = dice->Pick(flanks);
        // One that isn't fighting would walk there on this peer alone.
        if (ally->CurrentTarget && ally->m_NavMeshAgent->SetDestination(flank))
            ally->evade = true;
    }
}
