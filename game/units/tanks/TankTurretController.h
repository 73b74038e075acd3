#pragma once

#include "engine/objects/SceneObject.h"

class ControllableAbility;
class TalvecAISystem;
class TurretAim;
class TurretEffectsController;

/// Keeps a tank's gun on its target and fires it in bursts. Dug in, it lobs shells at what is far, or at a
/// place that it has been given. Every peer runs its own.
class TankTurretController : public Component {
public:
    static void Describe(ClassOf<TankTurretController>& it);

    // Set by the template.
    /// Of a direct shot, and the seconds between two.
    int damage = 50;
    float fireFrequency = 1.5f;
    /// Seconds between two decisions to fire: on the move, and dug in.
    float detectionFrequency = 1, siegeDetectionFrequency = 5;
    float fireRange = 40;
    bool isProjectileExplosive = false;

    bool isFiring = false, obstructed = false;
    bool barrageMode = false;

    // On this peer; `ControllableActor` has the orders.
    /// Shells that place until it is told to stop.
    void BarrageMode(Vector3 point);
    void StopBarrageMode();

    /// Where the barrel points: at the target, or up along the arc of a shell.
    Vector3 GetTargetPosition() const;

private:
    void OnFirstFrame() override;
    void OnFrame() override;
    void OnLateFrame() override;

    Vector3 Goal() const;
    bool Lobs() const;
    bool IsLineBlocked() const;
    void Decide();
    void Shoot();
    void StopShooting();
    void FireParabolic();
    void Recoil();
    void NetworkRunningBarrage(Vector3 point);

    Ref<TalvecAISystem> talvecComponent;
    Ref<TurretEffectsController> turretController;
    Ref<TurretAim> turret;
    Ref<ControllableAbility> tankAbility;
    Vector3 barrageTarget;
    float counter = 0, barrageTimer = 5;
    /// How the gun stands in the turret, and how far it is behind that, in metres of the model.
    Vector3 gunRest;
    float gunBack = 0;
};
