#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"
#include "game/effects/culling/Renderers.h"

class OcclusionManager;

/// Boxes that together are one inside, such as a cave. Some things are drawn only while the head is in it,
/// others only while it is not.
class OcclusionGroup : public Component {
public:
    static void Describe(ClassOf<OcclusionGroup>& it);

    bool PlayerStartsOutside = true;
    /// On a map: once that is built, it finds by itself what is inside, and which other boxes touch its own.
    bool AutoInit = false;
    std::vector<Ref<OcclusionManager>> occlusionVolumes;
    std::vector<Ref<SceneObject>> InsideGameObjects, OutsideGameObjects;

    /// Their meshes belong to it from now on.
    void Add(const std::vector<Ref<SceneObject>>& inside, const std::vector<Ref<SceneObject>>& outside);

private:
    void OnCreated() override { playerInVolume = !PlayerStartsOutside; }
    void OnFirstFrame() override;
    void InitOcclusionGroup();
    void SetRenderersList();
    void GetOverlappingTriggers();
    void CheckPlayerInVolume();
    void Show() const;

    Renderers insideRenderers, outsideRenderers;
    bool playerInVolume = true;
};
