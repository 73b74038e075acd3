#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/effects/LineLook.h"
#include "engine/look/effects/EffectPictures.h"
#include "engine/look/effects/Patch.h"
#include "engine/maths/Matrix.h"

class Particles;

/// Turns particles and lines into patches for one viewer, and sorts them all together from far to near.
///
/// They face where the viewer is, not how he is turned, and so hold still when he tilts his head; both his
/// eyes see the same ones.
class Sprites {
public:
    /// Patches that are about equally far ahead.
    struct Band {
        std::size_t first = 0;
        std::size_t count = 0;
        float depth = 0;
    };

    /// Forgets all patches. A plain picture does without those that take much of it and hardly show.
    void Begin(const Matrix& eye, bool isPlain = false);
    void Add(const Particles& particles, const EffectSheet& sheet);
    /// The points are in the world; `up` matters to flat lines. The picture has run `shift` times its length
    /// toward the end.
    void Add(const LineLook& look, std::span<const Vector3> points, Vector3 up, double shift, int sheet);

    /// All patches from far to near, and their bands in the same order.
    std::vector<Patch> Sorted(std::vector<Band>& bands);

private:
    struct Key {
        std::uint32_t farness;
        std::uint32_t patch;
    };

    Patch& AddPatch(float distance);
    void Sort();

    Vector3 eye;
    Vector3 ahead;
    bool isPlain = false;
    std::vector<Patch> patches;
    std::vector<Key> keys, sorted;
};
