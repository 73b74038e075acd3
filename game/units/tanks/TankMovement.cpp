/*
 * Turns the hull towards the velocity that the path agent wants, and lets the tank creep until its
 * nose is less than 30 degrees off. OnCreated has to keep the template's speeds, because OnFrame
 * overwrites those of the unit.
 */
#include "game/units/tanks/TankMovement.h"

#include <algorithm>

#include "engine/paths/Agent.h"
#include "game/units/TalvecAISystem.h"

void TankMovement::OnCreated() {
    talvecComponent = object.Get<TalvecAISystem>();
    runSpeed = talvecComponent->RunSpeed;
    walkSpeed = talvecComponent->WalkSpeed;
    talvecComponent->rotationEnabled = false;
}

void TankMovement::OnFrame() {
    constexpr float OffTheNose = 30, Creeping = 0.1f;
    TalvecAISystem& tank = *talvecComponent;
    if (tank.IsDead || tank.isPosessed)
        return;
    if (!movementEnabled) {
        tank.RunSpeed = tank.WalkSpeed = 0;
        return;
    }
    const Vector3 wanted = tank.m_NavMeshAgent->DesiredVelocity().Flat();
    const float angle =
        wanted.Length() > Creeping / 2 ? SignedAngle(transform.Forward(), wanted, Vector3::Up) : 0;
    const bool turnsFirst = std::abs(angle) >= OffTheNose;
    tank.RunSpeed = turnsFirst ? Creeping : runSpeed;
    tank.WalkSpeed = turnsFirst ? Creeping : walkSpeed;

    // The further off, the faster: with 90 degrees to go and an angularSpeed of 30, a frame of
    // 0.02 s turns it by at most 1.5.
    const float most = (std::abs(angle) / 2 + tank.m_NavMeshAgent->angularSpeed) * FrameTime();
    if (angle != 0)
        transform.TurnInWorld(std::clamp(angle, -most, most), Vector3::Up);
}
