/*
 * Tests that a binary glTF file comes out in the engine's space, with triangles that face as their
 * normals do, and that a damaged one is refused with a fitting message. The file tests start from
 * a small correct file that Triangle and Pack build in memory; it is written as it is, changed or
 * cut to a temporary folder and read back from there. The built-in solids are held to the same
 * rule of facing outward.
 */
#include "engine/look/ModelFile.h"

#include <gmock/gmock.h>

#include <cstring>
#include <fstream>
#include <nlohmann/json.hpp>

#include "engine/data/TemporaryFolder.h"
#include "engine/look/SolidMesh.h"

using testing::HasSubstr;

namespace {

using Json = nlohmann::json;

void Append(std::string& to, std::uint32_t number) {
    to.append(reinterpret_cast<const char*>(&number), sizeof(number));
}

std::string Pack(const Json& description, const std::string& data) {
    std::string text = description.dump();
    // Filled up with spaces to a multiple of 4: 13 becomes 16. Spaces at the end don't change the
    // JSON.
    text.resize((text.size() + 3) / 4 * 4, ' ');
    std::string file = "glTF";
    // The version, the length of the whole file and that of the text. The 28 is the 12 bytes of
    // the header and 8 before each of the two chunks.
    for (const std::size_t number : {std::size_t(2), 28 + text.size() + data.size(), text.size()})
        Append(file, std::uint32_t(number));
    file += "JSON" + text;
    Append(file, std::uint32_t(data.size()));
    return file + std::string("BIN\0", 4) + data;
}

/// One triangle that faces forward, in a part that is moved and made larger.
struct Triangle {
    Json description = Json::parse(R"({
        "scenes": [{"nodes": [0]}],
        "nodes": [{"translation": [10, 0, 0], "children": [1]}, {"mesh": 0, "scale": [2, 2, 2]}],
        "meshes": [{"primitives": [{"attributes": {"POSITION": 0, "NORMAL": 1}, "indices": 2, "material": 0}]}],
        "materials": [{"name": "Accent", "pbrMetallicRoughness": {"baseColorFactor": [1, 0.5, 0, 1]}}],
        "bufferViews": [{"byteLength": 36}, {"byteOffset": 36, "byteLength": 36}, {"byteOffset": 72, "byteLength": 6}],
        "accessors": [{"bufferView": 0, "componentType": 5126, "count": 3, "type": "VEC3"},
                      {"bufferView": 1, "componentType": 5126, "count": 3, "type": "VEC3"},
                      {"bufferView": 2, "componentType": 5123, "count": 3, "type": "SCALAR"}]
    })");
    std::string data = [] {
        // Three positions, then three normals along z: 72 bytes, so the corners start at 72. The
        // fourth corner is filler behind the 6 bytes that the view covers.
        const float numbers[] = {0, 0, 0, 1, 0, 0, 0, 1, 0, 0, 0, 1, 0, 0, 1, 0, 0, 1};
        const std::uint16_t corners[] = {0, 1, 2, 0};
        return std::string(reinterpret_cast<const char*>(numbers), sizeof(numbers)) +
               std::string(reinterpret_cast<const char*>(corners), sizeof(corners));
    }();
};

class ModelFile : public testing::Test {
protected:
    Mesh Read(const std::string& bytes) {
        const std::string file = folder.Path() + "/thing.glb";
        // The stream is a temporary, so it is closed and written out before the file is read.
        std::ofstream(file, std::ios::binary) << bytes;
        return ReadModelFile(file);
    }
    std::string ErrorOf(const std::string& bytes) {
        try {
            Read(bytes);
        } catch (const std::runtime_error& error) {
            return error.what();
        }
        // Fits none of the complaints, so a file that is read without error fails the test.
        return "no error";
    }

    TemporaryFolder folder;
};

void ExpectFacesOutward(const Mesh& mesh) {
    for (std::size_t i = 0; i < mesh.corners.size(); i += 3) {
        const std::uint32_t a = mesh.corners[i], b = mesh.corners[i + 1], c = mesh.corners[i + 2];
        const Vector3 out =
            Cross(mesh.positions[b] - mesh.positions[a], mesh.positions[c] - mesh.positions[a]);
        // Triangles without area give 0 and pass; the small margin is for rounding.
        ASSERT_GE(Dot(out, mesh.normals[a] + mesh.normals[b] + mesh.normals[c]), -1e-6f)
            << "triangle " << i / 3;
    }
}

TEST_F(ModelFile, IsReadIntoOurSpace) {
    const Triangle triangle;
    const Mesh mesh = Read(Pack(triangle.description, triangle.data));
    // The corner (1, 0, 0) is scaled to 2, moved to 12 and mirrored to -12.
    const std::vector<Vector3> places{{-10, 0, 0}, {-12, 0, 0}, {-10, 2, 0}};
    EXPECT_EQ(mesh.positions, places);
    EXPECT_EQ(mesh.normals[0], Vector3::Forward);
    ExpectFacesOutward(mesh);
    EXPECT_EQ(mesh.paints.at(mesh.parts.at(0).paint).name, "Accent");
    EXPECT_EQ(mesh.paints[0].colour, (Colour{1, 0.5f, 0}));
}

TEST_F(ModelFile, SaysWhatIsWrongWithADamagedOne) {
    // Each fault puts one value at a place in the description. The offset 44, say, makes the
    // corners start within the normals, where the halves of 1.0f read as 0 and 16256, beyond the 3
    // positions.
    const struct {
        const char* place;
        Json value;
        const char* complaint;
    } faults[] = {
        {"/nodes/1/children", {0}, "hang in a circle"},
        {"/meshes/0/primitives/0/indices", 1, "corners"},
        {"/bufferViews/2/byteOffset", 44, "a corner that does not exist"},
        {"/accessors/0/count", 4000000000u, "reaches past its data"},
        {"/accessors/1/count", 2, "do not fit"},
        {"/accessors/2/count", 2, "incomplete"},
        {"/accessors/0/type", "MAT4", "not supported"},
        {"/bufferViews/0/byteLength", 4000, "outside itself"},
        {"/scenes/0/nodes", Json::array(), "no triangles"},
        {"/nodes/0", "a node", "thing.glb"},
        {"/materials/0/normalTexture", {{"index", 7}}, "thing.glb"},
    };
    for (const auto& [place, value, complaint] : faults) {
        Triangle triangle;
        triangle.description[Json::json_pointer(place)] = value;
        EXPECT_THAT(ErrorOf(Pack(triangle.description, triangle.data)), HasSubstr(complaint)) << place;
    }

    const Triangle triangle;
    const std::string whole = Pack(triangle.description, triangle.data);
    // Each cut is shorter than the whole, so bytes that the file announces or refers to are
    // missing.
    for (std::size_t size = 0; size < whole.size(); size += 7)
        EXPECT_THAT(ErrorOf(whole.substr(0, size)), HasSubstr("thing.glb")) << "cut after " << size;
    EXPECT_THROW(ReadModelFile(folder.Path() + "/missing.glb"), std::runtime_error);
}

TEST(Solids, FaceOutwardAndAreOneMetreLarge) {
    for (const Solid solid : {Solid::Box, Solid::Sphere, Solid::Cylinder, Solid::Plane}) {
        const Mesh mesh = SolidMesh(solid);
        ExpectFacesOutward(mesh);
        Vector3 largest;
        for (const Vector3 place : mesh.positions)
            largest = {std::max(largest.x, place.x), std::max(largest.y, place.y),
                       std::max(largest.z, place.z)};
        // One metre around the centre reaches to 0.5; the plane has no height.
        EXPECT_TRUE(IsNear(largest, {0.5f, solid == Solid::Plane ? 0 : 0.5f, 0.5f})) << int(solid);
    }
}

}  // namespace
