/*
 * Turns its object in each frame by three rates times the frame's length, so the pace does not
 * hang on the frame rate: 90 about y gives one degree in 1/90 s.
 */
#pragma once

#include "engine/maths/Vector.h"
#include "engine/objects/SceneObject.h"

/// Turns its object about its own axes.
class RotateThisObject : public Component {
public:
    static void Describe(ClassOf<RotateThisObject>& it) {
        it.Field("x_Rotation", &RotateThisObject::x_Rotation);
        it.Field("y_Rotation", &RotateThisObject::y_Rotation);
        it.Field("z_Rotation", &RotateThisObject::z_Rotation);
    }

    /// Degrees a second.
    float x_Rotation = 0, y_Rotation = 0, z_Rotation = 0;

private:
    void OnFrame() override { transform.Turn(Vector3{x_Rotation, y_Rotation, z_Rotation} * FrameTime()); }
};
