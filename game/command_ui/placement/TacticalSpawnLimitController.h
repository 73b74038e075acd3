#pragma once

#include "engine/objects/Component.h"

/// The ring around a player or a base within which a giant of that side may build. It shows while the giant
/// holds a ghost.
class TacticalSpawnLimitController : public Component {
public:
    static void Describe(ClassOf<TacticalSpawnLimitController>& it);

    enum class Type { RemotePlayer, LocalPlayer, Base };

    /// Has a radius of one metre.
    Ref<SceneObject> limitRenderer;
    Type type = Type::RemotePlayer;

    void SetSize();
    void EnableRenderer();
    void DisableRenderer();

private:
    void OnFirstFrame() override;
};
