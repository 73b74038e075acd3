/*
 * Lays marks by casting a ray and placing a Decal where it hits. A component that lays its own
 * mark gets a fresh one from Dress when it is switched on, and updateMesh places it. A caster lays
 * none itself: castDecal takes or makes another component of this class in stationary mode, sets
 * its place and direction, and switches it on, which runs that same path. OnFrame follows, casts
 * or expires, depending on the mode.
 */
#include "game/spares/scenery/CreateDecalMesh.h"

#include <algorithm>

#include "engine/Game.h"
#include "engine/maths/Quaternion.h"
#include "engine/objects/Create.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Layers.h"
#include "game/foundation/utilities/Dice.h"

void CreateDecalMesh::Describe(ClassOf<CreateDecalMesh>& it) {
    it.Field("mode", &CreateDecalMesh::mode);
    it.Field("decalMeshOptions", &CreateDecalMesh::decalMeshOptions);
    it.Field("raycastingOptions", &CreateDecalMesh::raycastingOptions);
    it.Field("decalCasterOptions", &CreateDecalMesh::decalCasterOptions);
    it.Field("rotationDegrees", &CreateDecalMesh::rotationDegrees);
    it.Field("possibleDecals", &CreateDecalMesh::possibleDecals);
    it.Field("justSpawnOnce", &CreateDecalMesh::justSpawnOnce);
}

Vector3 CreateDecalMesh::calculateCastDirection() const {
    const Vector3 way = raycastingOptions.castDirection.Normalized();
    // A zero direction falls back to world forward, even when localCastDirection is set.
    if (way == Vector3::Zero)
        return Vector3::Forward;
    return raycastingOptions.localCastDirection ? transform.DirectionToWorld(way) : way;
}

void CreateDecalMesh::OnEnabled() {
    // A caster lays nothing itself, and with justSpawnOnce the first mark is kept when it is
    // switched on again.
    if (mode == Modes::decalCaster || (justSpawnOnce && meshObject))
        return;
    if (const DecalVariables& grid = decalMeshOptions; grid.randomizeRotation) {
        // A range may cross zero: from 350 to 10 the lowest becomes -10, so the draw lies between
        // -10 and 10.
        const float lowest =
            grid.minRotationDegrees - (grid.minRotationDegrees > grid.maxRotationDegrees ? 360 : 0);
        rotationDegrees = dice->Float(lowest, grid.maxRotationDegrees);
    }
    Dress();
    updateMesh();
}

void CreateDecalMesh::OnFrame() {
    if (justSpawnOnce)
        return;
    if (mode == Modes::constantDecal)
        updateMesh();
    else if (mode == Modes::decalCaster && IsTriggered())
        castDecal(decalCasterOptions.parentCastDecalsToCollider, calculateCastDirection());
    else if (despawnTime > 0 && Game::Current()->clock.HasReached(despawnTime))
        object.SetActive(false);
}

void CreateDecalMesh::OnDisabled() {
    if (justSpawnOnce)
        return;
    // Casts only when the object is switched off, not when it is being destroyed.
    if (mode == Modes::decalCaster &&
        decalCasterOptions.specialAutoTrigger == DecalCasterOptions::SpecialAutoTriggers::objectDisabled &&
        !object.IsDying())
        castDecal(decalCasterOptions.parentCastDecalsToCollider, calculateCastDirection());
    if (meshObject)
        meshObject->SetEnabled(false);
}

void CreateDecalMesh::Dress() {
    if (possibleDecals.empty())
        throw std::runtime_error("It has nothing to lay. Name a template with a Decal in possibleDecals.");
    if (meshObject)
        meshObject->object.Destroy();
    meshObject = Create(dice->Pick(possibleDecals), {.parent = object});
    // Cancels the object's own scale, so that width and height are world sizes: a scale of 2 gives
    // the child 0.5.
    const Vector3 scale = transform.WorldScale();
    meshObject->transform.SetLocalScale({1 / scale.x, 1 / scale.y, 1 / scale.z});
    // Hidden until updateMesh has found it a place.
    meshObject->SetEnabled(false);
    meshObject->size = {decalMeshOptions.decalWidth, decalMeshOptions.decalHeight};
    // 12 corners make 11 squares along a side, 121 in all.
    meshObject->squares = std::max(decalMeshOptions.decalVerticesX, decalMeshOptions.decalVerticesY) - 1;
    meshObject->highestStep = decalMeshOptions.maxVariance;
    meshObject->meets = raycastingOptions.layersToCastAgainst;
    meshObject->depth = raycastingOptions.decalMinRange;
    meshObject->lifetime = 0;
}

std::optional<Hit> CreateDecalMesh::Cast(Vector3 direction, float length) const {
    return physics->Ray(transform.Position(), direction, length,
                        LayersNamed(raycastingOptions.layersToCastAgainst) & LayersForRays,
                        raycastingOptions.raycastAgainstTriggers ? Triggers::Include : Triggers::Skip);
}

bool CreateDecalMesh::updateMesh() {
    const RaycastingOptions& rays = raycastingOptions;
    const Vector3 way = calculateCastDirection();
    const std::optional<Hit> hit = Cast(way, rays.initialRaycastDistance);
    // On a miss without hovering nothing is moved, so a constant decal keeps its last place.
    if (!meshObject || (!hit && !rays.hoverIfInitialRaycastFails))
        return false;
    const float distance = hit ? hit->distance : rays.initialRaycastDistance;
    // Without a hit there is no normal, so a hovering mark faces back along the ray, as with
    // lockPlane.
    const Vector3 out = hit && !decalMeshOptions.lockPlane ? hit->normal : -way;
    rays.Teach(*meshObject, distance);
    meshObject->transform.SetPlace(transform.Position() + way * distance,
                                   Quaternion::Look(out) * Quaternion::Euler(0, 0, rotationDegrees));
    meshObject->SetEnabled(true);
    meshObject->Project();
    return !meshObject->Corners().empty();
}

// ---- The caster

bool CreateDecalMesh::IsTriggered() {
    // The time starts at 9999, so the first throw need not wait for a usual interval. TakeTrigger
    // is not asked before the interval is over, so a request in castingDecal stays set until then.
    timeSinceAutoTrigger += FrameTime();
    if (timeSinceAutoTrigger < decalCasterOptions.autoTriggerInterval || !decalCasterOptions.TakeTrigger())
        return false;
    timeSinceAutoTrigger = 0;
    return true;
}

bool CreateDecalMesh::castDecal(bool parentCasterToTargetCollider, Vector3 rayDirection) {
    const DecalCasterOptions& options = decalCasterOptions;
    const std::optional<Hit> hit = Cast(rayDirection, options.placementRange);
    if (!hit)
        return false;
    // With a spawnNum of 0 or less each decal is new and stays out of spawnList.
    CreateDecalMesh& decal = *(options.spawnNum > 0 ? getNextDecal() : addDecal());
    // Switched off and on again because OnEnabled dresses and lays the decal; place, parent and
    // direction must be set in between.
    decal.object.SetActive(false);
    // Must come before castDirection is set below, which it would overwrite.
    if (options.updateDecalCasterOptions)
        initializeNewDecal(decal);
    decal.object.SetParent(parentCasterToTargetCollider ? Ref<SceneObject>(hit->collider->object) : nullptr);
    // The decal casts its own ray from here, by default 4 units in front of the surface.
    decal.transform.SetPosition(hit->point - rayDirection * options.distanceFromPlacementPoint);
    decal.raycastingOptions.castDirection = rayDirection;
    decal.despawnTime =
        options.despawnWithTime && options.duration > 0 ? Game::Current()->clock.Now() + options.duration : 0;
    decal.object.SetActive(true);
    return true;
}

Ref<CreateDecalMesh> CreateDecalMesh::getNextDecal() {
    // Those that lay on something have gone with it.
    std::erase_if(spawnList, [](const Ref<CreateDecalMesh>& decal) { return !decal; });
    // Without a limit, one that has expired is used again first, and the list grows when none is
    // idle.
    if (!decalCasterOptions.limitSpawns)
        for (const Ref<CreateDecalMesh>& decal : spawnList)
            if (!decal->object.IsActiveSelf())
                return decal;
    if (!decalCasterOptions.limitSpawns || std::ssize(spawnList) < decalCasterOptions.spawnNum)
        return spawnList.emplace_back(addDecal());
    // Reached only with at least spawnNum entries, so the size is not 0. With two entries the
    // turns go 0, 1, 0, 1.
    return spawnList[decalToReturn++ % spawnList.size()];
}

Ref<CreateDecalMesh> CreateDecalMesh::addDecal() {
    const Ref<SceneObject> made = CreateEmpty("Cast decal");
    // Off before the component is added; otherwise OnEnabled would run with possibleDecals still
    // empty, and Dress would throw.
    made->SetActive(false);
    const Ref<CreateDecalMesh> decal = made->Add<CreateDecalMesh>();
    initializeNewDecal(*decal);
    return decal;
}

void CreateDecalMesh::initializeNewDecal(CreateDecalMesh& decal) const {
    decal.mode = Modes::stationaryDecal;
    // With justSpawnOnce set, a pooled decal could neither be laid anew nor expire.
    decal.justSpawnOnce = false;
    decal.decalMeshOptions = decalMeshOptions;
    decal.raycastingOptions = raycastingOptions;
    // castDecal hands over a direction that is already in world space.
    decal.raycastingOptions.localCastDirection = false;
    decal.possibleDecals = possibleDecals;
}
