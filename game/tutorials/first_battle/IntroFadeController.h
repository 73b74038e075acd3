#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"
#include "engine/panels/Dialog.h"
#include "engine/sound/Sound.h"

class DefaultSettingsPanel;
class Drawn;
class Group;
class SurvivalIntroController;

/// Opens the game for a new player, who is alone in an empty hall with the questions of a first start. Once
/// they are answered the whole place appears out of the dark, and its title. Nobody else sees any of it. The
/// first battle, which asks nothing, opens in the same way for everybody.
class IntroFadeController : public Component {
public:
    static void Describe(ClassOf<IntroFadeController>& it);

    // Set by the scene.
    /// Without it nothing is asked.
    Ref<DefaultSettingsPanel> defaultSettingsPanel;
    /// Begins with the light; may be none.
    Ref<SurvivalIntroController> introController;
    /// The darkness, which stays around the player's head while it fades.
    Ref<Drawn> sphere;
    Ref<Group> title;
    /// What is not there before.
    std::vector<Ref<SceneObject>> objectsToHide;
    /// Plays with the title.
    Sound sfxTypeLocation;
    /// Tells that saved progress is being restored, in a scene without the main menu.
    Ref<Dialog> restorePanel;

    void Fade();

private:
    void OnFirstFrame() override;
    void OnLateFrame() override;

    /// A newcomer's next place is the first battle.
    void Leave();
    Routine OpenBattle();
    void ShowObjects(bool on);
    void ShowTitle();
    Routine Fading();
};
