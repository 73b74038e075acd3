#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

/// The base of what shows some objects and hides others, once, if its condition holds.
class ObjectSwitch : public Component {
public:
    static void Describe(ClassOf<ObjectSwitch>& it);

    std::vector<Ref<SceneObject>> enableObjects;
    std::vector<Ref<SceneObject>> disableObjects;

protected:
    void SwitchIf(bool holds);
};
