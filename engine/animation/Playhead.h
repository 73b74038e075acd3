#pragma once

#include <limits>

#include "engine/animation/StateMachine.h"

/// One state while it plays: a place in its clip that moves from event to event, so that none is missed and
/// none met twice, however long a frame is.
class Playhead {
public:
    /// The share is how much of the clip is over already, in the direction in which it plays.
    Playhead(const StateMachine::State& state, float speed, float share);

    const StateMachine::State* state;

    /// In clip seconds a second; below 0 it plays backwards.
    void SetSpeed(float speed);
    /// How much of the clip was played: 1 is all, 2 twice.
    bool HasPlayed(float share) const;
    /// Seconds until the next event or the end of the clip, or until this share is played.
    float Until(float share = std::numeric_limits<float>::infinity()) const;
    /// By at most what `Until` says.
    void Move(float seconds, float share = std::numeric_limits<float>::infinity());
    /// The event at this place, each once; null when there is none left.
    const StateMachine::Event* TakeEvent();
    /// Starts over, if the clip is at its end and loops.
    bool TakeLoop();

    /// Seconds from the start of the clip.
    float Time() const { return time; }

private:
    bool IsBackward() const { return speed < 0; }
    float End() const { return IsBackward() ? 0 : state->Seconds(); }
    /// Where in this round the share is reached; it may lie behind or beyond.
    float PlaceOf(float share) const;
    /// The nearest place ahead at which something happens.
    float Stop(float share) const;

    float speed;
    float time;
    int rounds = 0;
    /// The events before this one lie behind when the clip plays forward, and ahead when it plays backward.
    std::size_t next;
};
