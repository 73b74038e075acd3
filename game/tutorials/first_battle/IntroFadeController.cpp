/*
 * Leads by one of two ways into the same fade. With a settings panel that is needed, the place
 * stays hidden until the panel reports that it is done, and then the player either travels on to
 * the first battle or sees the fade here. Without a panel the fade waits for the loading screen to
 * go. Title and darkness run side by side from then on, and the lessons, if there are any, start
 * with them.
 */
#include "game/tutorials/first_battle/IntroFadeController.h"

#include "engine/panels/Group.h"
#include "engine/scenery/Drawn.h"
#include "engine/sound/Sounds.h"
#include "engine/time/Routine.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/foundation/utilities/CoreUtils.h"
#include "game/menu/DefaultSettingsPanel.h"
#include "game/menu/MainMenuController.h"
#include "game/player/movement/RigTravel.h"
#include "game/tutorials/NewcomerQuestion.h"
#include "game/tutorials/first_battle/SurvivalIntroController.h"

void IntroFadeController::Describe(ClassOf<IntroFadeController>& it) {
    it.Field("defaultSettingsPanel", &IntroFadeController::defaultSettingsPanel);
    it.Field("introController", &IntroFadeController::introController);
    it.Field("sphere", &IntroFadeController::sphere);
    it.Field("title", &IntroFadeController::title);
    it.Field("objectsToHide", &IntroFadeController::objectsToHide);
    it.Field("sfxTypeLocation", &IntroFadeController::sfxTypeLocation);
    it.Field("restorePanel", &IntroFadeController::restorePanel);
}

void IntroFadeController::OnFirstFrame() {
    title->object.SetActive(false);
    if (!defaultSettingsPanel) {
        Start(OpenBattle());
        return;
    }
    // A panel that is there but not needed means that nothing is hidden and no fade starts from
    // here.
    if (!DefaultSettingsPanel::IsNeeded())
        return;
    ShowObjects(false);
    defaultSettingsPanel->onSettingsCompleted.Add(*this, &IntroFadeController::Leave);
}

void IntroFadeController::OnLateFrame() {
    if (const Ref<SceneObject> eyes = CoreUtils::GetMainCameraGO(); eyes && sphere->object.IsActiveSelf())
        sphere->transform.SetPosition(eyes->transform.Position());
}

void IntroFadeController::ShowObjects(bool on) {
    for (const Ref<SceneObject>& hidden : objectsToHide)
        hidden->SetActive(on);
}

void IntroFadeController::ShowTitle() {
    title->object.SetActive(true);
    if (!sfxTypeLocation.IsNone())
        sounds->PlayAt(sfxTypeLocation, transform.Position());
}

void IntroFadeController::Leave() {
    // Whoever travels on gets no fade in this scene, so its objects stay hidden until they are
    // gone.
    if (*CoreSceneLoader::LeadsToFirstBattle && NewcomerQuestion::IsNewcomer())
        MainMenuController::instance->Visit(CoreSceneLoader::RescueIntroScene);
    else
        Fade();
}

Routine IntroFadeController::OpenBattle() {
    // On a slow machine, title and first words would else be over before anything can be seen.
    co_await Until([] { return !RigTravel::IsBehindLoadingScreen(); });
    Fade();
}

void IntroFadeController::Fade() {
    // The title comes while the sphere is still about five sixths dark: half a second of three has
    // passed.
    constexpr float UntilTheTitle = 0.5f;
    Delay(UntilTheTitle, &IntroFadeController::ShowTitle);
    Start(Fading());
    if (introController)
        introController->InitAssistant();
}

Routine IntroFadeController::Fading() {
    constexpr float SphereSeconds = 3, TitleSeconds = 1, TitleStays = 5;
    // Opaque before it is switched on, so that no paler colour shows first.
    sphere->SetColour("colour", {0, 0, 0, 1});
    sphere->object.SetActive(true);
    // The first picture of a whole place takes a while, and the press should show at once.
    co_await NextFrame();
    // Switched on behind full darkness. The wait after it keeps the slow frame out of the fade,
    // where one of 0.6 seconds would take off a fifth of the darkness at once.
    ShowObjects(true);
    co_await NextFrame();
    for (float left = 1; left > 0; left -= FrameTime() / SphereSeconds) {
        sphere->SetColour("colour", {0, 0, 0, left});
        co_await NextFrame();
    }
    sphere->object.SetActive(false);
    // Counted from the end of the darkness: the title, there since half a second, stands for about
    // seven and a half seconds before its own fade of one second.
    co_await Seconds(TitleStays);
    for (float left = 1; left > 0; left -= FrameTime() / TitleSeconds) {
        title->SetAlpha(left);
        co_await NextFrame();
    }
    title->object.SetActive(false);
}
