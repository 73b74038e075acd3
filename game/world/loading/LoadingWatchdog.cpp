/*
 * Bounds the time behind the loading screen and gives a guest a way out by hand. Showing the
 * screen starts a routine that checks for arrival at shrinking intervals, and hiding it stops the
 * routine. If the routine gets to its end, it hides the screen itself and sends a player who
 * hasn't arrived to the menu. Apart from that, quick presses of the menu button are counted frame
 * by frame.
 */
#include "game/world/loading/LoadingWatchdog.h"

#include <algorithm>

#include "engine/content/Scenes.h"
#include "engine/input/Input.h"
#include "engine/network/Network.h"
#include "engine/time/Clock.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/foundation/travel/LoadingCompositorManager.h"
#include "game/match/results/MultiplayerScoreBoardController.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/world/WorldBuilder.h"

namespace {

// The scene of a map can be there while its builder is still at work, so both are asked.
bool IsLevelOnItsWay() {
    return network->IsLoadingScene() || (WorldBuilder::instance && !WorldBuilder::instance->worldLoaded);
}

}  // namespace

void LoadingWatchdog::OnCreated() {
    const Ref<LoadingCompositorManager> screen = object.Get<LoadingCompositorManager>();
    screen->Shown.Add(*this, &LoadingWatchdog::Watch);
    screen->Hidden.Add(*this, &LoadingWatchdog::Rest);
}

void LoadingWatchdog::OnFrame() {
    constexpr double InARow = 0.75;
    constexpr int Insistent = 6;
    if (!input->Get("Menu").wentDown)
        return;
    LoadingCompositorManager& screen = *LoadingCompositorManager::instance;
    // Whoever has led there may have gone since.
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    const bool isLeftBehind = network->Client().IsOnline() && network->Client().IsInRoom() &&
                              !(rig && rig->myCharacter) && screen.SecondsShown() == 0;
    const Ref<MultiplayerScoreBoardController> board = MultiplayerScoreBoardController::instance;
    if (!(isLeftBehind || CoreSceneLoader::IsFollower()) || (board && board->IsOnItsWay()))
        return;
    const double now = Game::Current()->clock.RealNow();
    // Each gap is measured from the press before: presses at 10.0, 10.5 and 11.0 count 1, 2 and 3,
    // and one at 12.0 starts again at 1.
    timesPressed = now - std::exchange(pressedAt, now) < InARow ? timesPressed + 1 : 1;
    if (timesPressed < Insistent)
        return;
    screen.ShowAtOnce();
    CoreSceneLoader::FallBackToMenu("");
}

void LoadingWatchdog::Watch() {
    // A showing during a running watch keeps the old deadline, so showing the screen again can't
    // prolong the wait.
    if (watching.IsDone())
        deadline = Game::Current()->clock.RealNow() + LongestWait;
    watching.Stop();
    watching = Start(CheckHideLoadingScreen());
}

Routine LoadingWatchdog::CheckHideLoadingScreen() {
    // The waits are 30, 25, 20, 15 and 10 seconds, together 100 like `LongestWait`. If the screen
    // is shown again after 90, the first is cut to 10.
    for (int loadingScreenCheckTime = 30; loadingScreenCheckTime > 9; loadingScreenCheckTime -= 5) {
        co_await RealSeconds(static_cast<float>(
            std::min<double>(loadingScreenCheckTime, deadline - Game::Current()->clock.RealNow())));
        if (!IsLevelOnItsWay() || Game::Current()->clock.HasReachedReal(deadline))
            break;
    }
    const bool isStranded =
        IsLevelOnItsWay() || Game::Current()->scenes.Active().Name() == CoreSceneLoader::LoaderScene;
    LoadingCompositorManager::instance->HideLoadingScreen();
    if (isStranded)
        CoreSceneLoader::FallBackToMenu();
}
