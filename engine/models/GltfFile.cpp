/*
 * Takes a binary glTF file apart in memory and answers questions about it for the length of one
 * callback. `Read` loads the bytes and builds a `GltfFile`, whose constructor finds the chunks and
 * walks the scene into `nodes`; then the callback asks for lists, views and tables. A table is
 * reached from its number through `Entry` and `View` to a piece of the binary chunk. That chunk is
 * a span into the buffer of `Read`, so no view may be kept after the callback. Faults are thrown
 * as bare phrases, which `Read` completes with the path.
 */
#include "engine/models/GltfFile.h"

#include <algorithm>
#include <cstring>
#include <fstream>
#include <map>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "engine/data/ParseJson.h"

namespace {

constexpr std::uint32_t JsonChunk = 0x4E4F534A;
constexpr std::uint32_t BinaryChunk = 0x004E4942;
// Bounds the recursion of `ReadNode`, so that a long chain of nodes ends in an error and not in an
// exhausted stack.
constexpr int DeepestNode = 200;

std::uint32_t Number(std::span<const std::uint8_t> from, std::size_t at) {
    std::uint32_t number = 0;
    std::memcpy(&number, &from[at], sizeof(number));
    return number;
}

std::size_t Columns(const std::string& type) {
    static const std::map<std::string, std::size_t> columns{
        {"SCALAR", 1}, {"VEC2", 2}, {"VEC3", 3}, {"VEC4", 4}, {"MAT4", 16}};
    const auto found = columns.find(type);
    if (found == columns.end())
        throw std::runtime_error("it has a table of type " + type + ", which is not supported");
    return found->second;
}

template <class Value>
void Copy(std::span<const std::uint8_t> from, std::size_t stride, float scale, GltfFile::Table& to) {
    const std::size_t row = to.columns * sizeof(Value);
    if (stride == 0)
        stride = row;
    // The last row needs only its own bytes, not a whole stride. Three rows of 12 bytes at stride
    // 16 need 2 * 16 + 12 = 44: with 44, (44 - 12) / 16 is 2 and passes; with 43 it is 1 and
    // throws. Dividing avoids a product that could overflow, and testing for rows first keeps
    // `rows - 1` from wrapping.
    if (to.rows > 0 && (from.size() < row || (from.size() - row) / stride < to.rows - 1))
        throw std::runtime_error("a table reaches past its data");
    to.values.reserve(to.rows * to.columns);
    for (std::size_t i = 0; i < to.rows * to.columns; i++) {
        Value value;
        // With 3 columns of 4 bytes at stride 16, i = 4 is row 1, column 1, at byte 20. Copied, as
        // that byte need not be aligned for its type.
        std::memcpy(&value, &from[i / to.columns * stride + i % to.columns * sizeof(Value)], sizeof(Value));
        to.values.push_back(float(value) * scale);
    }
}

Matrix PlaceOf(const Json& node) {
    // A matrix wins over separate parts; a part that is missing falls back to no move, no turn or
    // size 1.
    if (const auto m = node.find("matrix"); m != node.end()) {
        const auto numbers = m->get<std::vector<float>>();
        return GltfFile::MatrixFrom(numbers);
    }
    const Json t = node.value("translation", Json{0, 0, 0});
    const Json r = node.value("rotation", Json{0, 0, 0, 1});
    const Json s = node.value("scale", Json{1, 1, 1});
    return Matrix::Place({t.at(0), t.at(1), t.at(2)}, {r.at(0), r.at(1), r.at(2), r.at(3)},
                         {s.at(0), s.at(1), s.at(2)});
}

}  // namespace

void GltfFile::Read(const std::filesystem::path& path, const std::function<void(const GltfFile&)>& read) {
    std::ifstream stream(path, std::ios::binary);
    if (!stream)
        throw std::runtime_error("The model " + path.string() +
                                 " can't be opened. Check its name, or export it there.");
    try {
        const std::size_t size = std::filesystem::file_size(path);
        // To clear the memory first would take as long as to read the file.
        const auto bytes = std::make_unique_for_overwrite<std::uint8_t[]>(size);
        stream.read(reinterpret_cast<char*>(bytes.get()), std::streamsize(size));
        // Only the bytes that really arrived are handed on. What the callback throws is caught
        // below as well.
        read(GltfFile({bytes.get(), std::size_t(stream.gcount())}));
    } catch (const std::exception& error) {
        throw std::runtime_error("The model " + path.string() + " can't be read: " + error.what() +
                                 ". Export it again as binary glTF.");
    }
}

GltfFile::GltfFile(std::span<const std::uint8_t> bytes) {
    if (bytes.size() < 12 || std::memcmp(bytes.data(), "glTF", 4) != 0)
        throw std::runtime_error("it is no binary glTF file");
    std::span<const std::uint8_t> rest = bytes.subspan(12);
    while (rest.size() >= 8) {
        const std::uint32_t size = Number(rest, 0), kind = Number(rest, 4);
        // The loop condition promises at least 8 bytes, so the subtraction can't wrap.
        if (size > rest.size() - 8)
            throw std::runtime_error("it ends too early");
        const std::span<const std::uint8_t> chunk = rest.subspan(8, size);
        if (kind == JsonChunk)
            text = std::make_shared<Json>(
                ParseJson({reinterpret_cast<const char*>(chunk.data()), chunk.size()}, "its description"));
        if (kind == BinaryChunk)
            binary = chunk;
        rest = rest.subspan(8 + size);
    }
    if (!text || !text->is_object())
        throw std::runtime_error("it has no description");
    // The first scene counts when none is named; without any scene `at` throws. Nodes outside this
    // scene never get into `nodes`.
    const Json& scene = List("scenes").at(text->value("scene", std::size_t(0)));
    for (const Json& node : scene.value("nodes", Json::array()))
        ReadNode(node, {}, -1, 0);
}

void GltfFile::ReadNode(const Json& number, const Matrix& parent, int parentBone, int depth) {
    // In a tree each node is met once, so one more visit than there are nodes means that some node
    // came twice.
    if (nodes.size() >= List("nodes").size())
        throw std::runtime_error("its parts hang in a circle");
    if (depth > DeepestNode)
        throw std::runtime_error("its parts hang too deep below each other");
    const Json& json = Entry("nodes", number);
    // Kept as a local copy: the children push onto `nodes`, which may move its contents while they
    // still refer to this place.
    Node node{number.get<std::size_t>(), -1, parentBone, parent * PlaceOf(json)};
    if (!json.contains("skin"))
        node.bone = boneCount++;
    nodes.push_back(node);
    // Children of a node with a skin hang on the bone above it: below bone 2, such a node's child
    // gets parent bone 2.
    for (const Json& child : json.value("children", Json::array()))
        ReadNode(child, node.place, node.bone < 0 ? parentBone : node.bone, depth + 1);
}

const Json& GltfFile::List(const char* name) const {
    static const Json none = Json::array();
    const auto found = text->find(name);
    return found == text->end() ? none : *found;
}

const Json& GltfFile::Entry(const char* list, const Json& number) const {
    return List(list).at(number.get<std::size_t>());
}

// Also -1 for a node that is in the scene but has a skin.
int GltfFile::BoneOfNode(const Json& number) const {
    const auto found = std::ranges::find(nodes, number.get<std::size_t>(), &Node::number);
    return found == nodes.end() ? -1 : found->bone;
}

std::span<const std::uint8_t> GltfFile::View(const Json& number) const {
    const Json& view = Entry("bufferViews", number);
    const std::size_t start = view.value("byteOffset", std::size_t(0)), size = view.at("byteLength");
    // The start is tested first, so that the subtraction can't wrap: with 100 bytes, start 90 and
    // size 20, 20 > 10 throws.
    if (view.value("buffer", 0) != 0 || start > binary.size() || size > binary.size() - start)
        throw std::runtime_error("it refers to data outside itself");
    return binary.subspan(start, size);
}

GltfFile::Table GltfFile::ReadTable(const Json& number, Whole whole) const {
    const Json& accessor = Entry("accessors", number);
    if (accessor.contains("sparse") || !accessor.contains("bufferView"))
        throw std::runtime_error("it uses sparse tables, which are not supported");
    const Json& view = accessor["bufferView"];
    const std::size_t stride = Entry("bufferViews", view).value("byteStride", std::size_t(0));
    std::span<const std::uint8_t> data = View(view);
    // An offset past the end leaves an empty span, which `Copy` refuses as soon as there are rows.
    data = data.subspan(std::min(accessor.value("byteOffset", std::size_t(0)), data.size()));
    Table table{accessor.at("count"), Columns(accessor.at("type")), {}};
    // The caller decides this, as corner and joint numbers must stay whole. As shares, a byte of
    // 255 becomes 1; 32-bit numbers and floats are never scaled.
    const bool asShares = whole == Whole::Shares;
    switch (accessor.at("componentType").get<int>()) {
        case 5120:
            Copy<std::int8_t>(data, stride, asShares ? 1.0f / 127 : 1, table);
            break;
        case 5121:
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

// The right axis is negated twice in x: (1, 0, 0) is mirrored to (-1, 0, 0) and turned back, so a
// space without a turn stays without one.
Matrix GltfFile::ToOurs(const Matrix& space) {
    // Both the axes and what they are made of are seen in a mirror.
    return {-ToOurs(space.right), ToOurs(space.up), ToOurs(space.forward), ToOurs(space.origin)};
}

// Each column has four numbers, of which the last is dropped; the origin is at 12 to 14.
Matrix GltfFile::MatrixFrom(std::span<const float> numbers) {
    if (numbers.size() != 16)
        throw std::runtime_error("it has a matrix without 16 numbers");
    const auto column = [&](std::size_t at) {
        return Vector3{numbers[at], numbers[at + 1], numbers[at + 2]};
    };
    return {column(0), column(4), column(8), column(12)};
}
