#pragma once

#include "engine/objects/Event.h"
#include "engine/objects/SceneObject.h"
#include "engine/time/Routine.h"

class Text;

/// Counts the number in a text up or down. Hidden in the middle of it, it shows the last number and says
/// nothing.
class CountUIAnimator : public Component {
public:
    static void Describe(ClassOf<CountUIAnimator>& it);

    Ref<Text> targetTxt;
    Event<> OnAnimationEnded;

    /// By `delta` every `seconds`, in place of any count before. Nothing happens on a hidden object.
    void AnimateText(float initialValue, float finalValue, float seconds, int delta);

private:
    void OnDisabled() override;
    Routine Count(float value, float seconds, float step);

    RoutineHandle count;
    bool isCounting = false;
    float endValue = 0;
};
