#pragma once

#include "engine/objects/SceneObject.h"
#include "engine/sound/Sound.h"

class Collider;
class RammingBody;
class TalvecAISystem;

/// Lets an alien curl up and roll at a target that is beyond its range; nothing hurts it meanwhile. The
/// master decides each roll; all copies make it.
class EnemyRollController : public Component {
public:
    static void Describe(ClassOf<EnemyRollController>& it);

    // Set by the template.
    float rollForce = 100;
    int jumpDamage = 20;
    /// Seconds between two rolls.
    float rollCooldown = 3;
    Sound rollSound;
    /// The walking body, and the ball.
    Ref<Collider> boxCollider, sphereCollider;

    bool isRolling = false, isInvulnerable = false;

    /// As the master, for all; nothing happens where there is no room for it.
    void Roll(Vector3 direction, float force);
    void PlayRollSound();
    void StopRollSound();

private:
    void OnCreated() override;
    void OnFrame() override;

    bool HasRoom(Vector3 direction) const;
    void RollNetworked(Vector3 direction, float force);
    void Land();
    void Curl(bool isBall);

    Ref<TalvecAISystem> myTalvecAI;
    Ref<RammingBody> body;
    float rollCooldownTimer = 0;
};
