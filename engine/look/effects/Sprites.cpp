#include "engine/look/effects/Sprites.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <numeric>

#include "engine/effects/Particles.h"
#include "engine/look/Upload.h"
#include "engine/maths/Geometry.h"
#include "engine/maths/Numbers.h"

namespace {

/// What is thinner than this share of its distance would flicker between pixels. It is drawn so wide, and
/// fainter.
constexpr float Thinnest = 0.0022f;

/// Nobody sees what covers less.
constexpr float Faintest = 0.02f;

constexpr std::array<Vector2, 4> Places{{{0, 0}, {1, 0}, {1, 1}, {0, 1}}};

// The bits of a float are ordered as it is. Its power of two and the next 13 bits tell a distance to
// a part in 8,000.
constexpr int FineBits = 13;
constexpr int DroppedBits = 23 - FineBits;

std::uint32_t Farness(float distance) {
    return std::bit_cast<std::uint32_t>(std::clamp(distance, 0.25f, 4000.0f)) >> DroppedBits;
}

float Factor(const Curve& curve, float share) {
    return curve.keys.empty() ? 1 : curve.At(share);
}

/// Some direction across another one, level where it can be.
Vector3 Across(Vector3 direction) {
    const float level = std::sqrt(direction.x * direction.x + direction.z * direction.z);
    return level > 1e-4f ? Vector3{direction.z, 0, -direction.x} / level : Vector3::Right;
}

}  // namespace

void Sprites::Begin(const Matrix& place, bool plain) {
    isPlain = plain;
    eye = place.origin;
    ahead = place.forward.Normalized();
    patches.clear();
    keys.clear();
}

Patch& Sprites::AddPatch(float distance) {
    keys.push_back({Farness(distance), std::uint32_t(patches.size())});
    return patches.emplace_back();
}

void Sprites::Add(const Particles& particles, const EffectSheet& sheet) {
    const Matrix space = particles.ToWorld();
    const float scale = space.forward.Length();
    const bool facesEye = particles.facing == Particles::Facing::Eye;
    const Vector3 forward = particles.transform.Forward();
    const float softness = particles.softFloor * particles.transform.World().forward.Length();
    const Vector2 shown = sheet.high - sheet.low;
    for (const Particle& particle : particles.Alive()) {
        const float share = particle.age / particle.lifetime;
        const float size = particle.size * scale * Factor(particles.sizeOverLife, share);
        const Vector3 tail = space.Vector(particle.velocity) * std::min(particles.stretch, particle.age);
        const Vector3 middle = space.Point(particle.position) - tail / 2;
        const float distance = Distance(middle, eye);
        if (!(distance > 0 && size > 0 && Dot(middle - eye, ahead) > -size - tail.Length()))
            continue;

        const float width = std::max(size, distance * Thinnest);
        Colour colour = particles.colour * particles.colourOverLife.At(share);
        colour.a *= size / width;
        // Smoke that drifts into the face thins out, and an explosion beside it does not blind. Of a long veil
        // of snow, not only the middle can do so.
        if (facesEye) {
            const float nearest = Distance(NearestOnSegment(middle - tail / 2, middle + tail / 2, eye), eye);
            colour.a *= Clamp01(nearest / size * 2 - 0.5f);
            if (particles.clearOfEyes > 0)
                colour.a *= Clamp01(nearest / particles.clearOfEyes * 2 - 1);
        }

        const float glow = particles.glow * Factor(particles.glowOverLife, share);
        const float strength = std::max(glow, 1.0f);
        // In a haze that fills the picture several times over, each patch shows next to nothing, but the
        // processor paints it all the same.
        if (const float area = width * (width + tail.Length()) / (distance * distance); isPlain && facesEye)
            colour.a *= Clamp01(2 - area / (colour.a * strength));
        if (!(colour.a * strength > Faintest))
            continue;

        const Vector3 normal = facesEye ? (middle - eye) / distance : forward;
        const Vector3 seenTail = tail - normal * Dot(tail, normal);
        Vector3 right = Across(normal), along;
        if (const float length = seenTail.Length(); length > 1e-5f) {
            right = seenTail / length;
            along = tail / 2;
        } else {
            const float turn = (particle.roll + particle.spin * particle.age) * ToRadians;
            right = right * std::cos(turn) + Cross(normal, right) * std::sin(turn);
        }
        along += right * (width / 2);
        const Vector3 up = Cross(normal, right) * (width / 2);

        Patch& patch = AddPatch(distance);
        for (std::size_t i = 0; i < patch.size(); ++i) {
            const Vector2 place = sheet.low + Vector2{shown.x * Places[i].x, shown.y * Places[i].y};
            const Vector3 at = middle + along * (place.x * 2 - 1) + up * (place.y * 2 - 1);
            const float height = softness > 0 ? (at.y - particle.floor) / softness : 1;
            patch[i] = {ToCard(at), place, colour, float(sheet.number), glow, particles.covers, height};
        }
    }
}

void Sprites::Add(const LineLook& look, std::span<const Vector3> points, Vector3 up, double shift,
                  int sheet) {
    float length = 0;
    for (std::size_t i = 1; i < points.size(); ++i)
        length += Distance(points[i - 1], points[i]);
    if (!(length > 0 && std::isfinite(length)))
        return;

    const auto scrolled = float(std::fmod(shift, 1.0));
    std::array<PatchCorner, 2> before;
    float covered = 0;
    for (std::size_t i = 0; i < points.size(); ++i) {
        const Vector3 at = points[i], last = points[i > 0 ? i - 1 : 0];
        const Vector3 next = points[std::min(i + 1, points.size() - 1)];
        covered += Distance(last, at);
        const float share = covered / length, wanted = Blend(look.startWidth, look.endWidth, share);
        const float width = std::max({wanted, Distance(at, eye) * Thinnest, 1e-6f});
        Colour colour = look.colour * look.colourAlong.At(share);
        colour.a *= std::max(wanted, 0.0f) / width;

        const Vector3 direction = (at - last).Normalized() + (next - at).Normalized();
        const Vector3 side = Cross(look.isFlat ? -up : at - eye, direction).Normalized() * (width / 2);
        const float along = (look.tile > 0 ? covered / look.tile : share) - scrolled;
        const std::array<PatchCorner, 2> edge{
            {{ToCard(at - side), {along, 0}, colour, float(sheet), look.glow, look.covers},
             {ToCard(at + side), {along, 1}, colour, float(sheet), look.glow, look.covers}}};
        if (i > 0)
            AddPatch(Distance((at + last) / 2, eye)) = {before[0], edge[0], edge[1], before[1]};
        before = edge;
    }
}

/// Digit by digit, which keeps equally far ones in their order, so that they don't flicker.
void Sprites::Sort() {
    constexpr int DigitBits = 9;
    const std::uint32_t farthest = Farness(INFINITY);
    sorted.resize(keys.size());
    for (const int shift : {0, DigitBits}) {
        const auto digit = [&](Key key) {
            return (farthest - key.farness) >> shift & ((1 << DigitBits) - 1);
        };
        std::array<std::uint32_t, 1 << DigitBits> places{};
        for (const Key key : keys)
            ++places[digit(key)];
        std::exclusive_scan(places.begin(), places.end(), places.begin(), 0u);
        for (const Key key : keys)
            sorted[places[digit(key)]++] = key;
        keys.swap(sorted);
    }
}

std::vector<Patch> Sprites::Sorted(std::vector<Band>& bands) {
    Sort();
    bands.clear();
    std::vector<Patch> all;
    all.reserve(keys.size());
    for (const Key key : keys) {
        // Each band reaches twice as far as the next.
        const float depth = std::bit_cast<float>(key.farness >> FineBits << 23) * 1.4f;
        if (bands.empty() || bands.back().depth != depth)
            bands.push_back({.first = all.size(), .depth = depth});
        ++bands.back().count;
        all.push_back(patches[key.patch]);
    }
    return all;
}
