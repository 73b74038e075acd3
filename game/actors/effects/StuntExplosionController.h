#pragma once

#include "engine/objects/SceneObject.h"

/// The burst of a stun arrow: it hurts a little, and stuns all that it reaches. Every peer has one, which
/// stuns what is that peer's own.
class StuntExplosionController : public Component {
public:
    static void Describe(ClassOf<StuntExplosionController>& it);

    float blastRadius = 10;
    /// At the centre.
    float damage = 25;
    /// This player has shot it; the copies of the others hurt nobody.
    bool isMine = false;

    void InitCollision() const;
};
