#pragma once

#include "engine/objects/SceneObject.h"

/// Moves its object there and back for ever, with a rest before each way: a lift, a gate, a handle.
class Glide : public Component {
public:
    static void Describe(ClassOf<Glide>& it);

    /// From where it stands at first, in the space of its parent.
    Vector3 way;
    float seconds = 2;
    float restSeconds = 1;

private:
    void OnCreated() override { home = transform.LocalPosition(); }
    void OnPhysicsStep() override;

    Vector3 home;
    float time = 0;
};
