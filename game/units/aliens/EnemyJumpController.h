#pragma once

#include "engine/objects/SceneObject.h"
#include "engine/sound/Sound.h"

class RammingBody;
class TalvecAISystem;

/// Lets an alien leap the last stretch at its target. The master decides each leap; all copies make it.
class EnemyJumpController : public Component {
public:
    static void Describe(ClassOf<EnemyJumpController>& it);

    // Set by the template.
    /// The impulse of its longest leap.
    float jumpForce = 100;
    int jumpDamage = 20;
    /// It leaps so many times further ahead than up. At units and structures that is divided by the second.
    float jumpHeightDivider = 8, talvecEnemiesJumpHeightFit = 3;
    float minDistance = 10, maxDistance = 20;
    /// Seconds on the ground between two leaps.
    float jumpCooldown = 0;
    Sound jumpSound;

    bool isJumping = false;

    /// As the master, for all.
    void JumpBase(Vector3 direction, float force);
    /// It is on the ground, and neither land nor shield is in the way.
    bool CanJump(Vector3 direction) const;
    /// As the master: a leap to any side.
    void Evade();
    void PlayJumpSound();

private:
    void OnCreated() override;
    void OnFrame() override;

    void JumpAtTarget();
    void Jump(Vector3 direction, float force);
    void WatchFlight();
    void Land(Vector3 point, float within);

    Ref<TalvecAISystem> myTalvecAI;
    Ref<RammingBody> body;
    float timeGround = 0;
};
