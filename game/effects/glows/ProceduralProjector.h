#pragma once

#include "engine/objects/SceneObject.h"

/// The beam that seems to throw a panel into the air: a pyramid in the `BuiltMesh` on its object, which is
/// brightest at its source.
class ProceduralProjector : public Component {
public:
    static void Describe(ClassOf<ProceduralProjector>& it);

    Ref<SceneObject> topLeft, topRight, bottomLeft, bottomRight;
    /// The tip; with none there is no beam.
    Ref<SceneObject> source;

    /// Its child "Projector" becomes the tip.
    void SetSource(const Ref<SceneObject>& newSource) {
        source = newSource ? newSource->FindChild("Projector") : nullptr;
    }

private:
    void OnLateFrame() override;
};
