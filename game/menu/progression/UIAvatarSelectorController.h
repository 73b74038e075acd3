#pragma once

#include <string>

#include "engine/panels/Selector.h"

class AvatarSkinController;

/// The page on which the player chooses a body, its head and its skin. The rig wears the choice at once, and
/// so does a figure beside the page.
class UIAvatarSelectorController : public Component {
public:
    static void Describe(ClassOf<UIAvatarSelectorController>& it);

    Ref<Selector> heads, skins;
    /// From the template "Figure on show".
    Ref<SceneObject> figure;

    /// With its own head and skin.
    void SelectAvatar(const std::string& name);
    void SelectAvatarHeadSkin(const std::string& headSkin);
    void SelectAvatarBodySkin(const std::string& bodySkin);

private:
    void OnFirstFrame() override;

    void Show();
    void DressFigure();

    Ref<AvatarSkinController> shown;
};
