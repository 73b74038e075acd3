#pragma once

#include <math/mat4.h>

#include <vector>

#include "engine/animation/Skeleton.h"
#include "engine/look/LoadedMesh.h"

/// Turns the pose of a skeleton into what the graphics card needs to bend a mesh.
class Posing {
public:
    /// `model` is the one that the mesh came from, which must outlive this. Throws when a rig can't be read.
    Posing(Skeleton& skeleton, const ModelAsset& model, const LoadedMesh& mesh);

    bool HasSkeleton() const { return bool(skeleton); }
    /// Looks at the skeleton anew.
    void Update();

    std::vector<filament::math::mat4f> bones;
    filament::Box box;
    /// Null until a blend shape shows.
    Owned<filament::VertexBuffer> points;

private:
    void UpdateShapes();

    Ref<Skeleton> skeleton;
    const LoadedMesh& mesh;
    std::vector<int> numbers;  // in the skeleton, for each bone of the mesh; -1 stays at rest
    std::vector<float> weights;
};
