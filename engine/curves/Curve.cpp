/*
 * Lets content fill curves through their described fields, and computes the value at a time with a
 * cubic between the two keys around it.
 */
#include "engine/curves/Curve.h"

#include <algorithm>
#include <cmath>

#include "engine/classes/ClassOf.h"

void CurveKey::Describe(ClassOf<CurveKey>& it) {
    it.Field("time", &CurveKey::time);
    it.Field("value", &CurveKey::value);
    it.Field("slopeIn", &CurveKey::slopeIn);
    it.Field("slopeOut", &CurveKey::slopeOut);
}

void Curve::Describe(ClassOf<Curve>& it) {
    it.Field("keys", &Curve::keys);
}

Curve Curve::EaseInOut(float startTime, float startValue, float endTime, float endValue) {
    // The slopes are left at 0, which makes both ends slow.
    return {{{startTime, startValue}, {endTime, endValue}}};
}

float Curve::At(float time) const {
    // Finds the first key later than `time`, so a key's own time belongs to the stretch after it,
    // and `span` is above 0 while the keys are in order.
    const auto next = std::ranges::upper_bound(keys, time, {}, &CurveKey::time);
    if (next == keys.begin())
        return keys.empty() ? 0 : keys.front().value;
    const CurveKey& from = *(next - 1);
    if (next == keys.end() || !std::isfinite(from.slopeOut) || !std::isfinite(next->slopeIn))
        return from.value;

    const float span = next->time - from.time;
    const float t = (time - from.time) / span, left = 1 - t;
    // Halfway from value 2 to value 4 over a span of 2, with both slopes 1: 2 * 0.5 + 4 * 0.5 + 2
    // * 0.25 * (0.5 - 0.5) = 3.
    return from.value * (left * left * (1 + 2 * t)) + next->value * (t * t * (3 - 2 * t)) +
           span * t * left * (from.slopeOut * left - next->slopeIn * t);
}
