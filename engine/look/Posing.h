#pragma once

#include <math/mat4.h>

#include <vector>

#include "engine/animation/Skeleton.h"
#include "engine/look/LoadedMesh.h"

class Model;

/// Turns the pose of a skeleton into what the graphics card needs to bend a mesh.
class Posing {
public:
    /// `model` is the one that the mesh came from; both must outlive this. Throws when a rig can't be read.
    Posing(Skeleton& skeleton, const Model& model, const LoadedMesh& mesh);

    bool HasSkeleton() const { return bool(skeleton); }
    /// Looks at the skeleton anew.
    void Update();

    std::vector<filament::math::mat4f> bones;
    filament::Box box;
    /// Null until a blend shape shows.
    Owned<filament::VertexBuffer> points;

private:
    void UpdateShapes();
    void FindHidden();

    const Model& model;
    Ref<Skeleton> skeleton;
    const LoadedMesh& mesh;
    std::vector<int> numbers;  // in the skeleton, for each bone of the mesh; -1 stays at rest
    std::vector<float> weights;

    // As the model had them when `shrunkTo` was worked out.
    std::vector<std::string> hiddenBones;
    std::string onlyBone;
    /// For each bone of the skeleton, the one into which it vanishes; -1 is shown. Empty while all are.
    std::vector<int> shrunkTo;
};
