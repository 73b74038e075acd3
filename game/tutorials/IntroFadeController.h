#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"
#include "engine/panels/Dialog.h"
#include "engine/sound/Sound.h"

class DefaultSettingsPanel;
class Drawn;
class Group;

/// Opens the game for a new player, who floats in space with the questions of a first start. Once they are
/// answered the place appears out of the dark, and its title. Nobody else sees any of it.
class IntroFadeController : public Component {
public:
    static void Describe(ClassOf<IntroFadeController>& it);

    // Set by the scene.
    Ref<DefaultSettingsPanel> defaultSettingsPanel;
    /// The darkness, which stays around the player's head while it fades.
    Ref<Drawn> sphere;
    Ref<Group> title;
    /// The place, which is not there before.
    std::vector<Ref<SceneObject>> objectsToHide;
    /// Plays with the title.
    Sound sfxTypeLocation;
    /// Tells that saved progress is being restored, in a scene without the main menu.
    Ref<Dialog> restorePanel;

    void Fade();

private:
    void OnFirstFrame() override;
    void OnLateFrame() override;

    void ShowObjects(bool on);
    void ShowTitle();
    Routine Fading();
};
