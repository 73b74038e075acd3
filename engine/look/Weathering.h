#pragma once

#include <math/vec4.h>

#include <array>

#include "engine/scenery/Material.h"

/// What the game's climate does to a material at this moment, as weather.glsl reads it.
std::array<filament::math::float4, 4> WeatheringOf(Material::Outdoors outdoors);

/// By how much the larger and the smaller waves of all water have moved by now, in tiles of their map.
filament::math::float4 DriftOfWaves();

/// A mesh that is joined with others loses its origin, so its corners carry their heights as their cover.
float HeightAsCover(float height);
