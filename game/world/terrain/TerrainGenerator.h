#pragma once

#include <string>
#include <vector>

#include "engine/objects/SceneObject.h"
#include "engine/scenery/Material.h"

/// A grid of ground, raised by a picture of heights. It gives its mesh to the `BuiltMesh` and, if there is
/// one, the `MeshCollider` of its object. The grid runs from the object's origin along its x and z; the
/// bottom left pixel of each picture lies at the origin.
class TerrainGenerator : public Component {
public:
    static void Describe(ClassOf<TerrainGenerator>& it);

    /// It builds itself as it is created, so that ways can be baked on it while its scene loads.
    bool initTerrainOnStart = false;
    /// Cells along x and z, and the length of their edges.
    int xSize = 20, zSize = 20;
    float size = 1;
    /// How many cells high full red is.
    int amplitude = 1;
    /// Heights are the red of this, from the pixel at the offsets on; without it the ground is flat.
    TextureAsset noiseTex;
    int xOffset = 0, zOffset = 0;
    /// Green tells the 256 steps between two of red.
    bool hasFineHeights = false;
    /// The weights of the material's layers that it starts with, and what darkens the ground.
    TextureAsset splatTex, shadowTex;
    /// Cells that are left out, each by the number of its first point: row * (xSize + 1) + column.
    std::vector<int> holesIndex;
    /// Gets every picture that this is given. The chain must end.
    Ref<TerrainGenerator> replica;
    /// This one's first row has the heights of that one's last, so that they share an edge.
    Ref<TerrainGenerator> masterTerrain;

    /// Builds the mesh, and puts its pictures on the material.
    void InitTerrain();
    void InitTerrainWithMaterial(const MaterialAsset& material);
    /// After a change of the fields. Throws when they make no grid.
    void RefreshMesh();
    /// Row by row, in the object's own space; none before it was built.
    const std::vector<Vector3>& GetVertices() const { return vertices; }

    void SetNoiseMap(const TextureAsset& heights);
    void SetSplatMap(const TextureAsset& weights);
    void SetShadowMap(const TextureAsset& shadows);

    // From the folder of a map. A missing file changes nothing; a damaged or oversized one throws.
    void LoadHeightMap(const std::string& worldUID, const std::string& fileUID);
    void LoadSplatMap(const std::string& worldUID, const std::string& fileUID);
    void LoadShadowMap(const std::string& worldUID, const std::string& fileUID);

private:
    void OnCreated() override;

    void CreateShape();
    std::vector<std::uint32_t> Triangles(bool ofHoles) const;
    /// At the edge of a hole the ground faces as in the hole, since another terrain goes on there; or one
    /// would see where they meet.
    std::vector<Vector3> NormalsAround(const std::vector<std::uint32_t>& holes,
                                       const std::vector<std::uint32_t>& kept) const;
    /// This and its replicas.
    std::vector<Ref<TerrainGenerator>> Chain();

    std::vector<Vector3> vertices;
};
