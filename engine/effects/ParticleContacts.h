#pragma once

#include <span>
#include <vector>

#include "engine/effects/Particle.h"
#include "engine/effects/ParticleSettings.h"
#include "engine/maths/Matrix.h"
#include "engine/objects/SceneObject.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Contact.h"
#include "engine/physics/Layers.h"

/// All that hit one object in one frame.
struct ParticleTouch {
    /// The object of the collider's body, or its own when there is no body.
    Ref<SceneObject> object;
    std::vector<ContactPoint> points;
};

/// All that came into one watched collider in one frame, by their places in the world.
struct ParticleEntry {
    Ref<Collider> collider;
    std::vector<Vector3> positions;
};

/// Follows the particles of one frame along their ways, lets them bounce, and collects what they meet.
class ParticleContacts {
public:
    static constexpr std::size_t MostWatched = 32;

    /// `space` leads from where the particles are to the world.
    ParticleContacts(const ParticleSettings& settings, LayerMask layers,
                     std::span<const Ref<Collider>> watched, const Matrix& space);

    /// For one that has just moved.
    void Follow(Particle& particle, Vector3 before);

    std::vector<ParticleTouch> touches;
    std::vector<ParticleEntry> entries;

private:
    void Collide(Particle& particle, Vector3 from);
    void Watch(Particle& particle, Vector3 from);

    const ParticleSettings& settings;
    LayerMask layers;
    std::span<const Ref<Collider>> watched;
    Matrix space;
};
