#pragma once

#include <cstddef>
#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/classes/Json.h"
#include "engine/maths/Matrix.h"

/// A binary glTF file (.glb) while it is read: its description, its tables of numbers, and the order of its
/// nodes, which become the bones of the model.
class GltfFile {
public:
    /// Hands the file to `read`. Whatever goes wrong throws `std::runtime_error` that names the file.
    static void Read(const std::filesystem::path& path, const std::function<void(const GltfFile&)>& read);

    /// One of the lists in the description; empty when there is none.
    const Json& List(const char* name) const;
    const Json& Entry(const char* list, const Json& number) const;
    std::span<const std::uint8_t> View(const Json& number) const;

    /// Numbers of a table, widened to floats.
    struct Table {
        std::size_t rows = 0;
        std::size_t columns = 0;
        std::vector<float> values;

        Vector3 Row3(std::size_t row) const {
            return {values[row * columns], values[row * columns + 1], values[row * columns + 2]};
        }
    };
    /// Whole numbers count as shares of 1, or as they are.
    enum class Whole { Shares, Numbers };
    Table ReadTable(const Json& number, Whole whole = Whole::Shares) const;

    /// A node of the scene, parents first. What only holds a mesh that bones bend is no bone.
    struct Node {
        std::size_t number = 0;  // in the file
        int bone = -1;
        int parentBone = -1;
        Matrix place;  // within the model, in the file's own space
    };
    const std::vector<Node>& Nodes() const { return nodes; }
    /// -1 when the node is none.
    int BoneOfNode(const Json& number) const;

    /// Models of these files face +z as ours do, but have x on their left.
    static Vector3 ToOurs(Vector3 place) { return {-place.x, place.y, place.z}; }
    static Quaternion ToOurs(Quaternion turn) { return {turn.x, -turn.y, -turn.z, turn.w}; }
    static Matrix ToOurs(const Matrix& space);
    /// From 16 numbers, column by column.
    static Matrix MatrixFrom(std::span<const float> numbers);

private:
    explicit GltfFile(std::span<const std::uint8_t> bytes);
    void ReadNode(const Json& number, const Matrix& parent, int parentBone, int depth);

    std::shared_ptr<Json> text;
    std::span<const std::uint8_t> binary;
    std::vector<Node> nodes;
    int boneCount = 0;
};
