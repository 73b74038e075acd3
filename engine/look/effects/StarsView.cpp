#include "engine/look/effects/StarsView.h"

#include <filament/Box.h>
#include <filament/IndexBuffer.h>
#include <filament/Material.h>
#include <filament/MaterialInstance.h>
#include <filament/RenderableManager.h>
#include <filament/Scene.h>
#include <filament/VertexBuffer.h>
#include <math/mat3.h>
#include <math/mat4.h>

#include <numeric>

#include "engine/Game.h"
#include "engine/look/Upload.h"
#include "engine/maths/Numbers.h"
#include "engine/objects/Find.h"
#include "engine/scenery/Planet.h"

using filament::IndexBuffer;
using filament::VertexAttribute;
using filament::VertexBuffer;

namespace {

filament::math::float3 Column(Vector3 ours) {
    const Vector3 on = ToCard(ours);
    return {on.x, on.y, on.z};
}

}  // namespace

StarsView::StarsView(filament::Engine& engine, filament::Scene& world, filament::Material& material,
                     const std::vector<Star>& stars, Turn turn)
    : world(world), paint(Own(engine, material.createInstance())), thing(engine) {
    using Type = VertexBuffer::AttributeType;
    const auto count = std::uint32_t(stars.size());
    points =
        Own(engine,
            VertexBuffer::Builder()
                .vertexCount(count)
                .bufferCount(1)
                .attribute(VertexAttribute::POSITION, 0, Type::FLOAT3, offsetof(Star, place), sizeof(Star))
                .attribute(VertexAttribute::COLOR, 0, Type::FLOAT4, offsetof(Star, colour), sizeof(Star))
                .build(engine));
    points->setBufferAt(engine, 0, Upload<VertexBuffer::BufferDescriptor>(std::vector(stars)));

    std::vector<std::uint32_t> indices(count);
    std::iota(indices.begin(), indices.end(), 0);
    order =
        Own(engine,
            IndexBuffer::Builder().indexCount(count).bufferType(IndexBuffer::IndexType::UINT).build(engine));
    order->setBuffer(engine, Upload<IndexBuffer::BufferDescriptor>(std::move(indices)));

    filament::RenderableManager::Builder(1)
        .geometry(0, filament::RenderableManager::PrimitiveType::POINTS, points.get(), order.get())
        .material(0, paint.get())
        .boundingBox({{0, 0, 0}, {1, 1, 1}})
        .culling(false)
        .receiveShadows(false)
        .priority(std::uint8_t(turn))
        .build(engine, thing);
}

void StarsView::Hide() {
    world.remove(thing);
}

void StarsView::Show(const StarField& field, int pictureHeight) {
    world.addEntity(thing);
    const Quaternion turn = field.transform.Rotation();
    paint->setParameter(
        "turn", filament::math::mat3f(Column(turn.Right()), Column(turn.Up()), Column(turn.Forward())));
    // A small picture has more stars in each pixel.
    const float crowding = std::min(float(pictureHeight) / 720, 1.0f);
    paint->setParameter("brightness", field.brightness * crowding * crowding);
    paint->setParameter("haze", std::sin(field.haze * ToRadians));

    // A planet is painted on the sky, and has no depth that would hide them.
    filament::math::float4 hidden{0, 0, 0, 1};
    for (const Ref<Planet>& planet : FindAll<Planet>())
        if (planet->IsOn()) {
            hidden = {Column(planet->transform.Forward()), std::cos(planet->size / 2 * ToRadians)};
            break;
        }
    paint->setParameter("planet", hidden);
}

void StarsView::Show(const SpiralGalaxy& galaxy) {
    using filament::math::float4;
    world.addEntity(thing);
    const Matrix& place = galaxy.transform.World();
    paint->setParameter(
        "frame", filament::math::mat4f(float4(Column(place.right), 0), float4(Column(place.up), 0),
                                       float4(Column(place.forward), 0), float4(Column(place.origin), 1)));
    paint->setParameter("grain", galaxy.grain);
    paint->setParameter("brightness", galaxy.brightness);
    paint->setParameter("winding", galaxy.winding * ToRadians);
    paint->setParameter("ovality", galaxy.ovality);
    paint->setParameter("turned", float(Game::Current()->clock.Now() * galaxy.pace * ToRadians));
}
