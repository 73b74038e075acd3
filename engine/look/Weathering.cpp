/*
 * Turns the climate and the clock into numbers for shaders. Times are wrapped in double precision
 * before they become floats, so that movement stays smooth however long the game runs.
 */
#include "engine/look/Weathering.h"

#include <cmath>

#include "engine/Game.h"
#include "engine/look/Upload.h"
#include "engine/maths/Numbers.h"
#include "engine/scenery/Climate.h"

// What isn't outdoors gets zeros, and props get snow without wind or leaves. Past both returns,
// whatever isn't grass is a tree.
std::array<filament::math::float4, 4> WeatheringOf(Material::Outdoors outdoors) {
    using enum Material::Outdoors;
    if (outdoors == No)
        return {};
    const Climate& now = *climate;
    const Climate::Snow& snow = outdoors == Grass  ? now.grassSnow
                                : outdoors == Tree ? now.treeSnow
                                                   : now.propSnow;
    const filament::math::float4 lying{snow.intensity, snow.offset, snow.contrast, snow.from};
    if (outdoors == Prop)
        return {lying, {}, {}, {}};

    const Climate::Sway& sway = outdoors == Grass ? now.grassSway : now.treeSway;
    const Vector3 push = ToCard(now.wind.Flat().Normalized()) * sway.amplitude;
    // The shader's slowest wave comes round after ten turns.
    const auto phase = float(std::fmod(Game::Current()->clock.Now() * sway.speed, 20.0 * Pi));
    const Climate::Foliage& leaves = now.foliage;
    return {lying,
            {push.x, push.z, phase, sway.scale},
            {sway.stiffness, outdoors == Grass ? 1 : 0.2f, leaves.tint, leaves.tintTile},
            {leaves.occlusion, leaves.translucency, leaves.translucencyDistance, 0}};
}

// Whole tiles are dropped, and the sign stays: after 30 seconds the four are 0.33, 0.72, -0.5 and
// 0.99.
filament::math::float4 DriftOfWaves() {
    const double now = Game::Current()->clock.Now();
    const auto moved = [&](double tilesInSecond) { return float(std::fmod(now * tilesInSecond, 1.0)); };
    return {moved(0.011), moved(0.024), moved(-0.05), moved(0.033)};
}

// Heights from 0 to 16 become 0 to 0.98, and those outside are clamped. The root gives low heights
// more of the range: 4 becomes 0.49.
float HeightAsCover(float height) {
    return std::sqrt(Clamp01(height / 16)) * 0.98f;
}
