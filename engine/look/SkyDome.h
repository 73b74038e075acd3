#pragma once

#include <memory>
#include <optional>

#include "engine/look/Heavens.h"
#include "engine/look/Owned.h"
#include "engine/look/Sight.h"
#include "engine/look/Sky.h"
#include "engine/look/Textures.h"

/// What is seen behind all things: the sky with its suns and its planet, or a plain colour.
class SkyDome {
public:
    /// Layers of the library, of which a view sees one; all things are on layer 1.
    static constexpr std::uint8_t SkyLayer = 2, ClearLayer = 4;

    SkyDome(filament::Engine& engine, filament::Scene& scene, bool isPlain);
    ~SkyDome();

    /// A new picture costs some milliseconds, all else nothing.
    void Show(const Heavens& heavens);
    /// Before a frame begins.
    void SetBackground(const Sight& sight);

private:
    void ShowPlanet(const Heavens& heavens);
    /// The air before the planet is that beside it, without its clouds and stars.
    void ShowAirBefore(const PlanetLook& planet, const Quaternion& turn);

    filament::Engine& engine;
    filament::Scene& scene;
    const Textures::Holds holds;
    // What the textures were made from; `shown` is `picture`, or what was painted without one.
    std::shared_ptr<const Image> picture, shown, planetPicture;
    std::optional<Sky> painted;
    LoadedTexture panorama, planetMap;
    Owned<filament::Material> material;
    Owned<filament::VertexBuffer> points;
    Owned<filament::IndexBuffer> triangle;
    OwnedEntity entity;
    Owned<filament::Skybox> clear;
};
