/*
 * Tests the way that a particle made in this frame, from its place before to its place now,
 * against solid things and watched colliders. Follow converts the start to world space and runs
 * Collide, then Watch. Hits are gathered by object and entries by collider, for the owner to read
 * after the last particle.
 */
#include "engine/effects/ParticleContacts.h"

#include <algorithm>

#include "engine/physics/Physics.h"

namespace {

/// How large a particle is to what it meets, and how far from a surface it comes to lie.
constexpr float Radius = 0.01f;

// A cheap test before asking physics: the ball around the way's middle that holds the whole way
// must reach the bounds.
bool IsNearWay(const Bounds& bounds, Vector3 from, Vector3 to) {
    const Vector3 middle = (from + to) / 2;
    return Distance(bounds.Nearest(middle), middle) <= Distance(from, middle) + Radius;
}

template <class Entry, class Key>
Entry& EntryFor(std::vector<Entry>& list, Key Entry::*member, const Key& key) {
    const auto known = std::ranges::find(list, key, member);
    return known != list.end() ? *known : list.emplace_back(Entry{key});
}

}  // namespace

// One bit of `inside` stands for each slot, so those beyond 32 are dropped. Settings and the
// watched list are not copied and must outlive this.
ParticleContacts::ParticleContacts(const ParticleSettings& settings, LayerMask layers,
                                   std::span<const Ref<Collider>> watched, const Matrix& space)
    : settings(settings),
      layers(layers),
      watched(watched.first(std::min(watched.size(), MostWatched))),
      space(space) {}

void ParticleContacts::Follow(Particle& particle, Vector3 before) {
    // Comes first, as a bounce moves the particle back to the surface and so shortens the way that
    // Watch sees.
    if (layers != 0)
        Collide(particle, space.Point(before));
    if (!watched.empty())
        Watch(particle, space.Point(before));
}

void ParticleContacts::Collide(Particle& particle, Vector3 from) {
    const Vector3 way = space.Point(particle.position) - from;
    const float length = way.Length();
    if (length == 0)
        return;
    const std::optional<Hit> hit = physics->Ray(from, way / length, length, layers, Triggers::Skip);
    if (!hit)
        return;
    EntryFor(touches, &ParticleTouch::object, hit->object).points.push_back({hit->point, hit->normal});

    const Matrix back = space.Inverse();
    const Vector3 velocity = space.Vector(particle.velocity);
    particle.position = back.Point(hit->point + hit->normal * Radius);
    // Mirrored, then slowed: 10 down onto level ground with bounce 0.5 becomes 5 up.
    particle.velocity =
        back.Vector(velocity - hit->normal * (2 * Dot(velocity, hit->normal))) * settings.bounce;
    if (settings.diesOnContact)
        particle.age = particle.lifetime;
}

void ParticleContacts::Watch(Particle& particle, Vector3 from) {
    const Vector3 to = space.Point(particle.position);
    // Cleared first, so that a collider no longer met loses its bit and can be entered again.
    const std::uint32_t wasInside = std::exchange(particle.inside, 0);
    for (std::size_t slot = 0; slot < watched.size(); ++slot) {
        const Ref<Collider>& collider = watched[slot];
        if (!collider || !collider->IsOn() || !IsNearWay(collider->WorldBounds(), from, to))
            continue;
        // The whole way counts, or a fast one would pass unseen.
        const auto met = physics->InCapsule(from, to, Radius, LayerBit(collider->object.layer));
        if (std::ranges::find(met, collider) == met.end())
            continue;
        particle.inside |= 1u << slot;
        if (!(wasInside & 1u << slot))
            EntryFor(entries, &ParticleEntry::collider, collider).positions.push_back(to);
    }
}
