/*
 * Holds whether it is on and draws that as a handle sliding along a track. `SetOn` changes the
 * state and notes the time; `Flip`, which letting go over the control calls, does so first and
 * then raises the events, so listeners already find the new state. `Draw` derives the handle's
 * place from the time noted, so no other code has to advance the movement.
 */
#include "engine/panels/Switch.h"

#include "engine/Game.h"
#include "engine/maths/Numbers.h"
#include "engine/panels/Text.h"

namespace {

constexpr Vector2 TrackSize{140, 52};
constexpr float Rim = 6;
constexpr float Gap = 20;

}  // namespace

void Switch::Describe(ClassOf<Switch>& it) {
    it.Inherits<Control>();
    it.Field("on", &Switch::isOn);
    it.Event("TurnedOn", &Switch::TurnedOn);
    it.Event("TurnedOff", &Switch::TurnedOff);
    it.Event("Changed", &Switch::Changed);
    it.Method("SetOn", &Switch::SetOn);
    it.Method("Flip", &Switch::Flip);
}

void Switch::SetOn(bool to) {
    // Setting the same state again must not restart the movement.
    if (isOn == to)
        return;
    isOn = to;
    turned = Game::Current()->clock.RealNow();
    Touch();
}

void Switch::Flip() {
    SetOn(!isOn);
    (isOn ? TurnedOn : TurnedOff).Raise();
    Changed.Raise(isOn);
}

void Switch::Release(Vector2, bool isOver) {
    if (isOver)
        Flip();
}

Vector2 Switch::Sides() const {
    return {0, TrackSize.x + Gap};
}

Vector2 Switch::Wanted(float) {
    return TrackSize;
}

void Switch::Draw(Painter& painter, const Box& box) {
    Control::Draw(painter, box);
    const Area room = box.Content();
    // With a text on the same object the track ends at the right edge; alone it stands in the
    // middle.
    const float right = object.Get<Text>() ? room.high.x : room.Middle().x + TrackSize.x / 2;
    const Vector2 high{right, room.Middle().y + TrackSize.y / 2};
    const Area track{high - TrackSize, high};
    // `turned` stays negative until the first change, so a switch that starts on is drawn at its
    // end without moving there.
    const float way = turned < 0 ? 1
                                 : Clamp01(static_cast<float>(Game::Current()->clock.RealNow() - turned) /
                                           painter.theme.motion.select);
    // Asked for only while the handle is under way, so a resting switch does not keep the painter
    // busy.
    if (way < 1)
        painter.KeepMoving();
    // A quarter of the way through, the share is 0.25 when turning on and 0.75 when turning off.
    const float share = isOn ? way : 1 - way;
    const Tone& tone = painter.ground.tone;
    const bool canBeUsed = IsUsable() && painter.ground.isUsable;
    const Colour well = painter.theme.ColourOf("well"), own = painter.theme.ColourOf("own");
    const Colour line = painter.theme.ColourOf("line"), quiet = painter.theme.ColourOf("quiet");
    painter.Rectangle(track, canBeUsed ? Blend(well, own, share) : tone.edgeTop);
    // The handle is 56 long, which leaves 140 - 56 - 12 = 72 to travel: its left side goes from 6
    // to 78 within the track, with the rim kept at both ends.
    const float length = TrackSize.x * 0.4f,
                left = track.low.x + Rim + (TrackSize.x - length - 2 * Rim) * share;
    painter.Rectangle({{left, track.low.y + Rim}, {left + length, track.high.y - Rim}},
                      canBeUsed ? Blend(quiet, well, share) : line);
}
