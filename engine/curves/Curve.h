#pragma once

#include <vector>

template <class T>
class ClassOf;

/// A point that a curve passes, and how steeply it arrives and leaves.
struct CurveKey {
    float time = 0;
    float value = 0;
    /// In values a unit of time. An infinite slope on either side makes the curve wait at a key and jump to
    /// the next.
    float slopeIn = 0;
    float slopeOut = 0;

    static void Describe(ClassOf<CurveKey>& it);
};

/// A value that changes over time as drawn in content: a sound that swells, a light that flickers.
struct Curve {
    /// In the order of their times. Before the first and after the last the value stays as it is there.
    std::vector<CurveKey> keys;

    static void Describe(ClassOf<Curve>& it);
    /// From one value to another, starting and ending slowly.
    static Curve EaseInOut(float startTime, float startValue, float endTime, float endValue);

    /// 0 when there are no keys.
    float At(float time) const;
};
