#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"
#include "engine/panels/Dialog.h"
#include "engine/scenery/Materials.h"
#include "engine/sound/Sound.h"

class DefaultSettingsPanel;
class Drawn;
class Group;

/// Opens the game for a new player: all is dark but the questions of a first start. Once they are answered
/// the place appears, and its title. Nobody else sees any of it.
class IntroFadeController : public Component {
public:
    static void Describe(ClassOf<IntroFadeController>& it);

    // Set by the scene.
    Ref<DefaultSettingsPanel> defaultSettingsPanel;
    /// The darkness, which stays around the player's head.
    Ref<Drawn> sphere;
    /// What it is made of while it fades.
    MaterialAsset fadingSphere;
    Ref<Group> title;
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
