#pragma once

#include "engine/objects/SceneObject.h"

/// Lets one template bring many objects to the top of a scene: attackers are found at their root, so the rig
/// must stand under nothing. Its object hands over its children and goes.
class Unpacked : public Component {
public:
    static void Describe(ClassOf<Unpacked>&) {}

private:
    void OnCreated() override {
        for (const Ref<SceneObject>& child : object.Children())
            child->SetParent(object.Parent());
        object.Destroy();
    }
};
