#pragma once

#include <map>
#include <memory>

#include "engine/input/InputSource.h"

struct _SDL_GameController;

/// All game pads, as they are plugged in and pulled out. They need a `GameWindow`.
class GamePadInput : public InputSource {
public:
    GamePadInput();
    ~GamePadInput() override;

    void Read(Input& input) override;
    void Vibrate(Side side, float strength, float seconds, float frequency) override;

private:
    /// On any of them.
    bool IsHeld(int button) const;
    void ReadSticks(Input& input) const;

    /// By the numbers that events have.
    std::map<int, std::unique_ptr<_SDL_GameController, void (*)(_SDL_GameController*)>> pads;
};
