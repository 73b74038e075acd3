#pragma once

#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "engine/PerGame.h"
#include "engine/System.h"
#include "engine/maths/Quaternion.h"
#include "engine/physics/Layers.h"

class Collider;
class Contacts;
class Joint;
class RigidBody;
class SceneObject;
class Simulation;
class TransformWatch;
class btConvexShape;

/// What a ray or a ball met.
struct Hit {
    Vector3 point;
    /// Away from the surface.
    Vector3 normal;
    float distance = 0;
    Ref<Collider> collider;
    /// What the collider is a part of: the object of its body, or its own when there is no body.
    Ref<SceneObject> object;
    /// The triangle of a mesh, and the place on its texture; -1 on other shapes.
    int triangle = -1;
    Vector2 texturePlace;
};

/// A place on something solid.
struct SurfacePoint {
    Vector3 point;
    /// Away from the surface.
    Vector3 normal;
};

enum class Triggers { Include, Skip };

/// What is solid in a game: how it moves, and what is where.
///
///     if (const auto hit = physics->Ray(muzzle, transform.Forward(), 50))
///         hit->object->Send("Burn");
///
/// Queries see every change made before them, and leave out what they start in. Their order is the same for
/// all players: shared objects first, by number, then the others by age.
class Physics : public System {
public:
    Physics();
    ~Physics() override;

    Vector3 Gravity() const;
    void SetGravity(Vector3 gravity);
    /// Lets the colliders of two layers pass through each other, or meet again.
    void IgnoreLayers(int one, int other, bool ignore = true);

    /// The nearest surface in a direction; the back of a mesh is none.
    std::optional<Hit> Ray(Vector3 from, Vector3 direction, float length, LayerMask layers = LayersForRays,
                           Triggers triggers = Triggers::Include);
    /// Where parallel rays meet what `Ray` would find for each, at a fraction of its work. Neighbours in the
    /// list start side by side.
    std::vector<std::optional<SurfacePoint>> Rays(std::span<const Vector3> from, Vector3 direction,
                                                  float length, LayerMask layers = LayersForRays,
                                                  Triggers triggers = Triggers::Include);
    /// The first surface of everything on the way, the nearest first.
    std::vector<Hit> RayAll(Vector3 from, Vector3 direction, float length, LayerMask layers = LayersForRays,
                            Triggers triggers = Triggers::Include);
    /// What a ball meets first that flies in a direction; the distance is that of its middle.
    std::optional<Hit> SphereCast(Vector3 from, float radius, Vector3 direction, float length,
                                  LayerMask layers = LayersForRays, Triggers triggers = Triggers::Include);

    // All colliders that a space touches, each once. A mesh is only its surface.
    std::vector<Ref<Collider>> InSphere(Vector3 centre, float radius, LayerMask layers = AllLayers,
                                        Triggers triggers = Triggers::Include);
    std::vector<Ref<Collider>> InBox(Vector3 centre, Vector3 halfSize,
                                     Quaternion rotation = Quaternion::Identity, LayerMask layers = AllLayers,
                                     Triggers triggers = Triggers::Include);
    std::vector<Ref<Collider>> InCapsule(Vector3 start, Vector3 end, float radius,
                                         LayerMask layers = AllLayers, Triggers triggers = Triggers::Include);

private:
    friend class CapsuleMover;
    friend class Collider;
    friend class Joint;
    friend class RigidBody;

    void StepPhysics() override;

    void Add(RigidBody& body);
    void Remove(RigidBody& body);
    void Add(Joint& joint);
    void Remove(Joint& joint);
    void ReleaseJoints(const RigidBody& body);
    void Remove(Collider& collider);
    /// Brings everything to where its transform is, and as it was last set.
    void Sync();
    void MoveTransforms();
    std::vector<Ref<Collider>> Overlapping(btConvexShape& shape, Vector3 centre, Quaternion rotation,
                                           LayerMask layers, Triggers triggers);

    std::unique_ptr<Simulation> simulation;
    std::unique_ptr<Contacts> contacts;
    std::vector<RigidBody*> bodies;
    std::vector<Joint*> joints;
    std::uint64_t colliderCount = 0;

    // What `Sync` has to look at.
    std::vector<TransformWatch*> movedBodies, movedColliders;
    std::vector<Collider*> outdated;
    std::vector<RigidBody*> unweighed;
};

/// That of the current game.
inline PerGame<Physics> physics;
