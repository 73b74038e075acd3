/*
 * Gathers meshes and particles into one list and enables or disables them together. The list only
 * grows, so collecting an object twice just sets its parts twice.
 */
#include "game/effects/culling/Renderers.h"

#include <algorithm>

#include "engine/effects/Particles.h"
#include "engine/scenery/Drawn.h"

void Renderers::Collect(const std::vector<Ref<SceneObject>>& objects) {
    for (const Ref<SceneObject>& object : objects) {
        if (!object)
            continue;
        // Parts on inactive objects are taken too, so they are in the right state when those
        // objects become active.
        std::ranges::copy(object->GetAllBelow<Drawn>(Inactive::Include), std::back_inserter(parts));
        std::ranges::copy(object->GetAllBelow<Particles>(Inactive::Include), std::back_inserter(parts));
    }
}

void Renderers::Show(bool shown) const {
    for (const Ref<Component>& part : parts)
        if (part)
            part->SetEnabled(shown);
}
