#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"
#include "engine/physics/Collider.h"

struct Mesh;

/// Shows the walls that close a level, which nobody would see on open ground, as a lattice of light around
/// who comes near. They are the colliders of the scene's "Border". It builds the `BuiltMesh` on its object,
/// which has to stand in the world's middle.
class LevelEdge : public Component {
public:
    static void Describe(ClassOf<LevelEdge>& it);

    /// It begins to show so many metres away.
    float reach = 7;
    /// The length of each line.
    float line = 0.3f;

private:
    void OnFirstFrame() override;
    void OnLateFrame() override;
    void Draw(Mesh& mesh, Vector3 nearest, Vector3 eye) const;

    std::vector<Ref<Collider>> walls;
};
