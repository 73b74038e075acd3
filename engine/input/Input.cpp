/*
 * Gathers what all sources report into one state of keys, mouse and poses, and hands vibrations
 * back to them. `Receive` clears what belongs to the last frame, then the sources write through
 * `Set` and the like, and `Set` passes each changed value on to the actions. `Send` plays stored
 * clips, a slice per frame, through the same `Feel` that direct vibrations use.
 */
#include "engine/input/Input.h"

#include <algorithm>
#include <filesystem>
#include <nlohmann/json.hpp>

#include "engine/content/Content.h"
#include "engine/input/TrackedPart.h"
#include "engine/log/Log.h"
#include "engine/objects/Find.h"

namespace {

Actions ReadActions() {
    const std::string file = Game::Current()->content.PathOf("input.json");
    if (!std::filesystem::exists(file))
        return {};
    std::vector<std::string> problems;
    Actions actions(Content::Read(file), problems);
    for (const std::string& problem : problems)
        LogError(file + ": " + problem);
    return actions;
}

}  // namespace

Input::Input() : actions(ReadActions()) {}

Vector2 Input::Stick(Side side) const {
    const auto value = [&](Key left) { return Get(KeyOn(side, left)).value; };
    return {value(Key::LeftStickRight) - value(Key::LeftStickLeft),
            value(Key::LeftStickUp) - value(Key::LeftStickDown)};
}

void Input::Vibrate(Side side, float strength, float seconds, float frequency) {
    // Without this, the next `Send` would go on with the old clip and replace this vibration.
    clips[std::size_t(side)] = {};
    Feel(side, strength, seconds, frequency);
}

void Input::Vibrate(Side side, std::vector<std::uint8_t> clip) {
    clips[std::size_t(side)] = {.strengths = std::move(clip)};
}

void Input::Set(Key key, float value) {
    if (isTyping && IsOnKeyboard(key))
        value = 0;
    KeyState& state = keys[std::size_t(key)];
    if (value == state.value)
        return;
    state.Set(value);
    actions.Follow(key, keys);
    if (state.wentDown) {
        // Only a press counts, so a stick that rests slightly off its centre doesn't change the
        // device. All keys before the triggers, the mouse buttons too, count as Keyboard.
        const bool isTracked = Pose(BodyPart::LeftHand).isTracked || Pose(BodyPart::RightHand).isTracked;
        inUse = key < Key::LeftTrigger ? Device::Keyboard : isTracked ? Device::Headset : Device::GamePad;
    }
}

void Input::SetStick(Side side, Vector2 place) {
    // Each axis is split over two keys: an x of -0.3 pushes left by 0.3 and right by 0, as the
    // clamp cuts off what is negative.
    const auto set = [&](Key left, float value) { Set(KeyOn(side, left), std::clamp(value, 0.0f, 1.0f)); };
    set(Key::LeftStickLeft, -place.x);
    set(Key::LeftStickRight, place.x);
    set(Key::LeftStickUp, place.y);
    set(Key::LeftStickDown, -place.y);
}

void Input::Receive() {
    // `Set` only raises these flags, so they must be lowered before the sources report.
    for (KeyState& key : keys)
        key.BeginFrame();
    actions.BeginFrame();
    mouse.motion = {};
    mouse.wheel = 0;
    strokes.clear();
    // Keys that were held when typing began are let go here, even if no source reports them again.
    if (isTyping)
        for (int key = 0; IsOnKeyboard(Key(key)); ++key)
            Set(Key(key), 0);

    for (const auto& source : sources)
        source->Read(*this);
    PlaceTrackedParts();
}

void Input::ReadPoses() {
    for (const auto& source : sources)
        source->ReadPoses(*this);
    PlaceTrackedParts();
}

void Input::PlaceTrackedParts() const {
    for (const Ref<TrackedPart>& part : FindAll<TrackedPart>())
        part->Follow();
}

void Input::Send() {
    const float frameTime = Game::Current()->clock.RealFrameTime();
    for (const Side side : {Side::Left, Side::Right}) {
        Clip& clip = clips[std::size_t(side)];
        // The strength that is due as this frame starts. At the size or beyond, the clip is over;
        // below it, `from + 1` is still within the clip, so even a very short frame has one
        // strength to take.
        const auto from = std::size_t(clip.seconds * ClipRate);
        if (from >= clip.strengths.size())
            continue;
        clip.seconds += frameTime;
        // What falls between two frames is felt all the same.
        const auto to = std::clamp(std::size_t(clip.seconds * ClipRate), from + 1, clip.strengths.size());
        const std::uint8_t strongest = *std::max_element(clip.strengths.begin() + std::ptrdiff_t(from),
                                                         clip.strengths.begin() + std::ptrdiff_t(to));
        Feel(side, strongest / 255.0f, frameTime, 0);
    }
}

void Input::Feel(Side side, float strength, float seconds, float frequency) {
    for (const auto& source : sources)
        source->Vibrate(side, std::clamp(strength, 0.0f, 1.0f), seconds, frequency);
}
