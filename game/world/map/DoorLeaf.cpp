/*
 * Moves a leaf between its shut place and `way` within `seconds`, gently at both ends, and leaves
 * it alone while it rests.
 */
#include "game/world/map/DoorLeaf.h"

#include <algorithm>

#include "engine/paths/Obstacle.h"
#include "game/world/map/EditorDoorController.h"

void DoorLeaf::Describe(ClassOf<DoorLeaf>& it) {
    it.Field("way", &DoorLeaf::way);
    it.Field("seconds", &DoorLeaf::seconds);
}

void DoorLeaf::OnFrame() {
    const float step = (object.GetAbove<EditorDoorController>()->isOpen ? 1 : -1) * FrameTime() / seconds;
    const float next = std::clamp(openness + step, 0.0f, 1.0f);
    if (std::exchange(openness, next) == next)
        return;
    // After a quarter of the time the leaf has gone 0.0625 times 2.5, about 0.16 of the way.
    transform.SetLocalPosition(shut + way * (next * next * (3 - 2 * next)));
    if (const Ref<Obstacle> obstacle = object.Get<Obstacle>())
        obstacle->SetEnabled(next == 0);
}
