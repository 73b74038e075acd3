#pragma once

#include "engine/objects/SceneObject.h"

/// For a player with a mouse in a room where the menu's panels stand: whoever is before them and looks at
/// them has the mouse free to press; anywhere else it turns the view.
class PanelsAhead : public Component {
public:
    static void Describe(ClassOf<PanelsAhead>&) {}

private:
    void OnFrame() override;
    bool AreInReach() const;

    /// As every menu begins.
    bool isMouseFree = true;
};
