#pragma once

#include "engine/objects/SceneObject.h"

/// On what marks one side's half of a level, and is painted as team 0 sees it: gives it the other colour for
/// who plays against that.
class SideColours : public Component {
public:
    static void Describe(ClassOf<SideColours>& it) { it.Field("team", &SideColours::team); }

    /// Whose half it marks; set by the scene.
    int team = 0;

    /// For all in the level, once this player's side is known.
    static void ShowAllTo(int team);
};
