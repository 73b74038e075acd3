#pragma once

#include "engine/objects/SceneObject.h"

class Group;

/// Moves a panel from one place to another, and fades and scales it on the way. It goes on in a pause.
class UIAnimator : public Component {
public:
    static void Describe(ClassOf<UIAnimator>& it);

    /// When it starts by itself; the last two never do.
    enum class TriggerPoint { OnEnable, OnStart, Delayed, Disabled };
    enum class ScaleFunction { EaseIn, EaseOut, EaseInOut };
    enum class AnimationEffect { FadeIn, FadeOut };
    enum class ScaleAnimation { Enabled, Disabled };

    TriggerPoint trigger = TriggerPoint::Disabled;
    /// In seconds.
    float duration = 0.2f;
    /// Local positions.
    Vector3 startPoint, endPoint;
    /// The pace of the move.
    ScaleFunction scaleFunction = ScaleFunction::EaseOut;
    /// Both points are measured from where `refObject` is in the world.
    bool useWorldPosition = false;
    Ref<SceneObject> refObject;
    /// Without this it moves and fades only while the hand menu is open.
    bool alwaysUpdatePosition = false;

    AnimationEffect effect = AnimationEffect::FadeIn;
    /// What fades; when none is given, the first on or below its object.
    Ref<Group> canvas;

    ScaleAnimation scaleAnimation = ScaleAnimation::Disabled;
    Vector3 startScale = Vector3::One, endScale = Vector3::One;

    bool isAnimating = false;

    /// From the start, also when it is under way. For players who want no motion it is at its end at once.
    void TriggerEffect();

private:
    void OnCreated() override;
    void OnEnabled() override;
    void OnFirstFrame() override;
    void OnFrame() override;

    void Show(float progress) const;
    void MoveTo(Vector3 point) const;

    /// In real time.
    double began = 0;
};
