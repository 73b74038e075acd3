/*
 * Turns a list of timed deeds into input, frame by frame. Do puts each deed on the clock of this
 * source, Read first advances those under way and then begins those that are due, and Advance sets
 * the keys, poses, text and mouse motion. The clock moves on only at the end of Read, so a deed
 * sees the time at which its frame begins.
 */
#include "engine/input/ScriptedInput.h"

#include <algorithm>

#include "engine/data/Records.h"
#include "engine/input/Input.h"
#include "engine/log/Log.h"

void ScriptedInput::PartAt::Describe(ClassOf<PartAt>& it) {
    it.Field("part", &PartAt::part);
    it.Field("position", &PartAt::position);
    it.Field("rotation", &PartAt::rotation);
}

void ScriptedInput::Deed::Describe(ClassOf<Deed>& it) {
    it.Field("at", &Deed::at);
    it.Field("seconds", &Deed::seconds);
    it.Field("hold", &Deed::hold);
    it.Field("pressure", &Deed::pressure);
    it.Field("moveMouse", &Deed::moveMouse);
    it.Field("type", &Deed::type);
    it.Field("place", &Deed::place);
}

ScriptedInput::ScriptedInput(std::string_view text, const std::string& name) {
    std::vector<Deed> read;
    for (const std::string& problem : FromJson(read, text, name))
        LogError(problem);
    for (Deed& deed : read)
        Do(std::move(deed));
}

void ScriptedInput::Do(Deed deed) {
    // Times are told from now: at 3 seconds on the clock, a deed with `at` 1.5 begins at 4.5.
    deed.at += float(now);
    deeds.push_back({std::move(deed)});
}

void ScriptedInput::Read(Input& input) {
    // Those that end make way for those that begin with the same keys.
    std::erase_if(deeds, [&](Begun& begun) { return begun.hasBegun && !Advance(begun, input); });
    // The small allowance keeps rounding in the summed frame times from delaying a deed by a
    // frame.
    for (Begun& begun : deeds)
        if (!begun.hasBegun && begun.deed.at <= now + 1e-4)
            Advance(begun, input);
    now += Game::Current()->clock.RealFrameTime();
}

bool ScriptedInput::Advance(Begun& begun, Input& input) const {
    const Deed& deed = begun.deed;
    // Only a deed begun in an earlier Read can be over, so even one of 0 seconds holds its keys
    // for a frame.
    const bool isOver = begun.hasBegun && now + 1e-4 >= deed.at + deed.seconds;
    if (!begun.hasBegun || isOver)
        for (const Key key : deed.hold)
            input.Set(key, isOver ? 0 : deed.pressure);
    if (!begun.hasBegun) {
        for (const PartAt& put : deed.place)
            input.SetPose(put.part, {.isTracked = true, .position = put.position, .rotation = put.rotation});
        if (!deed.type.empty())
            input.strokes.push_back({.text = deed.type});
    }
    begun.hasBegun = true;

    const float frame = Game::Current()->clock.RealFrameTime();
    // The share reached by the end of this frame. With 2 seconds, frames of 0.5 and 40 pixels, it
    // goes 0.25, 0.5, 0.75, 1, and each frame moves the mouse by 10.
    const float share = deed.seconds > 0 ? std::min(float(now + frame - deed.at) / deed.seconds, 1.0f) : 1;
    const Vector2 motion = deed.moveMouse * (share - begun.share);
    input.mouse.motion += motion;
    input.mouse.place += motion;
    begun.share = share;
    return !isOver;
}

void ScriptedInput::Vibrate(Side side, float strength, float seconds, float frequency) {
    felt.push_back({side, strength, seconds, frequency});
}
