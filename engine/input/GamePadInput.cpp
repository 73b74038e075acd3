#include "engine/input/GamePadInput.h"

#include <SDL.h>

#include <algorithm>
#include <cmath>

#include "engine/input/Input.h"

namespace {

constexpr struct {
    SDL_GameControllerButton button;
    Key key;
} buttons[] = {
    {SDL_CONTROLLER_BUTTON_A, Key::RightLower},
    {SDL_CONTROLLER_BUTTON_B, Key::RightUpper},
    {SDL_CONTROLLER_BUTTON_X, Key::LeftLower},
    {SDL_CONTROLLER_BUTTON_Y, Key::LeftUpper},
    {SDL_CONTROLLER_BUTTON_BACK, Key::LeftMenu},
    {SDL_CONTROLLER_BUTTON_START, Key::RightMenu},
    {SDL_CONTROLLER_BUTTON_LEFTSTICK, Key::LeftStick},
    {SDL_CONTROLLER_BUTTON_RIGHTSTICK, Key::RightStick},
    {SDL_CONTROLLER_BUTTON_LEFTSHOULDER, Key::LeftGrip},
    {SDL_CONTROLLER_BUTTON_RIGHTSHOULDER, Key::RightGrip},
    {SDL_CONTROLLER_BUTTON_DPAD_LEFT, Key::PadLeft},
    {SDL_CONTROLLER_BUTTON_DPAD_RIGHT, Key::PadRight},
    {SDL_CONTROLLER_BUTTON_DPAD_UP, Key::PadUp},
    {SDL_CONTROLLER_BUTTON_DPAD_DOWN, Key::PadDown},
};

/// Sticks never rest in the very middle.
Vector2 WithoutRest(Vector2 stick) {
    constexpr float rest = 0.15f;
    const float length = stick.Length();
    return length <= rest ? Vector2{} : stick * ((std::min(length, 1.0f) - rest) / (1 - rest) / length);
}

}  // namespace

GamePadInput::GamePadInput() {
    SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER);
}

GamePadInput::~GamePadInput() {
    pads.clear();
    SDL_QuitSubSystem(SDL_INIT_GAMECONTROLLER);
}

void GamePadInput::Read(Input& input) {
    SDL_Event event;
    bool hasMoved = false;
    while (SDL_PeepEvents(&event, 1, SDL_GETEVENT, SDL_JOYAXISMOTION, SDL_FINGERDOWN - 1) == 1)
        switch (event.type) {
            case SDL_CONTROLLERDEVICEADDED:
                if (SDL_GameController* pad = SDL_GameControllerOpen(event.cdevice.which)) {
                    const int number = SDL_JoystickInstanceID(SDL_GameControllerGetJoystick(pad));
                    pads.try_emplace(number, pad, SDL_GameControllerClose);
                }
                break;
            case SDL_CONTROLLERDEVICEREMOVED:
                pads.erase(event.cdevice.which);
                for (const auto& [button, key] : buttons)
                    input.Set(key, IsHeld(button) ? 1 : 0);
                hasMoved = true;
                break;
            case SDL_CONTROLLERBUTTONDOWN:
            case SDL_CONTROLLERBUTTONUP:
                for (const auto& [button, key] : buttons)
                    if (button == event.cbutton.button)
                        input.Set(key, event.type == SDL_CONTROLLERBUTTONDOWN ? 1 : 0);
                break;
            case SDL_CONTROLLERAXISMOTION:
                hasMoved = true;
                break;
        }
    if (hasMoved)
        ReadSticks(input);
}

bool GamePadInput::IsHeld(int button) const {
    return std::ranges::any_of(pads, [&](const auto& pad) {
        return SDL_GameControllerGetButton(pad.second.get(), SDL_GameControllerButton(button));
    });
}

void GamePadInput::ReadSticks(Input& input) const {
    constexpr float most = SDL_JOYSTICK_AXIS_MAX;
    Vector2 left, right;
    float leftTrigger = 0, rightTrigger = 0;
    for (const auto& [number, pad] : pads) {
        const auto axis = [&](SDL_GameControllerAxis which) {
            return SDL_GameControllerGetAxis(pad.get(), which) / most;
        };
        left += {axis(SDL_CONTROLLER_AXIS_LEFTX), -axis(SDL_CONTROLLER_AXIS_LEFTY)};
        right += {axis(SDL_CONTROLLER_AXIS_RIGHTX), -axis(SDL_CONTROLLER_AXIS_RIGHTY)};
        leftTrigger += axis(SDL_CONTROLLER_AXIS_TRIGGERLEFT);
        rightTrigger += axis(SDL_CONTROLLER_AXIS_TRIGGERRIGHT);
    }
    input.SetStick(Side::Left, WithoutRest(left));
    input.SetStick(Side::Right, WithoutRest(right));
    input.Set(Key::LeftTrigger, std::min(leftTrigger, 1.0f));
    input.Set(Key::RightTrigger, std::min(rightTrigger, 1.0f));
}

void GamePadInput::Vibrate(Side side, float strength, float seconds, float) {
    const auto power = Uint16(strength * 0xffff);
    const auto time = Uint32(std::clamp(seconds, 0.0f, 10.0f) * 1000);
    for (const auto& [number, pad] : pads)
        SDL_GameControllerRumble(pad.get(), side == Side::Left ? power : 0, side == Side::Right ? power : 0,
                                 time);
}
