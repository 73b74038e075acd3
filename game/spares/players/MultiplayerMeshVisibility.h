#pragma once

#include "engine/objects/SceneObject.h"

/// Shows a part of a networked object to its owner alone, to the others alone, or to all. Kept for things
/// that look different to who owns them.
class MultiplayerMeshVisibility : public Component {
public:
    static void Describe(ClassOf<MultiplayerMeshVisibility>& it) {
        it.Field("MeshToHide", &MultiplayerMeshVisibility::MeshToHide);
        it.Field("VisibilityMode", &MultiplayerMeshVisibility::VisibilityMode);
        it.Field("VisibleOnStart", &MultiplayerMeshVisibility::VisibleOnStart);
    }

    enum class NetVisibility { OnlyMe, OnlyThem, Both };

    Ref<SceneObject> MeshToHide;
    NetVisibility VisibilityMode = NetVisibility::OnlyThem;
    bool VisibleOnStart = true;

private:
    void OnFirstFrame() override {
        const NetVisibility notForThisPlayer = IsMine() ? NetVisibility::OnlyThem : NetVisibility::OnlyMe;
        MeshToHide->SetActive(VisibleOnStart && VisibilityMode != notForThisPlayer);
    }
};
