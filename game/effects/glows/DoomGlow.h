#pragma once

#include <vector>

#include "engine/PerGame.h"
#include "engine/maths/Matrix.h"
#include "engine/maths/Vector.h"
#include "engine/models/Mesh.h"
#include "engine/objects/SceneObject.h"

/// A square of light with a fringe that always spreads outward as the eye sees it, and that fades when it is
/// seen from its edge. A `DoomGlowManager` shows it: one above it, or that of the level's "Lighting".
class DoomGlow : public Component {
public:
    static void Describe(ClassOf<DoomGlow>& it);

    float quadSize = 1;
    Colour quadColor{0, 1, 1, 0.95f};
    /// At the rim of the fringe, which covers nothing.
    Colour edgeColor{0, 0, 0, 0};
    /// How wide the fringe is, in metres of the world.
    float pushDistance = 0.3f;
    /// Off, there is only the fringe.
    bool showQuad = true;

    /// Those that have no manager above them, also what a map or a match has added later.
    static inline PerGame<std::vector<Ref<DoomGlow>>> strays;

    /// Adds its 16 corners as they are for that eye. `toMesh` leads from the world into the mesh.
    void UpdateMeshVR(Mesh& mesh, const Matrix& toMesh, Vector3 eye) const;

private:
    void OnFirstFrame() override;
};
