#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/objects/SceneObject.h"

/// Where a new object goes. Without a parent it stands at the top of the scene; what isn't given of its place
/// stays as it is in the original.
struct Placing {
    Ref<SceneObject> parent;
    std::optional<Vector3> position;
    std::optional<Quaternion> rotation;
    /// Runs before the hooks of the new object, to set what its `OnCreated` needs.
    std::function<void(SceneObject&)> prepare;
};

/// A copy of a template or of any live object with all below it, called "Name(Clone)". Fields have the values
/// of this moment; references within the original point into the copy. `OnCreated` and `OnEnabled` have run
/// when this returns, first-frame hooks come later.
Ref<SceneObject> Create(const SceneObject& original, const Placing& placing = {});
/// The same for the object of a component; returns the component on the copy.
template <class T>
Ref<T> Create(const Ref<T>& original, const Placing& placing = {});

Ref<SceneObject> CreateEmpty(std::string name, const Placing& placing = {});

/// A copy outside of all scenes.
std::unique_ptr<SceneObject> CopyLoose(const SceneObject& original);

/// The component at the same place in a copy.
Component& Counterpart(const Component& original, const SceneObject& copy);

template <class T>
Ref<T> Create(const Ref<T>& original, const Placing& placing) {
    if constexpr (std::is_same_v<T, SceneObject>) {
        return Create(*original, placing);
    } else {
        const Component& component = dynamic_cast<const Component&>(*original);
        // Found before the hooks run, which may add and remove components or even destroy the copy.
        Ref<Component> copy;
        Placing following = placing;
        following.prepare = [&](SceneObject& made) {
            copy = Counterpart(component, made);
            if (placing.prepare)
                placing.prepare(made);
        };
        Create(component.object, following);
        return copy ? Cast<T>(*copy) : nullptr;
    }
}
