#pragma once

#include "game/weapons/melee/Edge.h"

class ThrowableAxe;
class ZelvorActor;

/// What the axe beside it does to what it meets, on its holder's peer. In the hand it cuts; thrown, it sticks
/// in the first thing in its way and rides along, and comes home when that dies.
class AxeCollisionsController : public Component {
public:
    static void Describe(ClassOf<AxeCollisionsController>& it);

    /// The middle of the edge.
    Ref<SceneObject> headAxe;
    float edgeLength = 0.24f, radius = 0.08f;
    /// A template.
    Ref<SceneObject> hitEffectPrefab;

    /// True when this step of a flight has ended in something.
    bool FlyInto(Vector3 from, Vector3 step);
    bool IsStuck() const { return bool(stuckIn); }
    void ComeLoose();

private:
    void OnCreated() override;
    void OnLateFrame() override;

    void Cut();
    void Strike(SceneObject& part, Vector3 point) const;

    Ref<ThrowableAxe> axe;
    Edge edge;
    /// It is no child of that, or it would be destroyed with it.
    Ref<SceneObject> stuckIn;
    Vector3 stuckPlace;
    Quaternion stuckTurn;
    Ref<ZelvorActor> enemyToFollow;
};
