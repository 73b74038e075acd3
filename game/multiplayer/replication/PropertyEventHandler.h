#pragma once

#include <string>

#include "engine/PerGame.h"
#include "engine/objects/SceneObject.h"

/// Hands changed properties of the room to the `NetworkBehaviour`s that their keys name.
class PropertyEventHandler final : public Component {
public:
    static void Describe(ClassOf<PropertyEventHandler>&) {}

    /// That of this scene; the first call makes it.
    static Ref<PropertyEventHandler> Instance();

private:
    void OnCreated() override;

    void Dispatch(int player, const ValueTable& changes);
    void DispatchAll();
    void Deliver(const std::string& key);
    void DropStates();

    static inline ::Instance<PropertyEventHandler> instance;
};
