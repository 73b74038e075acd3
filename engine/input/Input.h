#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/PerGame.h"
#include "engine/System.h"
#include "engine/input/Actions.h"
#include "engine/input/Headset.h"
#include "engine/input/InputSource.h"
#include "engine/input/KeyboardLayout.h"
#include "engine/input/TrackedPose.h"

/// What the player does with keys, mouse, hands and head. It is read at the start of each frame and stays the
/// same throughout; only the poses are read once more.
///
///     if (input->Get("Jump").wentDown)
///     if (input->Get(Key::F6).isHeld)
class Input : public System {
public:
    Input();

    /// Without a source nobody plays.
    std::vector<std::shared_ptr<InputSource>> sources;

    /// An action from `content/input.json`; throws when there is none of this name.
    const KeyState& Get(std::string_view action) const { return actions.Get(action); }
    const KeyState& Get(Key key) const { return keys[std::size_t(key)]; }
    /// x to the right and y forward, each from -1 to 1.
    Vector2 Stick(Side side) const;

    const TrackedPose& Pose(BodyPart part) const { return poses[std::size_t(part)]; }
    const TrackedPose& Hand(Side side) const {
        return Pose(side == Side::Left ? BodyPart::LeftHand : BodyPart::RightHand);
    }

    enum class Device { Keyboard, GamePad, Headset };
    /// What was used last, so that hints can name the right buttons.
    Device InUse() const { return inUse; }

    struct Mouse {
        /// A pixel of the window; (0, 0) is at its bottom left.
        Vector2 place;
        /// In this frame, in pixels to the right and up, also when the place can't change.
        Vector2 motion;
        /// Notches in this frame, positive away from the player.
        float wheel = 0;
    };
    Mouse mouse;
    /// What the mouse pointer may do. Bound, it is hidden and only its motion counts.
    enum class Cursor { Free, InWindow, Bound };
    Cursor cursor = Cursor::Free;

    struct Stroke {
        /// What it types, or when that is nothing, a key. A alone stands for Control and that letter.
        std::string text;
        Key key{};
    };
    /// What was typed in this frame, in its order; keys that are held down repeat.
    std::vector<Stroke> strokes;
    /// To be set while a text is edited. The keyboard then only types: none of its keys is held.
    bool isTyping = false;
    /// For hints and shortcuts.
    KeyboardLayout layout;

    Headset headset;

    /// Lets a hand feel something, from 0 to 1, in place of what it felt. A frequency of 0 is the device's
    /// own.
    void Vibrate(Side side, float strength, float seconds, float frequency = 0);
    /// The same with strengths that change, from 0 to 255 and `ClipRate` of them a second.
    void Vibrate(Side side, std::vector<std::uint8_t> clip);
    static constexpr float ClipRate = 320;

    // For sources.
    /// How far a key is pushed from now on, 0 to 1.
    void Set(Key key, float value);
    void SetStick(Side side, Vector2 place);
    void SetPose(BodyPart part, const TrackedPose& pose) { poses[std::size_t(part)] = pose; }

    void Receive() override;
    void ReadPoses() override;
    void Send() override;

private:
    struct Clip {
        std::vector<std::uint8_t> strengths;
        float seconds = 0;
    };

    void PlaceTrackedParts() const;
    void Feel(Side side, float strength, float seconds, float frequency);

    Actions::Keys keys;
    Actions actions;
    std::array<TrackedPose, 3> poses;
    std::array<Clip, 2> clips;
    Device inUse = Device::Keyboard;
};

inline PerGame<Input> input;
