/*
 * Turns the scene of a glTF file into one `Mesh`. Both public functions go through `Read`, which
 * runs a `MeshReader` while the file is open. It takes pictures, then materials, then nodes, as
 * each step checks its numbers against what the one before has put into the mesh. Every part of a
 * node appends its places to the shared lists, while its corners are gathered by level and paint
 * and joined at the end. Places and normals pass from the file's space to the engine's on the way.
 */
#include "engine/models/ModelFile.h"

#include <algorithm>
#include <map>
#include <nlohmann/json.hpp>
#include <optional>
#include <stdexcept>

#include "engine/models/GltfFile.h"

namespace {

// Model files can't ask for more light than this share of what lamps and eyes are to give.
constexpr float FullGlow = 3;

// Good for one `Read`, which moves the mesh out. It only borrows the file, so it must not outlive
// the callback that got it.
class MeshReader {
public:
    /// Without `enough` for pictures it leaves those out.
    MeshReader(const GltfFile& file, std::optional<int> enough) : file(file), enough(enough) {}

    Mesh Read() {
        if (enough)
            for (const Json& image : file.List("images"))
                mesh.textures.push_back(std::make_shared<Image>(ReadTexture(image)));
        // Comes after the pictures, because `TextureOf` checks against them, and before the nodes,
        // because `ReadCorners` may add paints behind those of the file.
        for (const Json& material : file.List("materials"))
            mesh.paints.push_back(ReadPaint(material));
        for (const GltfFile::Node& node : file.Nodes())
            ReadNode(node);
        // Makes an empty level 0 when there is none, so a file with nothing but coarser levels is
        // refused below.
        Join(levels[0], mesh.corners, mesh.parts);
        // The map is sorted, so the levels come ever coarser. Gaps close: LOD1 and LOD3 alone
        // become the first and second entry.
        for (const auto& [number, level] : levels) {
            if (number == 0)
                continue;
            Mesh::Level& joined = mesh.coarser.emplace_back();
            Join(level, joined.corners, joined.parts);
        }
        if (mesh.corners.empty())
            throw std::runtime_error("it holds no triangles");
        return std::move(mesh);
    }

private:
    using CornersOfPaints = std::map<int, std::vector<std::uint32_t>>;

    // Lays the corners of each paint end to end. With 6 corners for paint 0 and 3 for paint 2, the
    // parts are {0, 0, 6} and {2, 6, 3}.
    static void Join(const CornersOfPaints& level, std::vector<std::uint32_t>& all,
                     std::vector<Mesh::Part>& parts) {
        for (const auto& [paint, corners] : level) {
            parts.push_back({paint, std::uint32_t(all.size()), std::uint32_t(corners.size())});
            all.insert(all.end(), corners.begin(), corners.end());
        }
    }

    /// 2 for "Hull LOD2" and for "Hull_LOD2.001", as Blender calls a second one.
    static int LevelOf(const std::string& name) {
        // In "Hull LOD2" the mark is at 5 and the digit at 8. Without a mark, `npos` + 3 wraps
        // round to 2, which the test for more than 3 rejects; a name that begins with the mark
        // gives 3 and is level 0 too.
        const std::size_t digit = name.rfind("LOD") + 3;
        const bool isLevel = digit > 3 && digit < name.size() && name[digit] >= '1' && name[digit] <= '3';
        return isLevel ? name[digit] - '0' : 0;
    }

    // Call it only when `enough` is set, as it is dereferenced here.
    Image ReadTexture(const Json& image) const {
        if (!image.contains("bufferView"))
            throw std::runtime_error("its pictures are separate files; export them into the .glb");
        const std::span<const std::uint8_t> packed = file.View(image["bufferView"]);
        return Image::Decode({reinterpret_cast<const char*>(packed.data()), packed.size()},
                             "its picture " + image.value("name", ""), *enough);
    }

    // Goes from the material's index through the texture to its image. The pictures were read in
    // the order of the images, so that number fits `mesh.textures` too. It is -1 when there is no
    // such texture or pictures are left out.
    int TextureOf(const Json& owner, const char* name) const {
        const auto found = owner.find(name);
        if (found == owner.end() || !enough)
            return -1;
        const int image = file.Entry("textures", found->at("index")).at("source");
        if (image < 0 || std::size_t(image) >= mesh.textures.size())
            throw std::runtime_error("a material asks for a picture that is missing");
        return image;
    }

    static Colour ColourOf(const Json& owner, const char* name, Colour fallback) {
        const auto found = owner.find(name);
        if (found == owner.end())
            return fallback;
        // Three numbers, as a glow has, get an alpha of 1.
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
        // A material that doesn't say counts as full metal, as glTF has it, unlike a `Paint` made
        // without a material, which has 0.
        paint.metal = surface.value("metallicFactor", 1.0f);
        const std::string cover = material.value("alphaMode", "");
        paint.cover = cover == "MASK"    ? Paint::Cover::Cutout
                      : cover == "BLEND" ? Paint::Cover::SeenThrough
                                         : Paint::Cover::Whole;
        paint.bothSides = material.value("doubleSided", false);
        paint.colourTexture = TextureOf(surface, "baseColorTexture");
        paint.surfaceTexture = TextureOf(surface, "metallicRoughnessTexture");
        paint.normalTexture = TextureOf(material, "normalTexture");
        paint.glowTexture = TextureOf(material, "emissiveTexture");
        // Crevices are read from the red of the surface picture, so they count only when both are
        // the same picture. The first test matters without pictures, when both would be -1 and
        // look equal.
        paint.hasCrevices = paint.surfaceTexture >= 0 && material.contains("occlusionTexture") &&
                            TextureOf(material, "occlusionTexture") == paint.surfaceTexture;
        return paint;
    }

    void ReadNode(const GltfFile::Node& node) {
        const Json& description = file.List("nodes").at(node.number);
        if (!description.contains("mesh"))
            return;
        // Kept in a member for `ReadCorners`, which files the triangles under it.
        level = LevelOf(description.value("name", ""));
        const Json& shape = file.Entry("meshes", description["mesh"]);
        const Json names = shape.value("extras", Json::object()).value("targetNames", Json::array());
        for (const Json& part : shape.at("primitives")) {
            if (part.value("mode", 4) != 4)
                continue;  // points and lines are helpers of the modelling program
            // Taken before `ReadPart` appends. `ReadShapes` and `ReadHolds` count the places from
            // here to the end as those of this part, so they must run after it and before the next
            // part.
            const std::size_t start = mesh.positions.size();
            // What bones bend lies in the space of the whole model, wherever its node is.
            const bool isBent = description.contains("skin");
            const Matrix place = isBent ? Matrix() : node.place;
            ReadPart(part, place);
            ReadShapes(part, names, start, place);
            if (isBent)
                ReadHolds(part, file.Entry("skins", description["skin"]), start);
            else
                mesh.holds.resize(mesh.positions.size(), {{std::uint16_t(node.bone)}});
        }
    }

    void ReadPart(const Json& part, const Matrix& place) {
        const Json& attributes = part.at("attributes");
        const std::size_t start = mesh.positions.size();
        const GltfFile::Table positions = file.ReadTable(attributes.at("POSITION"));
        const GltfFile::Table normals = file.ReadTable(attributes.at("NORMAL"));
        if (positions.columns != 3 || normals.columns != 3 || normals.rows != positions.rows)
            throw std::runtime_error("its positions and normals do not fit each other");
        // Negative when the node mirrors its mesh. The cross products below then point normals
        // inward, and the sign turns them back.
        const float side = Dot(Cross(place.right, place.up), place.forward) < 0 ? -1 : 1;
        for (std::size_t i = 0; i < positions.rows; i++) {
            const Vector3 n = normals.Row3(i);
            // Normals must stay upright on the surface under uneven scales, which the plain axes
            // wouldn't do. With x scaled by 2, the normal (1, 1, 0) becomes (1, 2, 0), still at a
            // right angle to the stretched slope (2, -1, 0). The length is mended below.
            const Vector3 turned = Cross(place.up, place.forward) * n.x +
                                   Cross(place.forward, place.right) * n.y +
                                   Cross(place.right, place.up) * n.z;
            mesh.positions.push_back(GltfFile::ToOurs(place.Point(positions.Row3(i))));
            mesh.normals.push_back(GltfFile::ToOurs(turned * side).Normalized());
        }
        ReadExtras(attributes, positions.rows);
        // Going to the engine's space mirrors the triangles, so their order must be turned round,
        // unless the node has mirrored them already.
        ReadCorners(part, start, positions.rows, side > 0);
    }

    // Appends one entry for each place even if the file has none, so that these lists stay as long
    // as the positions. Missing colours are white.
    void ReadExtras(const Json& attributes, std::size_t rows) {
        const GltfFile::Table places =
            attributes.contains("TEXCOORD_0") ? file.ReadTable(attributes["TEXCOORD_0"]) : GltfFile::Table{};
        const GltfFile::Table colours =
            attributes.contains("COLOR_0") ? file.ReadTable(attributes["COLOR_0"]) : GltfFile::Table{};
        if ((places.rows != 0 && (places.rows != rows || places.columns != 2)) ||
            (colours.rows != 0 && (colours.rows != rows || colours.columns < 3)))
            throw std::runtime_error("its texture places or colours do not fit its positions");
        for (std::size_t i = 0; i < rows; i++) {
            // glTF counts from the top of a picture, the mesh from the bottom: 0.25 becomes 0.75.
            mesh.texturePlaces.push_back(
                places.rows ? Vector2{places.values[i * 2], 1 - places.values[i * 2 + 1]} : Vector2{});
            const Vector3 c = colours.rows ? colours.Row3(i) : Vector3::One;
            mesh.colours.push_back({c.x, c.y, c.z, colours.columns == 4 ? colours.values[i * 4 + 3] : 1});
        }
    }

    void ReadCorners(const Json& part, std::size_t start, std::size_t rows, bool turnAround) {
        int paint = part.value("material", -1);
        // Each part without a usable material gets a fresh default paint, added at the end so that
        // earlier numbers stay valid.
        if (paint < 0 || std::size_t(paint) >= mesh.paints.size()) {
            paint = int(mesh.paints.size());
            mesh.paints.push_back({});
        }
        std::vector<std::uint32_t>& corners = levels[level][paint];
        // The list may already hold triangles of other parts with this paint; the checks and the
        // turning below must touch only the new ones.
        const std::size_t first = corners.size();
        if (part.contains("indices")) {
            const GltfFile::Table numbers = file.ReadTable(part["indices"], GltfFile::Whole::Numbers);
            if (numbers.columns != 1)
                throw std::runtime_error("its corners are no single numbers");
            for (const float corner : numbers.values) {
                // Written as a negation so that a corner that is not a number is refused too.
                // Numbers count within the part: with `start` at 100, corner 2 becomes 102.
                if (!(corner >= 0 && corner < float(rows)))
                    throw std::runtime_error("a triangle has a corner that does not exist");
                corners.push_back(std::uint32_t(start) + std::uint32_t(corner));
            }
        } else {
            for (std::size_t i = 0; i < rows; i++)
                corners.push_back(std::uint32_t(start + i));
        }
        if ((corners.size() - first) % 3 != 0)
            throw std::runtime_error("its triangles are incomplete");
        // Swapping two corners turns the triangle over: 0, 1, 2 becomes 1, 0, 2.
        for (std::size_t i = first; turnAround && i < corners.size(); i += 3)
            std::swap(corners[i], corners[i + 1]);
    }

    void ReadHolds(const Json& part, const Json& skin, std::size_t start) {
        // Joint numbers in the table count within the skin's list, which holds node numbers. With
        // joints 7 and 9, a 1 means node 9, and this list gives its bone.
        std::vector<int> bones;
        for (const Json& joint : skin.at("joints"))
            bones.push_back(file.BoneOfNode(joint));
        const Json& attributes = part.at("attributes");
        const GltfFile::Table joints = file.ReadTable(attributes.at("JOINTS_0"), GltfFile::Whole::Numbers);
        const GltfFile::Table shares = file.ReadTable(attributes.at("WEIGHTS_0"));
        const std::size_t rows = mesh.positions.size() - start;
        if (joints.rows != rows || shares.rows != rows || joints.columns != 4 || shares.columns != 4)
            throw std::runtime_error("its bones do not fit its positions");
        for (std::size_t i = 0; i < rows; i++) {
            Hold hold;
            float all = 0;
            for (std::size_t j = 0; j < 4; j++) {
                // All four joints must be valid, even those with a share of 0; a number beyond the
                // skin's list throws from `at`.
                const int bone = bones.at(std::size_t(joints.values[i * 4 + j]));
                if (bone < 0)
                    throw std::runtime_error("it follows a bone that is not in its scene");
                hold.bones[j] = std::uint16_t(bone);
                hold.shares[j] = std::max(shares.values[i * 4 + j], 0.0f);
                all += hold.shares[j];
            }
            // Guards the division, and refuses shares that are not numbers as well.
            if (!(all > 0))
                throw std::runtime_error("a place of it follows no bone");
            // Brings the sum to 1: shares of 0.5 and 0.25 become 2/3 and 1/3.
            for (float& share : hold.shares)
                share /= all;
            mesh.holds.push_back(hold);
        }
    }

    void ReadShapes(const Json& part, const Json& names, std::size_t start, const Matrix& place) {
        const Json targets = part.value("targets", Json::array());
        for (std::size_t i = 0; i < targets.size(); i++) {
            const GltfFile::Table positions = file.ReadTable(targets[i].at("POSITION"));
            const GltfFile::Table normals =
                targets[i].contains("NORMAL") ? file.ReadTable(targets[i]["NORMAL"]) : GltfFile::Table{};
            const std::size_t rows = mesh.positions.size() - start;
            if (positions.columns != 3 || positions.rows != rows ||
                (normals.rows != 0 && (normals.columns != 3 || normals.rows != rows)))
                throw std::runtime_error("a blend shape does not fit its positions");
            // Shapes are found by name, so a target without one in `targetNames` throws. The
            // reference holds only until another shape is added, so it is fetched anew for each
            // target.
            BlendShape& shape = ShapeCalled(names.at(i).get<std::string>());
            for (std::size_t row = 0; row < rows; row++) {
                // Targets hold differences, not places, hence `Vector` where `ReadPart` uses
                // `Point`.
                const Vector3 move = GltfFile::ToOurs(place.Vector(positions.Row3(row)));
                const Vector3 turn =
                    normals.rows ? GltfFile::ToOurs(place.Vector(normals.Row3(row))) : Vector3::Zero;
                // Places that don't change are left out, which keeps the list short.
                if (move != Vector3::Zero || turn != Vector3::Zero)
                    shape.changes.push_back({std::uint32_t(start + row), move, turn});
            }
        }
    }

    /// Parts of one model that share the name of a shape change together.
    BlendShape& ShapeCalled(const std::string& name) {
        const auto found = std::ranges::find(mesh.shapes, name, &BlendShape::name);
        if (found != mesh.shapes.end())
            return *found;
        mesh.shapes.push_back({name, {}});
        return mesh.shapes.back();
    }

    const GltfFile& file;
    const std::optional<int> enough;
    // By level, then by paint; both sorted, which sets the order of the joined parts.
    std::map<int, CornersOfPaints> levels;
    int level = 0;  // of the node that is being read
    Mesh mesh;
};

Mesh Read(const std::filesystem::path& path, std::optional<int> enough) {
    Mesh mesh;
    // The mesh must be finished inside the callback, as the file's bytes are gone afterwards.
    GltfFile::Read(path, [&](const GltfFile& file) { mesh = MeshReader(file, enough).Read(); });
    return mesh;
}

}  // namespace

Mesh ReadModelFile(const std::filesystem::path& path, int enough) {
    return Read(path, enough);
}

Mesh ReadModelShape(const std::filesystem::path& path) {
    // The empty value stands for no pictures, so none is decoded and the paints have no textures.
    return Read(path, {});
}
