#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

class Canvas;

/// Brings the wall of panels below it to the player when it is switched on. In a headset the wall stands
/// level, and keeps its place in the room; it comes round to a player who doesn't see it for a while. Where a
/// rock would hide a part of it, it comes within arm's reach, where panels are drawn over the world. On a
/// flat screen it is unfolded and fills the window, whichever camera that shows, before the open land, and
/// the mouse is free.
class WallInView : public Component {
public:
    static void Describe(ClassOf<WallInView>& it);

    /// The two panels that are turned toward the player.
    std::vector<Ref<SceneObject>> sides;
    /// In metres, unfolded: from the wall's middle to that of a side, the whole with some room to spare, and
    /// how far from this object it stands.
    float sideOffset = 1.38f;
    Vector2 flatSize{3.8f, 1.5f};
    float distance = 2.5f;

private:
    void OnEnabled() override;
    void OnLateFrame() override;

    void StandAhead();
    void FillWindow();
    bool IsInView() const;
    bool IsObstructed() const;

    struct Layer {
        Ref<Canvas> canvas;
        /// As the template has it.
        int overWorld = 0;
    };
    std::vector<Layer> layers;
    /// A rock has stood before it.
    bool isNear = false;
    float secondsUnseen = 0;
};
