#pragma once

#include "engine/panels/Pointer.h"

/// Lets mouse, keyboard and game pad work the panels, as the window shows them, or else the camera on its
/// object. A bound mouse points at the middle of the window.
class DeskPointer : public Component {
public:
    static void Describe(ClassOf<DeskPointer>&) {}

    bool IsOverPanel() const { return pointer.IsOverPanel(); }
    Ref<Canvas> Panel() const { return pointer.Panel(); }

private:
    void OnCreated() override;
    void OnFrame() override;
    void OnDisabled() override;

    void Aim();
    /// False when no key had anything to do with panels.
    bool TakeKeys();

    Pointer pointer;
    /// Keys or hands lead the way, and a mouse that lies still doesn't take it from them.
    bool isResting = false;
    /// In real time.
    double lastUse = 0;
};
