#pragma once

#include "engine/objects/SceneObject.h"

/// Lists all ranks below its object, from the highest down, with the player's own lit.
class RankUIController : public Component {
public:
    static void Describe(ClassOf<RankUIController>& it);

    /// The template of a row, with the texts "Name" and "Points".
    Ref<SceneObject> rankObject;

    void InstantiateRanksList();

private:
    void OnEnabled() override { InstantiateRanksList(); }
};
