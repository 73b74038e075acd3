#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"
#include "engine/panels/Line.h"

/// Shows the units and structures that a match has unlocked, as pictures with their names.
class UnlockedUnits : public Component {
public:
    static void Describe(ClassOf<UnlockedUnits>& it);

    /// The template of a picture with a translated name, and where they go.
    Ref<SceneObject> card;
    Ref<Grid> cards;
    /// Grows with their number.
    Ref<Box> dialog;

    /// By the ids of their rows in the table of structures.
    void Show(const std::vector<int>& ids) const;
};
