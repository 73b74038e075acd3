#pragma once

#include <array>
#include <map>
#include <optional>
#include <vector>

#include "engine/models/Mesh.h"

namespace filament {
class Engine;
class IndexBuffer;
class Material;
class MaterialInstance;
class Texture;
class VertexBuffer;
}  // namespace filament
namespace utils {
class Entity;
}

/// A mesh in the memory of the graphics card, shared by all things that show it.
class LoadedMesh {
public:
    LoadedMesh(filament::Engine& engine, const filament::Material& material, const Mesh& mesh);
    ~LoadedMesh();
    LoadedMesh(const LoadedMesh&) = delete;
    LoadedMesh& operator=(const LoadedMesh&) = delete;

    using Paints = std::vector<filament::MaterialInstance*>;  // one a part

    void Dress(utils::Entity thing, const Paints& paints) const;
    /// As the mesh itself is painted, but for what is called "Accent" when a colour for that is given.
    const Paints& PaintsWith(std::optional<Vector3> accent);
    /// A paint for a single thing; whoever asks destroys it.
    filament::MaterialInstance* Mix(const Paint& paint) const;

private:
    filament::Texture* Load(const Image& picture, bool isColour);

    filament::Engine& engine;
    const filament::Material& material;
    filament::VertexBuffer* points = nullptr;
    filament::IndexBuffer* corners = nullptr;
    std::vector<filament::Texture*> textures;
    filament::Texture* white = nullptr;
    filament::Texture* level = nullptr;
    std::vector<Mesh::Part> parts;
    std::vector<Paint> paints;
    std::map<std::optional<std::array<float, 3>>, Paints> mixed;  // by accent
    Vector3 lowest;
    Vector3 highest;
};
