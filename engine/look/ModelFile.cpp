/*
 * Turns a binary glTF file into one Mesh in the engine's own space. The reader first splits the
 * file into its description and its binary data; then Read goes through pictures, paints and the
 * tree of nodes in that order, as later steps check their numbers against what came before.
 * Triangles are gathered by paint while the nodes are read, and joined into parts at the end.
 * Damage that is found throws, and ReadModelFile adds the file's name to the message. A reader is
 * good for one Read, which moves the mesh out.
 */
#include "engine/look/ModelFile.h"

#include <cstring>
#include <fstream>
#include <map>
#include <nlohmann/json.hpp>
#include <span>
#include <stdexcept>

#include "engine/maths/Matrix.h"

namespace {

using Json = nlohmann::json;

// The letters JSON as a little-endian number: the bytes 4A 53 4F 4E give 0x4E4F534A.
constexpr std::uint32_t JsonChunk = 0x4E4F534A;
constexpr std::uint32_t BinaryChunk = 0x004E4942;
// Model files can't ask for more light than this share of what lamps and eyes are to give.
constexpr float FullGlow = 3;

/// One file while it is read.
class GltfReader {
public:
    // The bytes have to outlive the reader, since binary is only a view into them.
    explicit GltfReader(const std::vector<std::uint8_t>& bytes) {
        if (bytes.size() < 12 || std::memcmp(bytes.data(), "glTF", 4) != 0)
            throw std::runtime_error("it is no binary glTF file");
        // After the 12 bytes of the header come chunks: size, kind, then content. Other kinds are
        // skipped, and if one comes twice the last counts.
        std::span<const std::uint8_t> rest = std::span(bytes).subspan(12);
        while (rest.size() >= 8) {
            const std::uint32_t size = Number(rest, 0), kind = Number(rest, 4);
            if (size > rest.size() - 8)
                throw std::runtime_error("it ends too early");
            if (kind == JsonChunk)
                text = Json::parse(rest.subspan(8, size));
            if (kind == BinaryChunk)
                binary = rest.subspan(8, size);
            rest = rest.subspan(8 + size);
        }
        if (text.is_null())
            throw std::runtime_error("it has no description");
    }

    Mesh Read() {
        // TextureOf checks against mesh.textures, and ReadCorners against mesh.paints, so these
        // are filled first and in this order.
        for (const Json& image : List("images"))
            mesh.textures.push_back(ReadTexture(image));
        for (const Json& material : List("materials"))
            mesh.paints.push_back(ReadPaint(material));
        const Json& scene = List("scenes").at(text.value("scene", 0));
        for (const Json& node : scene.value("nodes", Json::array()))
            ReadNode(node, {});
        // One part for each paint, whichever nodes its triangles came from: with 6 corners of
        // paint 0 and 3 of paint 1, the parts start at corners 0 and 6.
        for (const auto& [paint, corners] : cornersOfPaint) {
            mesh.parts.push_back({paint, std::uint32_t(mesh.corners.size()), std::uint32_t(corners.size())});
            mesh.corners.insert(mesh.corners.end(), corners.begin(), corners.end());
        }
        if (mesh.corners.empty())
            throw std::runtime_error("it holds no triangles");
        return std::move(mesh);
    }

private:
    /// Numbers of a table in the binary part, widened to floats; bytes and shorts count as shares of 1.
    struct Table {
        std::size_t rows = 0;
        std::size_t columns = 0;
        std::vector<float> values;

        Vector3 Row3(std::size_t row) const {
            return {values[row * columns], values[row * columns + 1], values[row * columns + 2]};
        }
    };

    static std::uint32_t Number(std::span<const std::uint8_t> from, std::size_t at) {
        std::uint32_t number = 0;
        std::memcpy(&number, &from[at], sizeof(number));
        return number;
    }

    const Json& List(const char* name) const {
        // Static, since a reference to it is returned. A missing list thus acts as an empty one:
        // loops do nothing, and at() throws.
        static const Json none = Json::array();
        const auto found = text.find(name);
        return found == text.end() ? none : *found;
    }

    std::span<const std::uint8_t> View(const Json& number) const {
        const Json& view = List("bufferViews").at(number.get<std::size_t>());
        const std::size_t start = view.value("byteOffset", 0u), size = view.at("byteLength");
        // The start is checked first, so that the subtraction can't wrap around. With 80 bytes, a
        // view from 72 may hold up to 8.
        if (view.value("buffer", 0) != 0 || start > binary.size() || size > binary.size() - start)
            throw std::runtime_error("it refers to data outside itself");
        return binary.subspan(start, size);
    }

    static std::size_t Columns(const std::string& type) {
        static const std::map<std::string, std::size_t> columns{
            {"SCALAR", 1}, {"VEC2", 2}, {"VEC3", 3}, {"VEC4", 4}};
        const auto found = columns.find(type);
        if (found == columns.end())
            throw std::runtime_error("it has a table of type " + type + ", which is not supported");
        return found->second;
    }

    template <class Value>
    static void Copy(std::span<const std::uint8_t> from, std::size_t stride, float scale, Table& to) {
        const std::size_t row = to.columns * sizeof(Value);
        if (stride == 0)
            stride = row;
        // The last row needs only its own bytes, not a whole stride. Dividing rather than
        // multiplying keeps a huge count from overflowing: 36 bytes in rows of 12 give (36 - 12) /
        // 12 = 2, enough for 3 rows, while a count of 4000000000 is refused before anything is
        // reserved.
        if (to.rows > 0 && (from.size() < row || (from.size() - row) / stride < to.rows - 1))
            throw std::runtime_error("a table reaches past its data");
        to.values.reserve(to.rows * to.columns);
        for (std::size_t i = 0; i < to.rows * to.columns; i++) {
            Value value;
            std::memcpy(&value, &from[i / to.columns * stride + i % to.columns * sizeof(Value)],
                        sizeof(Value));
            to.values.push_back(float(value) * scale);
        }
    }

    Table ReadTable(const Json& number, bool asShares = true) const {
        const Json& accessor = List("accessors").at(number.get<std::size_t>());
        if (accessor.contains("sparse") || !accessor.contains("bufferView"))
            throw std::runtime_error("it uses sparse tables, which are not supported");
        const Json& view = accessor["bufferView"];
        const std::size_t stride = List("bufferViews").at(view.get<std::size_t>()).value("byteStride", 0u);
        std::span<const std::uint8_t> data = View(view);
        // Subspan must not start beyond the data, so too large an offset is cut to its end. That
        // leaves nothing, which Copy refuses if there are rows to read.
        data = data.subspan(std::min<std::size_t>(accessor.value("byteOffset", 0u), data.size()));
        Table table{accessor.at("count"), Columns(accessor.at("type")), {}};
        switch (accessor.at("componentType").get<int>()) {
            case 5121:
                // Corner numbers are read with asShares false, so that 255 stays 255 and doesn't
                // become 1.
                Copy<std::uint8_t>(data, stride, asShares ? 1.0f / 255 : 1, table);
                break;
            case 5123:
                Copy<std::uint16_t>(data, stride, asShares ? 1.0f / 65535 : 1, table);
                break;
            case 5125:
                Copy<std::uint32_t>(data, stride, 1, table);
                break;
            case 5126:
                Copy<float>(data, stride, 1, table);
                break;
            default:
                throw std::runtime_error("it has a table of an unknown number type");
        }
        return table;
    }

    Image ReadTexture(const Json& image) const {
        if (!image.contains("bufferView"))
            throw std::runtime_error("its pictures are separate files; export them into the .glb");
        const std::span<const std::uint8_t> packed = View(image["bufferView"]);
        return Image::Decode({reinterpret_cast<const char*>(packed.data()), packed.size()},
                             "its picture " + image.value("name", ""));
    }

    // Gives an index into mesh.textures, or -1 for no texture. The file names a texture, and that
    // in turn a source among the images, which were read in the same order.
    int TextureOf(const Json& owner, const char* name) const {
        const auto found = owner.find(name);
        if (found == owner.end())
            return -1;
        const int image = List("textures").at(found->at("index").get<std::size_t>()).at("source");
        if (image < 0 || std::size_t(image) >= mesh.textures.size())
            throw std::runtime_error("a material asks for a picture that is missing");
        return image;
    }

    static Colour ColourOf(const Json& owner, const char* name, Colour fallback) {
        const auto found = owner.find(name);
        if (found == owner.end())
            return fallback;
        return {found->at(0), found->at(1), found->at(2),
                found->size() > 3 ? found->at(3).get<float>() : 1.0f};
    }

    Paint ReadPaint(const Json& material) const {
        const Json surface = material.value("pbrMetallicRoughness", Json::object());
        Paint paint;
        paint.name = material.value("name", "");
        paint.colour = ColourOf(surface, "baseColorFactor", {});
        const Colour glow = ColourOf(material, "emissiveFactor", {0, 0, 0});
        paint.glow = {glow.r * FullGlow, glow.g * FullGlow, glow.b * FullGlow};
        paint.roughness = surface.value("roughnessFactor", 1.0f);
        paint.metal = surface.value("metallicFactor", 1.0f);
        paint.bothSides = material.value("doubleSided", false);
        paint.colourTexture = TextureOf(surface, "baseColorTexture");
        paint.surfaceTexture = TextureOf(surface, "metallicRoughnessTexture");
        paint.normalTexture = TextureOf(material, "normalTexture");
        paint.glowTexture = TextureOf(material, "emissiveTexture");
        // TextureOf gives -1 for what is missing, so without the first check a paint with neither
        // texture would count as having crevices. An occlusion picture of its own is left out.
        paint.hasCrevices = material.contains("occlusionTexture") &&
                            TextureOf(material, "occlusionTexture") == paint.surfaceTexture;
        return paint;
    }

    static Matrix PlaceOf(const Json& node) {
        if (const auto m = node.find("matrix"); m != node.end()) {
            // The 16 numbers come column by column; the fourth of each column is dropped, and the
            // last column is the move.
            const auto column = [&](int at) { return Vector3{m->at(at), m->at(at + 1), m->at(at + 2)}; };
            return {column(0), column(4), column(8), column(12)};
        }
        const Json t = node.value("translation", Json{0, 0, 0});
        const Json r = node.value("rotation", Json{0, 0, 0, 1});
        const Json s = node.value("scale", Json{1, 1, 1});
        return Matrix::Place({t.at(0), t.at(1), t.at(2)}, {r.at(0), r.at(1), r.at(2), r.at(3)},
                             {s.at(0), s.at(1), s.at(2)});
    }

    void ReadNode(const Json& number, const Matrix& parent) {
        // In a tree each node is read at most once, so more visits than nodes prove that one was
        // reached twice. This also ends the recursion: with 2 nodes the third visit throws.
        if (++nodesRead > List("nodes").size())
            throw std::runtime_error("its parts hang in a circle");
        const Json& node = List("nodes").at(number.get<std::size_t>());
        // The node's own place applies first, then the parent's: scaled by 2 below a move of 10, x
        // = 1 becomes 12.
        const Matrix place = parent * PlaceOf(node);
        if (node.contains("mesh")) {
            // What follows bones lies in the space of the whole model, wherever its node is.
            const Matrix& used = node.contains("skin") ? Matrix{} : place;
            for (const Json& part : List("meshes").at(node["mesh"].get<std::size_t>()).at("primitives"))
                ReadPart(part, used);
        }
        for (const Json& child : node.value("children", Json::array()))
            ReadNode(child, place);
    }

    /// Models of these files face +z too, but have x on their left.
    static Vector3 ToOurs(Vector3 v) { return {-v.x, v.y, v.z}; }

    void ReadPart(const Json& part, const Matrix& place) {
        if (part.value("mode", 4) != 4)
            return;  // points and lines are helpers of the modelling program
        const Json& attributes = part.at("attributes");
        const std::size_t start = mesh.positions.size();
        const Table positions = ReadTable(attributes.at("POSITION"));
        const Table normals = ReadTable(attributes.at("NORMAL"));
        if (positions.columns != 3 || normals.columns != 3 || normals.rows != positions.rows)
            throw std::runtime_error("its positions and normals do not fit each other");
        // Negative when the place mirrors, such as a scale of -1 along one axis.
        const float side = Dot(Cross(place.right, place.up), place.forward) < 0 ? -1 : 1;
        for (std::size_t i = 0; i < positions.rows; i++) {
            const Vector3 n = normals.Row3(i);
            // Made from cross products of the axes, so that normals stay upright on unevenly
            // scaled surfaces: with x scaled by 2, the normal (1, 1, 0) becomes (1, 2, 0), still
            // at a right angle to the edge (1, -1, 0), which is now (2, -1, 0). In a mirrored
            // place the products point the other way, which side turns back.
            const Vector3 turned = Cross(place.up, place.forward) * n.x +
                                   Cross(place.forward, place.right) * n.y +
                                   Cross(place.right, place.up) * n.z;
            mesh.positions.push_back(ToOurs(place.Point(positions.Row3(i))));
            mesh.normals.push_back(ToOurs(turned * side).Normalized());
        }
        ReadExtras(attributes, positions.rows);
        // ToOurs mirrors x and so reverses the triangles, which is why their corners are swapped.
        // If the place mirrors as well, the two cancel out and the order stays.
        ReadCorners(part, start, positions.rows, side > 0);
    }

    void ReadExtras(const Json& attributes, std::size_t rows) {
        const Table places =
            attributes.contains("TEXCOORD_0") ? ReadTable(attributes["TEXCOORD_0"]) : Table{};
        const Table colours = attributes.contains("COLOR_0") ? ReadTable(attributes["COLOR_0"]) : Table{};
        if ((places.rows != 0 && (places.rows != rows || places.columns != 2)) ||
            (colours.rows != 0 && (colours.rows != rows || colours.columns < 3)))
            throw std::runtime_error("its texture places or colours do not fit its positions");
        // Adds an entry for each position even if the file has none, so that these lists stay in
        // step with the positions and one corner number fits them all. The second texture number
        // is turned over: 0.25 becomes 0.75.
        for (std::size_t i = 0; i < rows; i++) {
            mesh.texturePlaces.push_back(
                places.rows ? Vector2{places.values[i * 2], 1 - places.values[i * 2 + 1]} : Vector2{});
            const Vector3 c = colours.rows ? colours.Row3(i) : Vector3::One;
            mesh.colours.push_back({c.x, c.y, c.z});
        }
    }

    void ReadCorners(const Json& part, std::size_t start, std::size_t rows, bool turnAround) {
        int paint = part.value("material", -1);
        // A part without a valid material gets a blank paint of its own, added behind those
        // already there.
        if (paint < 0 || std::size_t(paint) >= mesh.paints.size()) {
            paint = int(mesh.paints.size());
            mesh.paints.push_back({});
        }
        std::vector<std::uint32_t>& corners = cornersOfPaint[paint];
        // The paint may hold corners of earlier parts, already checked and turned; only those from
        // here on count below.
        const std::size_t first = corners.size();
        if (part.contains("indices")) {
            const Table numbers = ReadTable(part["indices"], false);
            if (numbers.columns != 1)
                throw std::runtime_error("its corners are no single numbers");
            for (const float corner : numbers.values) {
                // Written so that NaN, possible in a table of floats, is refused too. The limit is
                // the part's own rows, as start is added only afterwards.
                if (!(corner >= 0 && corner < float(rows)))
                    throw std::runtime_error("a triangle has a corner that does not exist");
                corners.push_back(std::uint32_t(start) + std::uint32_t(corner));
            }
        } else {
            for (std::size_t i = 0; i < rows; i++)
                corners.push_back(std::uint32_t(start + i));
        }
        // Has to come before the swaps, which take corners by threes.
        if ((corners.size() - first) % 3 != 0)
            throw std::runtime_error("its triangles are incomplete");
        for (std::size_t i = first; turnAround && i < corners.size(); i += 3)
            std::swap(corners[i], corners[i + 1]);
    }

    Json text;
    std::span<const std::uint8_t> binary;
    std::size_t nodesRead = 0;
    std::map<int, std::vector<std::uint32_t>> cornersOfPaint;
    Mesh mesh;
};

}  // namespace

Mesh ReadModelFile(const std::filesystem::path& file) {
    std::ifstream stream(file, std::ios::binary);
    if (!stream)
        throw std::runtime_error("The model " + file.string() +
                                 " can't be opened. Check its name, or export it there.");
    const std::vector<std::uint8_t> bytes(std::istreambuf_iterator<char>(stream), {});
    // Errors of the JSON library are std::exception too, so a missing field or wrong type also
    // ends in a message with the file's name.
    try {
        return GltfReader(bytes).Read();
    } catch (const std::exception& error) {
        throw std::runtime_error("The model " + file.string() + " can't be read: " + error.what() +
                                 ". Export it again as binary glTF.");
    }
}
