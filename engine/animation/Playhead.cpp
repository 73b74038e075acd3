#include "engine/animation/Playhead.h"

#include <algorithm>
#include <cmath>

Playhead::Playhead(const StateMachine::State& state, float speed, float share) : state(&state), speed(speed) {
    time = PlaceOf(share);
    const auto isBehind = [&](const StateMachine::Event& event) {
        return IsBackward() ? event.at <= time : event.at < time;
    };
    next = static_cast<std::size_t>(std::ranges::count_if(state.events, isBehind));
}

void Playhead::SetSpeed(float newSpeed) {
    const bool turnsAround = (newSpeed < 0) != IsBackward();
    speed = newSpeed;
    // What is called at this very place was met on the way here.
    while (turnsAround && TakeEvent()) {
    }
}

float Playhead::PlaceOf(float share) const {
    const float played = (share - static_cast<float>(rounds)) * state->Seconds();
    return IsBackward() ? state->Seconds() - played : played;
}

bool Playhead::HasPlayed(float share) const {
    return IsBackward() ? time <= PlaceOf(share) : time >= PlaceOf(share);
}

float Playhead::Stop(float share) const {
    const float place = PlaceOf(share);
    float stop = End();
    if (IsBackward()) {
        if (next > 0)
            stop = std::max(stop, state->events[next - 1].at);
        return place < time ? std::max(stop, place) : stop;
    }
    if (next < state->events.size())
        stop = std::min(stop, state->events[next].at);
    return place > time ? std::min(stop, place) : stop;
}

float Playhead::Until(float share) const {
    const float distance = std::abs(Stop(share) - time);
    const bool isOver = distance == 0 && !state->loops;
    return isOver || speed == 0 ? std::numeric_limits<float>::infinity() : distance / std::abs(speed);
}

void Playhead::Move(float seconds, float share) {
    // Arriving exactly there is what makes every event happen once. One that is over stays: two that went
    // past their ends would take turns coming back, by steps that may be too small ever to finish the frame.
    const float until = Until(share);
    if (seconds >= until)
        time = Stop(share);
    else if (std::isfinite(until))
        time += speed * seconds;
}

const StateMachine::Event* Playhead::TakeEvent() {
    const std::vector<StateMachine::Event>& events = state->events;
    if (IsBackward())
        return next > 0 && events[next - 1].at >= time ? &events[--next] : nullptr;
    return next < events.size() && events[next].at <= time ? &events[next++] : nullptr;
}

bool Playhead::TakeLoop() {
    if (!state->loops || time != End() || state->Seconds() <= 0 || speed == 0)
        return false;
    ++rounds;
    time = IsBackward() ? state->Seconds() : 0;
    next = IsBackward() ? state->events.size() : 0;
    return true;
}
