#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

/// Takes its object round and round a smooth loop through points, facing ahead. An `Animator` on the object
/// is told the speed.
class Circuit : public Component {
public:
    static void Describe(ClassOf<Circuit>& it);

    /// In the world; it starts at the first.
    std::vector<Vector3> points;
    float speed = 5;
    /// How far it leans into bends, 1 being as a bird does.
    float banks = 0;

private:
    void OnFrame() override;

    /// Whole numbers are the points.
    Vector3 At(float place) const;

    float done = 0;
    float lean = 0;
};
