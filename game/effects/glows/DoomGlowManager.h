#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

class DoomGlow;

/// Builds all glows below it, in every frame, into the one `BuiltMesh` on its object.
class DoomGlowManager : public Component {
public:
    static void Describe(ClassOf<DoomGlowManager>&) {}

private:
    void OnCreated() override;
    void OnLateFrame() override;

    std::vector<Ref<DoomGlow>> glows;
};
