#pragma once

#include "engine/input/Key.h"
#include "engine/panels/Pointer.h"

/// Lets a tracked hand work the panels that its object's forward axis meets: the trigger presses, the stick
/// scrolls.
class HandPointer : public Component {
public:
    static void Describe(ClassOf<HandPointer>& it);

    Side side = Side::Right;
    /// One metre long, forward. It is stretched up to the panel, and hidden while there is none.
    Ref<SceneObject> beam;
    /// Shown while the hand is tracked.
    Ref<SceneObject> glove;

    bool IsOverPanel() const { return pointer.IsOverPanel(); }

private:
    void OnCreated() override;
    void OnFrame() override;
    void OnDisabled() override;

    void Feel(const Theme::Feedback& feedback);
    void ShowBeam(std::optional<float> length);

    Pointer pointer;
};
