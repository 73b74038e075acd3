#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

class DoomGlow;

/// Builds all glows below it, in every frame, into the one `BuiltMesh` on its object.
class DoomGlowManager : public Component {
public:
    static void Describe(ClassOf<DoomGlowManager>& it);

    /// It takes instead all glows that have no manager above them, whenever they appear.
    bool takesStrays = false;

private:
    void OnFirstFrame() override;
    void OnLateFrame() override;

    std::vector<Ref<DoomGlow>> glows;
};
