#pragma once

#include "engine/models/Mesh.h"
#include "engine/scenery/Drawn.h"

/// Shows a mesh that code builds, once or in every frame. Positions and corners are all it needs: without
/// normals it is smooth, without parts it is one piece, and without paints it is white or wears `material`.
class BuiltMesh : public Drawn {
public:
    static void Describe(ClassOf<BuiltMesh>& it) { it.Inherits<Drawn>(); }

    const Mesh& Get() const { return mesh; }
    /// The reference is good until the next picture.
    Mesh& Edit() {
        ++version;
        return mesh;
    }
    /// Another number whenever it may have changed.
    int Version() const { return version; }

private:
    Mesh mesh;
    int version = 0;
};
