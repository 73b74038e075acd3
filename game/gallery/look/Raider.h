#pragma once

#include <vector>

#include "engine/effects/Between.h"
#include "engine/objects/SceneObject.h"
#include "engine/sound/Sound.h"
#include "engine/time/Routine.h"

/// An alien of the show: heads for a goal, attacks on the way and there, and is shot.
class Raider : public Component {
public:
    static void Describe(ClassOf<Raider>& it);

    // Set by the template; lengths grow with its scale.
    float speed = 3;
    float health = 10;
    /// Above the ground, for those that fly.
    float altitude = 0;
    Vector3 heart{0, 1, 0};
    float radius = 1;
    /// Seconds of walking from one attack to the next, and from the start of one to its blow.
    Between attackEvery{4, 8};
    float windUp = 0.6f;
    std::vector<Sound> cries;
    // Templates. Without a `Shot` to spit it attacks only at its goal.
    Ref<SceneObject> spit, splatter, stain;

    /// Stands it on the ground and starts it; to be called by whoever makes it.
    void SetOut(Vector3 goal);
    void Hurt(float damage);
    bool IsAlive() const { return health > 0; }
    /// In the world, if it goes on as it does for some seconds.
    Vector3 HeartIn(float seconds) const { return transform.PointToWorld(heart) + velocity * seconds; }
    float WayLeft() const { return (goal - transform.Position()).Flat().Length(); }
    float Radius() const { return radius * transform.LocalScale().x; }

private:
    void OnFrame() override;

    Routine Attack();
    Routine Die();
    void Walk();
    /// Onto the ground or to its altitude, by a share of the way.
    void Settle(float share);
    bool IsThere() const { return WayLeft() < 1; }

    Vector3 goal, velocity;
    Quaternion heading;
    bool isAttacking = false;
};
