#pragma once

#include <memory>
#include <string>
#include <utility>

#include "engine/PerGame.h"

struct SDL_Window;

/// The window in which a game is played. A program has one at most.
class GameWindow {
public:
    /// Throws where there is no screen.
    GameWindow(const std::string& title, int width, int height);
    ~GameWindow();
    GameWindow(const GameWindow&) = delete;

    /// Takes in what has happened to it; to be called before every frame.
    void Update();

    /// Of the picture, in pixels.
    int Width() const;
    int Height() const;
    /// Of the display that it is on, in pictures a second; 0 is unknown.
    float RefreshRate() const { return refreshRate; }
    void Resize(int width, int height);
    bool IsMinimised() const;
    void SetFullScreen(bool on);
    /// The mouse can't leave it.
    void KeepMouse(bool inside);
    /// Keys and mouse belong to this window at the moment.
    bool HasFocus() const;
    /// The player wants to leave.
    bool IsClosed() const { return isClosed; }
    void Close() { isClosed = true; }
    /// The desktop has ended. Whoever draws now may wait for ever.
    bool HasLostScreen() const;

    /// What a renderer draws into: the system's handle of the window.
    void* Handle() const;

private:
    /// Asks for it only when the window has come to another display, or that one has changed.
    void FollowDisplay();

    std::unique_ptr<SDL_Window, void (*)(SDL_Window*)> window;
    bool isClosed = false;
    /// The number of the display, and its rate as SDL tells it, which has no fractions.
    std::pair<int, int> display{-1, 0};
    float refreshRate = 0;
};

/// The window that was lent to this game; none for a game that nobody watches.
inline PerGame<std::shared_ptr<GameWindow>> gameWindow;
