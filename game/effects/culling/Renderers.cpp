#include "game/effects/culling/Renderers.h"

#include <algorithm>

void Renderers::Collect(const std::vector<Ref<SceneObject>>& objects) {
    for (const Ref<SceneObject>& object : objects)
        if (object)
            std::ranges::copy(object->GetAllBelow<Drawn>(), std::back_inserter(meshes));
}

void Renderers::Show(bool shown) const {
    for (const Ref<Drawn>& mesh : meshes)
        if (mesh)
            mesh->SetEnabled(shown);
}
