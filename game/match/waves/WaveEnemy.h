#pragma once

#include "engine/objects/SceneObject.h"

/// Lets a unit be an enemy of the waves. Its orders are a buffered call of its own view, so whoever joins
/// while it lives has them too, whatever has become of the master who gave them.
class WaveEnemy : public Component {
public:
    static void Describe(ClassOf<WaveEnemy>& it);

    /// As the master: on every peer it joins the aliens and the director's `aliveEnemies`, and sets out.
    void Enlist(Vector3 destination, bool run, float hpBonus, float damageBonus, bool delayWalking);
    bool IsEnlisted() const { return isEnlisted; }

private:
    void InitEnemyAI(Vector3 destination, bool run, float hpBonus, float damageBonus, bool delayWalking);

    bool isEnlisted = false;
};
