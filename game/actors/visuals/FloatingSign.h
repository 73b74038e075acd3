#pragma once

#include <optional>

#include "engine/objects/SceneObject.h"

class Text;

/// Keeps its object turned to the player's eyes, and large enough to be read. No edge of the window cuts off
/// the panels on it. It hides under the displays in the corners, and at the end of a match, where it would
/// hang before the end board.
class FloatingSign : public Component {
public:
    static void Describe(ClassOf<FloatingSign>& it);

    /// Beyond so many metres it looks no smaller.
    float steadyFrom = 35;
    /// Walls hide it. Among rooms, it would else seem to speak of the wall.
    bool needsSight = false;
    /// Of the signs that have such a number, only that shows on which the player looks most directly, from
    /// within so many metres: those of things in a row would cover each other. From above they lie apart, and
    /// all of them show. With 0, a sign waits for no look.
    float readWithin = 0;
    /// What stands below it is asked for: rather than under displays and words on top, its panel hangs below
    /// them.
    bool sinksBelowWords = false;
    /// Says how far it is to the sign, which may shine through rock. May be none.
    Ref<Text> distanceText;

    bool IsShown() const { return isShown; }

private:
    void OnCreated() override { size = transform.LocalScale(); }
    void OnLateFrame() override;

    bool CanBeSeen() const;
    void KeepWhole() const;
    /// In degrees. None while it can't be read.
    std::optional<float> AsideOfLook() const;
    bool IsLookedAtMost() const;

    Vector3 size;
    bool isShown = false;
    /// 0 is hidden, 1 full size.
    float growth = 0;
    std::optional<float> aside;
};
