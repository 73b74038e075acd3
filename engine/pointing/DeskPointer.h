#pragma once

#include <optional>

#include "engine/panels/Pointer.h"

/// Lets mouse, keyboard and game pad work the panels, as the window shows them, or else the camera on its
/// object. A bound mouse points at the middle of the window.
class DeskPointer : public Component {
public:
    static void Describe(ClassOf<DeskPointer>&) {}

    Ref<Canvas> Panel() const { return pointer.Panel(); }
    /// In metres, to the panel that it is over, and 0 to one on the screen. None if it is over none.
    std::optional<float> Distance() const { return distance; }

private:
    void OnCreated() override;
    void OnFrame() override;
    void OnDisabled() override;

    void Aim();
    void Rest();
    /// False when no key had anything to do with panels.
    bool TakeKeys();

    Pointer pointer;
    std::optional<float> distance;
    /// Keys or hands lead the way, and a mouse that lies still doesn't take it from them.
    bool isResting = false;
    /// In real time.
    double lastUse = 0;
};
