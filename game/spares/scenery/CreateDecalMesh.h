#pragma once

#include <optional>
#include <vector>

#include "engine/effects/Decal.h"
#include "engine/maths/Vector.h"
#include "engine/objects/SceneObject.h"
#include "engine/physics/Physics.h"
#include "game/spares/scenery/DecalCasterOptions.h"
#include "game/spares/scenery/DecalVariables.h"
#include "game/spares/scenery/RaycastingOptions.h"

/// Lays a `Decal` on whatever lies in its cast direction: once, in every frame so that it follows its object,
/// or as a caster that throws many from a pool. Kept for marks that a template brings along.
class CreateDecalMesh : public Component {
public:
    static void Describe(ClassOf<CreateDecalMesh>& it);

    enum class Modes { constantDecal, decalCaster, stationaryDecal };

    Modes mode = Modes::constantDecal;
    DecalVariables decalMeshOptions;
    RaycastingOptions raycastingOptions;
    DecalCasterOptions decalCasterOptions;
    /// About the cast direction.
    float rotationDegrees = 0;
    /// Templates with a `Decal`, of which each mark takes one by chance.
    std::vector<Ref<Decal>> possibleDecals;
    /// It is laid when it is first switched on, and does nothing more: it neither follows nor casts.
    bool justSpawnOnce = true;

    /// None until it was laid, and on a caster.
    Ref<Decal> meshObject;
    /// The pool of a caster.
    std::vector<Ref<CreateDecalMesh>> spawnList;

    Vector3 calculateCastDirection() const;
    /// False when it has found nothing to lie on, and stays as it was.
    bool updateMesh();
    /// Of a caster; false when the ray meets nothing.
    bool castDecal(bool parentCasterToTargetCollider, Vector3 rayDirection);

private:
    void OnEnabled() override;
    void OnFrame() override;
    void OnDisabled() override;

    void Dress();
    std::optional<Hit> Cast(Vector3 direction, float length) const;
    bool IsTriggered();
    Ref<CreateDecalMesh> getNextDecal();
    Ref<CreateDecalMesh> addDecal();
    void initializeNewDecal(CreateDecalMesh& decal) const;

    float timeSinceAutoTrigger = 9999;
    /// Game time at which a cast one goes back to its pool; 0 is never.
    double despawnTime = 0;
    std::size_t decalToReturn = 0;
};
