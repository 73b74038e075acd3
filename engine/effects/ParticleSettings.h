#pragma once

#include <string>
#include <vector>

#include "engine/curves/Curve.h"
#include "engine/curves/Gradient.h"
#include "engine/effects/Between.h"
#include "engine/effects/EffectLook.h"

/// So many particles at once, so many seconds into each round.
struct Burst {
    float time = 0;
    int count = 1;

    static void Describe(ClassOf<Burst>& it);
};

/// All that content says about `Particles`. Lengths and speeds grow with the scale of the object.
struct ParticleSettings : EffectLook {
    enum class Source { Ball, Box };
    enum class Space { World, Local };
    enum class Facing { Eye, Forward };

    static void Describe(ClassOf<ParticleSettings>& it);

    // When they are born.
    float duration = 1;  // of a round
    bool loops = false;
    float rate = 0;  // a second
    float ratePerMetre = 0;
    std::vector<Burst> bursts;
    int most = 1000;
    /// Begins as if it had been playing for a whole life: for weather.
    bool startsFull = false;

    // Where, and how they start.
    Source source = Source::Ball;
    /// Half the size of the source along each axis.
    Vector3 extent;
    /// Degrees away from the forward axis: [0, 20] is a cone, 90 a ring, [0, 180] all around.
    Between angle;
    Between speed;
    Between lifetime{1};
    Between size{1};
    Between roll{0, 360};
    Between spin;  // degrees a second

    // How they move.
    /// In their own space they go wherever the object goes.
    Space space = Space::World;
    float gravity = 0;  // 1 falls like a stone, less than 0 rises
    /// How fast they take on the speed of the air, a second.
    float drag = 0;
    Vector3 wind;
    /// Metres a second by which eddies add to the wind.
    float swirl = 0;

    // What they meet; nothing unless layers are named.
    std::vector<std::string> meets;
    bool diesOnContact = false;
    float bounce = 0.3f;  // the share of its speed that one keeps

    // How they look from birth (0) to death (1), as factors. What has no keys stays as it is.
    Curve sizeOverLife;
    Curve glowOverLife;
    Gradient colourOverLife;
    /// Toward the eye, or across the forward axis as a ring on the ground is.
    Facing facing = Facing::Eye;
    /// Draws each one out backward by the way that it makes in so many seconds.
    float stretch = 0;
    /// They fade out over so many metres above the height at which the object stood, and so don't cut into
    /// the ground.
    float softFloor = 0;
    /// Nearer to the eyes than so many metres they thin out, and nobody sees them from half of that: for what
    /// splashes about, and would fill the picture.
    float clearOfEyes = 0;
};
