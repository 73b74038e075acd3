/*
 * Shrinks the object almost to nothing while the viewer is within the radius; otherwise its first
 * size returns.
 */
#include "game/actors/visuals/ClearOfEyes.h"

#include "game/actors/visuals/Floating.h"

void ClearOfEyes::OnLateFrame() {
    constexpr float Invisible = 0.0001f;
    const Ref<SceneObject> viewer = Viewer();
    const bool isInside = viewer && Distance(viewer->transform.Position(), transform.Position()) < radius;
    transform.SetLocalScale(size * (isInside ? Invisible : 1));
}
