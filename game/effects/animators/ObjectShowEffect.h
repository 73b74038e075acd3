#pragma once

#include "engine/maths/Vector.h"
#include "engine/objects/SceneObject.h"

/// Lets its object appear: after a delay it glides from where it stands to `endPoint`, and may grow.
class ObjectShowEffect : public Component {
public:
    static void Describe(ClassOf<ObjectShowEffect>& it);

    enum class ScaleFunction { EaseIn, EaseOut, EaseInOut };
    enum class ScaleAnimation { Enabled, Disabled };

    /// The pace of the glide.
    ScaleFunction scaleFunction = ScaleFunction::EaseIn;
    ScaleAnimation scaleAnimation = ScaleAnimation::Disabled;
    /// As its parent sees it.
    Vector3 endPoint;
    float duration = 1, delay = 0;
    Vector3 startScale = Vector3::One, endScale = Vector3::One;

    void Animate();

private:
    void OnCreated() override;
    void OnFirstFrame() override { Delay(delay, &ObjectShowEffect::Animate); }

    Vector3 startPoint;
};
