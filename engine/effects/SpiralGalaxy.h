#pragma once

#include "engine/effects/StarField.h"
#include "engine/scenery/TextureAsset.h"

/// A galaxy of stars that have a place, flat and one metre in radius, times the object's scale. Each star
/// follows an orbit of its own. The orbits are a little oval, and each is turned against the next: where they
/// crowd, one sees two arms, through which the stars pass.
class SpiralGalaxy : public Component {
public:
    static void Describe(ClassOf<SpiralGalaxy>& it);

    // Read when the stars are first asked for.
    int count = 9000;
    int seed = 1;

    /// Of its largest stars, in metres.
    float grain = 0.01f;
    float brightness = 1;
    /// By how many degrees the outermost orbit is turned against the innermost.
    float winding = 258;
    /// How far orbits are from round: from 0 to 0.2.
    float ovality = 0.18f;
    /// Degrees a second at the rim; further in, a round takes less time.
    float pace = 0.5f;

    /// What shines and what is dark between the stars, seen from above up to the rim; and how much of that is
    /// seen.
    TextureAsset gas;
    float gasCover = 1;

    /// The `place` of each holds its orbit's radius, where on that it begins, in radians, and its height.
    const std::shared_ptr<const std::vector<Star>>& Stars();
    /// Others than those from the seed.
    void SetStars(std::vector<Star> others);

private:
    std::shared_ptr<const std::vector<Star>> stars;
};
