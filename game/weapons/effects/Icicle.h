#pragma once

#include "engine/objects/SceneObject.h"

/// A block of ice on the ground, or around an actor, which is frozen until the block breaks. The actor beside
/// it lets weapons break it.
class Icicle : public Component {
public:
    static void Describe(ClassOf<Icicle>& it);

    /// Seconds for which it holds an actor, and for which it stands alone.
    float freezeTime = 5, meltTime = 20;

    /// As its owner: around the actor with this view, for all.
    void SetIcicleParent(int viewId);
    /// On every peer.
    void Break();

private:
    void OnCreated() override;
    void OnDisabled() override;

    void SetIcicleParentNetworked(int viewId);
    void Release();
};
