#include "engine/look/LoadedMesh.h"

#include <filament/Box.h>
#include <filament/Engine.h>
#include <filament/IndexBuffer.h>
#include <filament/Material.h>
#include <filament/MaterialInstance.h>
#include <filament/RenderableManager.h>
#include <filament/Texture.h>
#include <filament/TextureSampler.h>
#include <filament/VertexBuffer.h>
#include <geometry/SurfaceOrientation.h>
#include <math/vec4.h>
#include <utils/Entity.h>

#include <algorithm>
#include <bit>
#include <memory>

#include "engine/look/Upload.h"

using filament::VertexAttribute;
using filament::VertexBuffer;
using filament::math::float2;
using filament::math::float3;
using filament::math::float4;
using filament::math::short4;
using filament::math::ubyte4;
using filament::math::uint3;

namespace {

/// A corner as the card gets it.
struct Corner {
    float3 position;
    short4 turn;  // of the surface: normal and direction of its textures
    float2 texturePlace;
    ubyte4 colour;
};

std::uint8_t Byte(float share) {
    return std::uint8_t(std::clamp(share, 0.0f, 1.0f) * 255 + 0.5f);
}

}  // namespace

LoadedMesh::LoadedMesh(filament::Engine& engine, const filament::Material& material, const Mesh& mesh)
    : engine(engine),
      material(material),
      parts(mesh.parts),
      paints(mesh.paints),
      lowest(ToCard(mesh.positions.at(0))),
      highest(lowest) {
    const std::size_t count = mesh.positions.size();
    std::vector<float3> positions, normals;
    std::vector<float2> places;
    for (std::size_t i = 0; i < count; i++) {
        const Vector3 p = ToCard(mesh.positions[i]), n = ToCard(mesh.normals[i]);
        positions.push_back({p.x, p.y, p.z});
        normals.push_back({n.x, n.y, n.z});
        places.push_back({mesh.texturePlaces[i].x, mesh.texturePlaces[i].y});
        lowest = {std::min(lowest.x, p.x), std::min(lowest.y, p.y), std::min(lowest.z, p.z)};
        highest = {std::max(highest.x, p.x), std::max(highest.y, p.y), std::max(highest.z, p.z)};
    }
    std::vector<uint3> triangles;
    for (std::size_t i = 0; i + 2 < mesh.corners.size(); i += 3)  // seen in a mirror they turn the other way
        triangles.push_back({mesh.corners[i], mesh.corners[i + 2], mesh.corners[i + 1]});

    const std::unique_ptr<filament::geometry::SurfaceOrientation> turns(
        filament::geometry::SurfaceOrientation::Builder()
            .vertexCount(count)
            .normals(normals.data())
            .uvs(places.data())
            .positions(positions.data())
            .triangleCount(triangles.size())
            .triangles(triangles.data())
            .build());
    std::vector<Corner> packed(count);
    turns->getQuats(&packed[0].turn, count, sizeof(Corner));
    for (std::size_t i = 0; i < count; i++) {
        const Colour c = i < mesh.colours.size() ? mesh.colours[i] : Colour{};
        packed[i].position = positions[i];
        packed[i].texturePlace = places[i];
        packed[i].colour = {Byte(c.r), Byte(c.g), Byte(c.b), 255};
    }

    using Type = VertexBuffer::AttributeType;
    points =
        VertexBuffer::Builder()
            .vertexCount(std::uint32_t(count))
            .bufferCount(1)
            .attribute(VertexAttribute::POSITION, 0, Type::FLOAT3, offsetof(Corner, position), sizeof(Corner))
            .attribute(VertexAttribute::TANGENTS, 0, Type::SHORT4, offsetof(Corner, turn), sizeof(Corner))
            .attribute(VertexAttribute::UV0, 0, Type::FLOAT2, offsetof(Corner, texturePlace), sizeof(Corner))
            .attribute(VertexAttribute::COLOR, 0, Type::UBYTE4, offsetof(Corner, colour), sizeof(Corner))
            .normalized(VertexAttribute::TANGENTS)
            .normalized(VertexAttribute::COLOR)
            .build(engine);
    points->setBufferAt(engine, 0, Upload<VertexBuffer::BufferDescriptor>(std::move(packed)));
    corners = filament::IndexBuffer::Builder()
                  .indexCount(std::uint32_t(triangles.size() * 3))
                  .bufferType(filament::IndexBuffer::IndexType::UINT)
                  .build(engine);
    corners->setBuffer(engine, Upload<filament::IndexBuffer::BufferDescriptor>(std::move(triangles)));

    std::vector<bool> isColour(mesh.textures.size());
    for (const Paint& paint : mesh.paints)
        for (const int texture : {paint.colourTexture, paint.glowTexture})
            if (texture >= 0)
                isColour.at(texture) = true;
    for (std::size_t i = 0; i < mesh.textures.size(); i++)
        textures.push_back(Load(mesh.textures[i], isColour[i]));
    white = Load(Image(1, 1, {255, 255, 255}), false);
    level = Load(Image(1, 1, {128, 128, 255}), false);
}

LoadedMesh::~LoadedMesh() {
    for (const auto& [accent, mixes] : mixed)
        for (const filament::MaterialInstance* mix : mixes)
            engine.destroy(mix);
    for (const filament::Texture* texture : textures)
        engine.destroy(texture);
    engine.destroy(white);
    engine.destroy(level);
    engine.destroy(points);
    engine.destroy(corners);
}

filament::Texture* LoadedMesh::Load(const Image& picture, bool isColour) {
    using filament::Texture;
    const int size = std::max(picture.Width(), picture.Height());
    Texture* loaded =
        Texture::Builder()
            .width(std::uint32_t(picture.Width()))
            .height(std::uint32_t(picture.Height()))
            .levels(std::uint8_t(std::bit_width(unsigned(size))))
            .format(isColour ? Texture::InternalFormat::SRGB8_A8 : Texture::InternalFormat::RGBA8)
            .build(engine);
    loaded->setImage(engine, 0,
                     Upload<Texture::PixelBufferDescriptor>(std::vector(picture.Pixels()),
                                                            Texture::Format::RGBA, Texture::Type::UBYTE));
    if (size > 1)
        loaded->generateMipmaps(engine);
    return loaded;
}

filament::MaterialInstance* LoadedMesh::Mix(const Paint& paint) const {
    using filament::TextureSampler;
    const TextureSampler sampler(TextureSampler::MinFilter::LINEAR_MIPMAP_LINEAR,
                                 TextureSampler::MagFilter::LINEAR, TextureSampler::WrapMode::REPEAT);
    filament::MaterialInstance* mix = material.createInstance();
    const auto lay = [&](const char* name, int texture, const filament::Texture* otherwise) {
        mix->setParameter(name, texture < 0 ? otherwise : textures.at(texture), sampler);
    };
    lay("colourMap", paint.colourTexture, white);
    lay("surfaceMap", paint.surfaceTexture, white);
    lay("glowMap", paint.glowTexture, white);
    lay("normalMap", paint.normalTexture, level);
    mix->setParameter("colour", float3{paint.colour.r, paint.colour.g, paint.colour.b});
    mix->setParameter("glow", float3{paint.glow.r, paint.glow.g, paint.glow.b});
    mix->setParameter("roughness", paint.roughness);
    mix->setParameter("metal", paint.metal);
    mix->setParameter("crevices", paint.hasCrevices ? 1.0f : 0.0f);
    mix->setDoubleSided(paint.bothSides);
    if (paint.bothSides)
        mix->setCullingMode(filament::MaterialInstance::CullingMode::NONE);
    return mix;
}

const LoadedMesh::Paints& LoadedMesh::PaintsWith(std::optional<Vector3> accent) {
    std::optional<std::array<float, 3>> key;
    if (accent)
        key = {accent->x, accent->y, accent->z};
    const auto [found, isNew] = mixed.try_emplace(key);
    for (std::size_t i = 0; isNew && i < parts.size(); i++) {
        Paint paint = paints.at(parts[i].paint);
        if (accent && paint.name == "Accent")
            paint.colour = {accent->x, accent->y, accent->z};
        found->second.push_back(Mix(paint));
    }
    return found->second;
}

void LoadedMesh::Dress(utils::Entity thing, const Paints& paints) const {
    filament::RenderableManager::Builder builder(parts.size());
    builder.boundingBox(
        filament::Box().set({lowest.x, lowest.y, lowest.z}, {highest.x, highest.y, highest.z}));
    for (std::size_t i = 0; i < parts.size(); i++) {
        builder.geometry(i, filament::RenderableManager::PrimitiveType::TRIANGLES, points, corners,
                         parts[i].first, parts[i].count);
        builder.material(i, paints.at(i));
    }
    // Nothing lies below flat ground; its shadow would only take precision from all others.
    builder.castShadows(highest.y > lowest.y).receiveShadows(true).build(engine, thing);
}
