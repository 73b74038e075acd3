#pragma once

#include "engine/objects/SceneObject.h"

/// Paints what marks one side's half of a level: in one colour for who plays on that side, in another for
/// their rivals. Scenes show it as team 0 sees it.
class SideColours : public Component {
public:
    static void Describe(ClassOf<SideColours>& it) { it.Field("team", &SideColours::team); }

    static constexpr Colour Own{0, 0.636f, 0.611f}, Rivals{1, 0.4f, 0.08f};

    /// Whose half it marks; set by the scene.
    int team = 0;

    /// For all in the level, once this player's side is known.
    static void ShowAllTo(int team);
};
