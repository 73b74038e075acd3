#pragma once

#include "engine/PerGame.h"
#include "engine/objects/Component.h"

/// The way from scene to scene. Each scene has its own.
class CoreSceneLoader : public Component {
public:
    static void Describe(ClassOf<CoreSceneLoader>& it);

    static inline Instance<CoreSceneLoader> instance;

    /// The level starts anew.
    void ReloadCurrentLevel();

private:
    void OnCreated() override { instance = *this; }
};
