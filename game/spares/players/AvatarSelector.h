#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

/// Steps through a row of objects of which one is shown, and presses the `Button` on each that it comes to.
/// Kept for figures on show.
class AvatarSelector : public Component {
public:
    static void Describe(ClassOf<AvatarSelector>& it);

    std::vector<Ref<SceneObject>> avatars;
    int selected = 0;

    // Nothing happens at the ends of the row.
    void NextAvatar() { Step(1); }
    void PrevAvatar() { Step(-1); }

private:
    void Step(int by);
};
