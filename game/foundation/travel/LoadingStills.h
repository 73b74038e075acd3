#pragma once

#include <vector>

#include "engine/headset/StillPicture.h"
#include "engine/objects/SceneObject.h"

/// The loading screen as a headset can keep it by itself: the pictures below `backdrop`, and the plate of
/// `panel` as it looks now. `floor` is what the head is tracked on.
std::vector<StillPicture> StillsOfLoadingScreen(const SceneObject& backdrop, const SceneObject& panel,
                                                const Transform& floor);
