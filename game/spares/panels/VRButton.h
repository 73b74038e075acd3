#pragma once

#include "engine/classes/ClassOf.h"
#include "engine/panels/Button.h"

/// A button that may act as soon as the trigger goes down, where a hand's jerk would take the ray off it.
/// Kept for panels that stand in a level.
class VRButton : public Button {
public:
    static void Describe(ClassOf<VRButton>& it) {
        it.Inherits<Button>();
        it.Field("whenToActivate", &VRButton::whenToActivate);
    }

    enum class WhenToActivate { ACTIVATE_ON_CLICK, ACTIVATE_ON_RELEASE };

    WhenToActivate whenToActivate = WhenToActivate::ACTIVATE_ON_CLICK;

    void Activate() { Click(); }

    using Button::Press;
    void Press(Vector2 /*point*/) override {
        if (whenToActivate == WhenToActivate::ACTIVATE_ON_CLICK)
            Activate();
    }
    void Release(Vector2 point, bool isOver) override {
        if (whenToActivate == WhenToActivate::ACTIVATE_ON_RELEASE)
            Button::Release(point, isOver);
    }
};
