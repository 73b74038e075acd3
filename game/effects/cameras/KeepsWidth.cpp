/*
 * Widens the camera's view angle when the window is narrower than 4:3, working from the angle kept
 * at creation so that changes do not pile up.
 */
#include "game/effects/cameras/KeepsWidth.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/maths/Numbers.h"
#include "engine/objects/SceneObject.h"
#include "engine/panels/Panels.h"

void KeepsWidth::OnCreated() {
    camera = object.Get<Camera>();
    usualView = camera->fieldOfView;
}

void KeepsWidth::OnFrame() {
    constexpr float Narrowest = 4.0f / 3;
    const Vector2 window = Panels::Current().window;
    // A square window gives 4/3; 1600 by 900 gives 0.75, which is raised to 1.
    const float missing = std::max(Narrowest * window.y / std::max(window.x, 1.0f), 1.0f);
    // In between it is left alone, since a scope may narrow it.
    if (std::exchange(widened, missing) != missing)
        camera->fieldOfView = 2 * std::atan(std::tan(usualView / 2 * ToRadians) * missing) * ToDegrees;
}
