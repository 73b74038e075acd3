#pragma once

#include <memory>
#include <string>

#include "engine/Game.h"
#include "engine/look/Renderer.h"
#include "game/Pace.h"

class GameWindow;
class HeadsetDevice;

/// A game with all that it is played by: window, keys and mouse, loudspeakers, and the headset if there is
/// one. A program has one at most.
class Station {
public:
    /// Throws where there is no screen.
    Station(const GameSettings& settings, int width, int height);
    ~Station();

    /// To be called before each frame: waits until headset or screen are ready for one.
    void AwaitFrame();
    /// Lets one frame pass, as long as the last one took, and shows it.
    void Step();
    void Step(float seconds);
    /// The player wants to leave.
    bool IsClosed() const;

private:
    /// The player has asked for a headset, and the game has none.
    void SeekHeadset();
    /// For the kind of picture that is wanted now.
    void ChooseView();
    /// Saves what a player would lose, as at any other end.
    [[noreturn]] void EndWithoutScreen();

    std::shared_ptr<GameWindow> window;
    /// Why this computer can have no headset.
    std::string headsetProblem;
    /// None only then.
    std::shared_ptr<HeadsetDevice> headset;
    Renderer renderer;
    Pace pace;

public:
    Game game;
};
