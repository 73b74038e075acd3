/*
 * Turns a picture of heights into a grid mesh that is drawn and collided with. RefreshMesh does
 * the work: it checks the sizes, has CreateShape fill the vertices, has Triangles leave out the
 * holes, and hands the result to the object's BuiltMesh and MeshCollider. The setters pass a
 * picture along the chain of replicas, where new heights rebuild each mesh and the other pictures
 * just change a texture. A masterTerrain must be built before the terrain that names it, because
 * the shared row is copied from its finished vertices.
 */
#include "game/world/terrain/TerrainGenerator.h"

#include <algorithm>
#include <stdexcept>

#include "engine/physics/MeshCollider.h"
#include "engine/scenery/BuiltMesh.h"
#include "game/world/map/MapFolder.h"

namespace {

constexpr int MostCellsAcross = 1024;

TextureAsset ReadTerrainPicture(const std::string& worldUID, const std::string& fileUID) {
    // A null picture becomes an empty asset, which the three Load methods take as a reason to
    // change nothing.
    const std::shared_ptr<const Image> picture = ReadMapPicture(worldUID, fileUID);
    return picture ? TextureAsset(std::make_shared<LiveTexture>(*picture)) : TextureAsset();
}

std::vector<Vector3> SumsOfNormals(const std::vector<Vector3>& points,
                                   const std::vector<std::uint32_t>& corners) {
    std::vector<Vector3> sums(points.size());
    for (std::size_t i = 0; i + 2 < corners.size(); i += 3) {
        const Vector3 first = points[corners[i]];
        // The length of the cross product is twice the triangle's area, so large triangles count
        // for more in the sum at a point.
        const Vector3 out = Cross(points[corners[i + 1]] - first, points[corners[i + 2]] - first);
        for (std::size_t corner = i; corner < i + 3; ++corner)
            sums[corners[corner]] += out;
    }
    return sums;
}

}  // namespace

void TerrainGenerator::Describe(ClassOf<TerrainGenerator>& it) {
    using Self = TerrainGenerator;
    it.Field("initTerrainOnStart", &Self::initTerrainOnStart);
    it.Field("xSize", &Self::xSize);
    it.Field("zSize", &Self::zSize);
    it.Field("size", &Self::size);
    it.Field("amplitude", &Self::amplitude);
    it.Field("noiseTex", &Self::noiseTex);
    it.Field("xOffset", &Self::xOffset);
    it.Field("zOffset", &Self::zOffset);
    it.Field("hasFineHeights", &Self::hasFineHeights);
    it.Field("splatTex", &Self::splatTex);
    it.Field("shadowTex", &Self::shadowTex);
    it.Field("holesIndex", &Self::holesIndex);
    it.Field("replica", &Self::replica);
    it.Field("masterTerrain", &Self::masterTerrain);
}

void TerrainGenerator::OnCreated() {
    if (initTerrainOnStart)
        InitTerrain();
}

void TerrainGenerator::InitTerrain() {
    RefreshMesh();
    object.Get<BuiltMesh>()->SetTexture("weightMap", splatTex);
    object.Get<BuiltMesh>()->SetTexture("shadeMap", shadowTex);
}

void TerrainGenerator::InitTerrainWithMaterial(const MaterialAsset& material) {
    object.Get<BuiltMesh>()->material = material;
}

void TerrainGenerator::RefreshMesh() {
    // Checked before anything is built, so the old mesh survives a throw. The test on size is
    // written so that NaN fails too, and sizes above 0 keep the divisions for the texture places
    // below from dividing by zero.
    if (std::min(xSize, zSize) < 1 || std::max(xSize, zSize) > MostCellsAcross || !(size > 0))
        throw std::runtime_error("A terrain needs from 1 to 1024 cells a side, and a size above 0.");
    CreateShape();
    Mesh& mesh = object.Get<BuiltMesh>()->Edit();
    mesh.positions = vertices;
    mesh.corners = Triangles(false);
    mesh.normals = NormalsAround(Triangles(true), mesh.corners);
    mesh.texturePlaces.clear();
    // The last vertex is the far corner, so the places run from 0 to 1 along both sides, whatever
    // the size of the grid.
    for (const Vector3 point : vertices)
        mesh.texturePlaces.push_back({point.x / vertices.back().x, point.z / vertices.back().z});
    // When holes take every cell there is no triangle left, and the collider gets no mesh instead
    // of an empty one.
    if (const Ref<MeshCollider> collider = object.Get<MeshCollider>())
        collider->SetMesh(mesh.corners.empty()
                              ? nullptr
                              : std::make_shared<TriangleMesh>(mesh.positions, mesh.corners,
                                                               mesh.texturePlaces, collider->Mesh().get()));
}

void TerrainGenerator::CreateShape() {
    const Image heights = noiseTex.IsNone() ? Image(1, 1) : noiseTex.Read();
    // The height of one step of red. With size 3 and amplitude 10, a red of 51 gives 51 * 30 / 255
    // = 6 metres.
    const float step = size * float(amplitude) / 255;
    vertices.clear();
    for (int row = 0; row <= zSize; ++row)
        for (int column = 0; column <= xSize; ++column) {
            // Whole-number division picks the pixel. For a picture 7 wide on 30 cells, column 29
            // reads pixel 6, and column 30 would read 7, which the clamp brings back to 6. The
            // clamp also keeps large or negative offsets inside the picture.
            const Pixel pixel =
                heights.At(std::clamp(xOffset + heights.Width() * column / xSize, 0, heights.Width() - 1),
                           std::clamp(zOffset + heights.Height() * row / zSize, 0, heights.Height() - 1));
            // Green adds less than one step of red: red 10 with green 128 makes 10.5 steps.
            const float steps = float(pixel.r) + (hasFineHeights ? float(pixel.g) / 256 : 0);
            vertices.push_back({size * float(column), steps * step, size * float(row)});
        }

    // The rows can be matched only when both have the same number of columns and the master has
    // been built. Otherwise this terrain keeps the heights of its own picture.
    if (!masterTerrain || masterTerrain->xSize != xSize || masterTerrain->vertices.empty())
        return;
    // The master's last row is the last xSize + 1 of its vertices, and this one's first row is at
    // the start of the list. Only the heights are copied, since x and z are in each object's own
    // space.
    const auto seam = masterTerrain->vertices.end() - (xSize + 1);
    for (int column = 0; column <= xSize; ++column)
        vertices[std::size_t(column)].y = seam[column].y;
}

std::vector<std::uint32_t> TerrainGenerator::Triangles(bool ofHoles) const {
    // Numbers outside the grid are passed over, so holesIndex may hold entries that fit no point.
    std::vector<bool> isHole(vertices.size());
    for (const int key : holesIndex)
        if (key >= 0 && key < std::ssize(isHole))
            isHole[std::size_t(key)] = true;

    std::vector<std::uint32_t> corners;
    const auto across = std::uint32_t(xSize + 1);
    // The last row and the last point of each row start no cell. With 30 cells across, key 30 ends
    // the first row and is skipped, even if it is listed as a hole. The corners are ordered so
    // that the cross products in SumsOfNormals point up.
    for (std::uint32_t key = 0; key + across < vertices.size(); ++key)
        if ((key + 1) % across != 0 && isHole[key] == ofHoles)
            corners.insert(corners.end(),
                           {key, key + across, key + 1, key + 1, key + across, key + across + 1});
    return corners;
}

std::vector<Vector3> TerrainGenerator::NormalsAround(const std::vector<std::uint32_t>& holes,
                                                     const std::vector<std::uint32_t>& kept) const {
    if (holes.empty())
        return {};
    std::vector<Vector3> normals = SumsOfNormals(vertices, holes);
    const std::vector<Vector3> others = SumsOfNormals(vertices, kept);
    // A point that touches no hole cell has a sum of exactly zero and takes the normal of the kept
    // cells around it.
    for (std::size_t i = 0; i < normals.size(); ++i)
        normals[i] = (normals[i] == Vector3::Zero ? others[i] : normals[i]).Normalized();
    return normals;
}

// Stops at the first terrain that it has met before, so replicas that point at each other are each
// visited once instead of without end.
std::vector<Ref<TerrainGenerator>> TerrainGenerator::Chain() {
    std::vector<Ref<TerrainGenerator>> chain;
    for (Ref<TerrainGenerator> next = *this; next && std::ranges::find(chain, next) == chain.end();
         next = next->replica)
        chain.push_back(next);
    return chain;
}

void TerrainGenerator::SetNoiseMap(const TextureAsset& heights) {
    // The chain is rebuilt from this terrain onward, so a replica whose masterTerrain comes
    // earlier in it copies the new seam and not the old one.
    for (const Ref<TerrainGenerator>& terrain : Chain()) {
        terrain->noiseTex = heights;
        terrain->RefreshMesh();
    }
}

void TerrainGenerator::SetSplatMap(const TextureAsset& weights) {
    for (const Ref<TerrainGenerator>& terrain : Chain())
        terrain->object.Get<BuiltMesh>()->SetTexture("weightMap", weights);
}

void TerrainGenerator::SetShadowMap(const TextureAsset& shadows) {
    for (const Ref<TerrainGenerator>& terrain : Chain()) {
        // Kept in the field as well, because TextureGenerator::TakeShadowOf reads the picture back
        // from there to change a part of it.
        terrain->shadowTex = shadows;
        terrain->object.Get<BuiltMesh>()->SetTexture("shadeMap", shadows);
    }
}

void TerrainGenerator::LoadHeightMap(const std::string& worldUID, const std::string& fileUID) {
    if (const TextureAsset picture = ReadTerrainPicture(worldUID, fileUID); !picture.IsNone())
        SetNoiseMap(picture);
}

void TerrainGenerator::LoadSplatMap(const std::string& worldUID, const std::string& fileUID) {
    if (const TextureAsset picture = ReadTerrainPicture(worldUID, fileUID); !picture.IsNone())
        SetSplatMap(picture);
}

void TerrainGenerator::LoadShadowMap(const std::string& worldUID, const std::string& fileUID) {
    if (const TextureAsset picture = ReadTerrainPicture(worldUID, fileUID); !picture.IsNone())
        SetShadowMap(picture);
}
