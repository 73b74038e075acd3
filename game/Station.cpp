/*
 * Joins one game to the window, headset, input devices and loudspeakers of the machine, and drives
 * it frame by frame. AwaitFrame comes first and waits for the right moment, then Step measures the
 * time passed, reads the window, steps the game and shows the result in the headset. The scene
 * view belongs to the game, so it is touched inside game.Do. A missing headset is no failure: the
 * game goes on in the window.
 */
#include "game/Station.h"

#include <cstdlib>

#include "engine/headset/HeadsetDevice.h"
#include "engine/input/GamePadInput.h"
#include "engine/input/GameWindow.h"
#include "engine/input/Input.h"
#include "engine/input/WindowInput.h"
#include "engine/look/Screen.h"
#include "engine/scenery/GameScreen.h"
#include "engine/sound/Loudspeakers.h"
#include "engine/sound/Sounds.h"
#include "game/GameView.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/menu/MainMenuController.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/movement/RigTravel.h"

namespace {

/// It goes with the game that it shows.
PerGame<std::unique_ptr<SceneView>> view;

// Any exception becomes a text in `problem` and a null pointer, so the constructor carries on
// without a headset.
std::shared_ptr<HeadsetDevice> FindHeadset(std::string& problem) {
    try {
        HeadsetDevice::PrepareGraphics();
        return std::make_shared<HeadsetDevice>();
    } catch (const std::exception& error) {
        problem = error.what();
        return nullptr;
    }
}

}  // namespace

Station::Station(const GameSettings& settings, int width, int height)
    : window(std::make_shared<GameWindow>("Keltars", width, height)),
      headset(FindHeadset(headsetProblem)),
      renderer(window->Handle(), headset ? headset->Graphics().Context() : nullptr),
      game(settings) {
    game.Do([&] {
        *gameWindow = window;
        ChooseView();
        // Rules that spare a slow machine would change the game for all who draw by software.
        gameScreen->hasGraphicsCard = HasGraphicsCard();
        if (gameScreen->hasGraphicsCard)
            game.clock.pinnedFrameRate = 0;
        input->sources = {std::make_shared<WindowInput>(window), std::make_shared<GamePadInput>()};
        sounds->device = OpenLoudspeakers(gameScreen->hasGraphicsCard ? SoundDelay::Short : SoundDelay::Safe);
        // A headset object can exist and still have a problem. It is then kept, so that
        // SeekHeadset can try it again.
        if (headset)
            headsetProblem = headset->Problem();
        if (!headsetProblem.empty())
            LogInfo("Playing without a headset: " + headsetProblem);
        if (!headset)
            return;
        input->sources.push_back(headset);
        // The first scene asks what kind it is.
        headset->Read(*input);
    });
}

Station::~Station() = default;

// Runs every frame, and usually returns early. It builds a view when there is none yet, or when
// the quality settings or a slow renderer call for the other kind.
void Station::ChooseView() {
    const Quality& quality = gameScreen->quality;
    const bool isPlain = quality.isPlain || (quality.sparesProcessor && renderer.IsSlow());
    if (*view && renderer.IsPlain() == isPlain)
        return;
    // The old view goes before the renderer changes its kind, and the new one is made after.
    view->reset();
    renderer.SetPlain(isPlain);
    *view = ViewGame(renderer);
}

void Station::SeekHeadset() {
    // Success is silent. Otherwise the log is told, and then the menu or, without one, the player,
    // if either exists.
    if (headset && headset->Seek())
        return;
    LogInfo("There is still no headset: " + (headset ? headset->Problem() : headsetProblem));
    const std::string title = LocalizationManager::GetText("NoHeadset");
    if (MainMenuController::instance)
        MainMenuController::instance->ShowMessage(title, LocalizationManager::GetText("NoHeadsetHelp"));
    else if (ZelvorPlayerController::instance)
        RigTravel::TellPlayer(*ZelvorPlayerController::instance, title);
}

// Never returns.
void Station::EndWithoutScreen() {
    // The view is released, not reset, so its destructor doesn't run when the game goes.
    game.Do([] {
        gameScreen->photographer = nullptr;
        std::ignore = view->release();
    });
    // _Exit runs no destructors, so the game is ended by hand. Nothing may touch it after this.
    game.~Game();
    // The renderer would wait for the screen.
    std::_Exit(1);
}

// Only one of the two may wait, or the frame would be held up twice.
void Station::AwaitFrame() {
    bool hasWaited = false;
    game.Do([&] { hasWaited = headset && headset->AwaitFrame(); });
    if (!hasWaited)
        pace.Await(window->RefreshRate());
}

// After pace.Await at 60 Hz this gives an even 16.7 ms, even when the thread woke up to about 4 ms
// late. After a longer delay, or a wait for the headset, it is the time measured.
void Station::Step() {
    Step(pace.Begin());
}

void Station::Step(float seconds) {
    // What is pressed while the frame waits counts in it.
    window->Update();
    if (window->HasLostScreen())
        EndWithoutScreen();
    game.Do([&] {
        ChooseView();
        // Some desktops take only one picture a second from a window that nobody sees.
        (*view)->width = window->IsMinimised() ? 0 : window->Width();
        (*view)->height = window->Height();
        gameScreen->refreshRate = window->RefreshRate();
    });
    game.Step(seconds);
    game.Do([&] {
        // F6 does nothing while a headset runtime is in use.
        if (input->headset.runtime.empty() && input->Get(Key::F6).wentDown)
            SeekHeadset();
    });
    // Comes after the game's step, so the eyes see this frame. The view is looked up at the time
    // of drawing, since ChooseView may have replaced it.
    if (headset)
        game.Do([&] { headset->Show([](std::span<const EyePicture> eyes) { (*view)->DrawEyes(eyes); }); });
}

bool Station::IsClosed() const {
    return window->IsClosed();
}
