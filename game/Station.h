#pragma once

#include <memory>
#include <string>

#include "engine/Game.h"
#include "engine/look/Renderer.h"

class GameWindow;
class HeadsetDevice;

/// A game with all that it is played by: window, keys and mouse, loudspeakers, and the headset if there is
/// one. A program has one at most.
class Station {
public:
    /// Throws where there is no screen.
    Station(const GameSettings& settings, int width, int height);
    ~Station();

    /// To be called before each frame. False when the headset hasn't waited for it, and the caller has to.
    bool AwaitFrame();
    /// Lets one frame pass and shows it.
    void Step(float seconds);
    /// The player wants to leave.
    bool IsClosed() const;

private:
    /// For the kind of picture that is wanted now.
    void ChooseView();

    std::shared_ptr<GameWindow> window;
    /// Why there is no headset.
    std::string headsetProblem;
    std::shared_ptr<HeadsetDevice> headset;
    Renderer renderer;

public:
    Game game;
};
