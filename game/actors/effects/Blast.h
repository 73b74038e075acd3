#pragma once

#include <vector>

#include "engine/classes/Ref.h"
#include "engine/maths/Vector.h"

class SceneObject;
class ZelvorActor;

/// The actors that an explosion reaches: each once, and none that stands behind an energy shield.
class Blast {
public:
    Blast(Vector3 centre, float radius);

    const std::vector<Ref<ZelvorActor>>& Reached() const { return reached; }
    /// `damage` at the centre, falling to nothing at the rim. Only one peer may call it.
    void Hurt(float damage, Ref<SceneObject> instigator, Ref<SceneObject> causer) const;

    /// To where charges and shells measure: a player's head, a flyer's body, or else where the actor stands.
    static Vector3 BodyOf(ZelvorActor& actor);

private:
    bool IsScreened(const ZelvorActor& actor) const;

    Vector3 centre;
    float radius;
    std::vector<Ref<ZelvorActor>> reached;
};

/// Lays a template, which may be none, on the ground that is no further below than `reach`.
void MarkGround(Ref<SceneObject> mark, Vector3 above, float reach);
