#pragma once

#include <functional>
#include <string>

#include "engine/classes/Ref.h"
#include "engine/maths/Ease.h"
#include "engine/maths/Numbers.h"
#include "engine/maths/Vector.h"

/// Calls `step` in every frame with how much of the time has passed, from above 0 to 1, and then `end`. It goes
/// on while the owner is hidden and stops silently when it is gone. A new one under the key of a running one of
/// the same owner takes its place.
void StartTween(Referable& owner, std::string key, float seconds, std::function<void(float progress)> step,
                std::function<void()> end = {});

/// Moves a number or a place from one value to another, at the pace of `ease`.
template <class V>
void Tween(Referable& owner, std::string key, V from, V to, float seconds, Ease ease,
           std::function<void(V value, float progress)> step, std::function<void()> end = {}) {
    StartTween(
        owner, std::move(key), seconds,
        [=](float progress) { step(Blend(from, to, Eased(ease, progress)), progress); }, std::move(end));
}
