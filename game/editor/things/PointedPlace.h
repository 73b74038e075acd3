#pragma once

#include <optional>

#include "engine/objects/SceneObject.h"

class WorldLine;

/// Shows to a maker with a headset where the hand would put what was just added, or what it has taken from
/// afar: a beam from there to the land, and a ring around the place; pieces are shown where they join others.
class PointedPlace : public Component {
public:
    static void Describe(ClassOf<PointedPlace>& it);

    // ---- Set by the scene
    Ref<WorldLine> beam;
    Ref<SceneObject> ring;

private:
    void OnLateFrame() override;
    /// Of the played world. None while the hand puts nothing anywhere.
    std::optional<Vector3> Place() const;
};
