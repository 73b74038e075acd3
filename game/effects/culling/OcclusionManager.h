#pragma once

#include <vector>

#include "engine/maths/Vector.h"
#include "engine/objects/SceneObject.h"
#include "game/effects/culling/Renderers.h"

class OcclusionGroup;

/// A box that shows or hides things while the player stands in it; or one of the boxes of an
/// `OcclusionGroup`.
class OcclusionManager : public Component {
public:
    static void Describe(ClassOf<OcclusionManager>& it);

    /// With one it does nothing by itself.
    Ref<OcclusionGroup> masterGroup;
    bool EnterVolumeHidesObjects = false;
    /// After a second things are as for a player outside. Otherwise they stay until the first one enters.
    bool RunInitialization = false;
    /// The meshes of the first are switched; the second are switched whole.
    std::vector<Ref<SceneObject>> GameObjects, SetActiveGameObjects;
    /// The box is its cube of one metre; none is this object.
    Ref<SceneObject> colliderTransform;

    /// The head is; its faces count as outside.
    bool IsPlayerInVolume() const;
    /// The scenery that touches the unturned box of this object; or that of its parent, if that is the one
    /// given.
    std::vector<Ref<SceneObject>> GetOverlappingObjects(const SceneObject& parentTransform) const;
    void ActivateRenderers(bool activate) const;

private:
    void OnFirstFrame() override;
    void SetRenderersList();
    void ColliderContainsPointInvoke();
    bool Contains(Vector3 point) const;

    Renderers renderers;
    bool playerInVolume = false;
};
