/*
 * Sends an animator's parameters from the owner and plays them back for the others. `Write` lists
 * them in the animator's order and without names, so `Read` depends on the same order at its end.
 * What it reads goes into the timeline, from which `Show` sets the animator. Triggers travel as
 * running counts, which `Write` and `Show` both keep in `known`.
 */
#include "engine/network/NetworkAnimator.h"

#include <cmath>
#include <stdexcept>

#include "engine/animation/Animator.h"

namespace {

using Kind = Moves::Parameter::Kind;

/// Floats hold whole numbers exactly up to here.
constexpr float Largest = 1 << 24;

float ReadNumber(StateReader& state, Kind kind) {
    const float number = kind == Kind::Bool ? state.Read<bool>() : state.Read<float>();
    // Put this way round so that NaN, for which the comparison is false, is refused too.
    if (!(std::abs(number) <= Largest))
        throw std::invalid_argument("a parameter is out of range");
    return number;
}

}  // namespace

void NetworkAnimator::Describe(ClassOf<NetworkAnimator>& it) {
    it.Field("animator", &NetworkAnimator::animator);
}

void NetworkAnimator::Write(ValueList& state) {
    if (!FindAnimator())
        return;
    const std::vector<Moves::Parameter>& parameters = animator->Parameters();
    known.resize(parameters.size());
    for (std::size_t i = 0; i < parameters.size(); ++i) {
        if (parameters[i].kind != Kind::Trigger) {
            state.push_back(animator->Get(parameters[i].name));
            continue;
        }
        // With 3 counted so far and one more trigger, 4 goes out; who loses that state still finds
        // the 4 in the next.
        known[i] += animator->TakeTriggered(parameters[i].name);
        state.emplace_back(static_cast<int>(known[i]));
    }
}

void NetworkAnimator::Read(StateReader& state, double now) {
    if (!FindAnimator())
        return;
    Numbers numbers;
    // A number that throws leaves the timeline as it was, since nothing is added before all are
    // read.
    for (const Moves::Parameter& parameter : animator->Parameters())
        numbers.push_back(ReadNumber(state, parameter.kind));
    timeline.Add(numbers, state.time, now);
}

void NetworkAnimator::Show(double now) {
    const auto moment = timeline.Advance(now);
    if (!moment || !animator)
        return;
    const auto& [before, after, share] = *moment;
    const std::vector<Moves::Parameter>& parameters = animator->Parameters();
    // The model may have been exchanged since.
    if (before.size() != parameters.size() || after.size() != parameters.size())
        return;
    // What was triggered before this player came is over.
    if (known.size() != before.size())
        known = before;
    for (std::size_t i = 0; i < parameters.size(); ++i) {
        const auto& [name, kind, initial] = parameters[i];
        if (kind != Kind::Trigger) {
            // A quarter of the way from 2 to 4 a float is 2.5; other kinds keep the earlier value
            // until the timeline moves on.
            animator->Set(name, kind == Kind::Float ? std::lerp(before[i], after[i], share) : before[i]);
            continue;
        }
        // A count that went from 3 to 5 between two frames sets the trigger once, not twice.
        if (before[i] > known[i])
            animator->Trigger(name);
        // Taken out again, so that `Write` doesn't count what was shown here as new, should this
        // player become the owner.
        animator->TakeTriggered(name);
    }
    known = before;
}

bool NetworkAnimator::FindAnimator() {
    if (!animator)
        animator = object.GetBelow<Animator>();
    return bool(animator);
}
