#pragma once

#include <string>
#include <vector>

#include "engine/objects/SceneObject.h"

/// Chooses among the heads and the bodies that an avatar's template has. A name that it lacks leaves the
/// look.
class AvatarSkinController : public Component {
public:
    static void Describe(ClassOf<AvatarSkinController>& it);

    /// Set by the template: objects named as their skins, of which one is active.
    std::vector<Ref<SceneObject>> heads, bodies;

    void SetHeadSkin(const std::string& name) const { ShowOnly(heads, name); }
    void SetBodyMaterialSkin(const std::string& name) const { ShowOnly(bodies, name); }

private:
    static void ShowOnly(const std::vector<Ref<SceneObject>>& skins, const std::string& name);
};
