#pragma once

#include "engine/objects/SceneObject.h"

/// Tells a player at a flat screen which keys there are: all of them beside the game page, and otherwise the
/// few that matter at the moment.
class KeyHints : public Component {
public:
    static void Describe(ClassOf<KeyHints>& it);

    /// At most one of them is shown.
    Ref<SceneObject> all, fighting, watching, placing, fromAbove, ordering, gunning, driving, flying;
    /// The line about the jet pack, for where that works.
    Ref<SceneObject> jetPack;
    /// The lines about what one does in a match only.
    Ref<SceneObject> battle;
    /// The key for the view from above, for where there is one.
    Ref<SceneObject> rising;

private:
    void OnLateFrame() override;

    void PlaceList() const;
    Ref<SceneObject> Wanted() const;
};
