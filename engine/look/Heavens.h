#pragma once

#include <array>
#include <memory>
#include <optional>

#include "engine/data/Image.h"
#include "engine/maths/Quaternion.h"
#include "engine/scenery/Air.h"
#include "engine/scenery/Lights.h"
#include "engine/scenery/Planet.h"

/// All that lies around a scene and lights it from afar.
struct Heavens {
    Air air;
    /// The pictures that the air and the planet name; null where they name none.
    std::shared_ptr<const Image> sky, lightFrom, planetMap;

    struct Sun : SunLight {
        Vector3 toward = Vector3::Up;  // from the scene to the sun

        bool operator==(const Sun&) const = default;
    };
    /// Strength 0 puts one out. Only the first throws shadows.
    std::array<Sun, 2> suns{{{{.strength = 0}}, {{.strength = 0}}}};

    std::optional<PlanetLook> planet;
    Quaternion toPlanet;

    bool operator==(const Heavens&) const = default;
};
