#pragma once

#include "engine/physics/Collider.h"

class BoxCollider : public Collider {
public:
    static void Describe(ClassOf<BoxCollider>& it);

    /// From side to side, in the object's own space.
    Vector3 Size() const { return size; }
    void SetSize(Vector3 extent);

private:
    std::unique_ptr<btCollisionShape> MakeShape(Vector3 scale) override;

    Vector3 size = Vector3::One;
};
