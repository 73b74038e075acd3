#pragma once

#include <vector>

#include "engine/maths/Colour.h"
#include "engine/objects/SceneObject.h"

/// Lets shots and shields shine in the colour of the rivals when one of them sent them. Those of one's own
/// side keep the colours of the template.
class SideGlow : public Component {
public:
    static void Describe(ClassOf<SideGlow>&) {}

    /// Does nothing with an effect that has no `SideGlow`. Pooled ones need it each time.
    static void Show(SceneObject& effect, Ref<SceneObject> sender);

private:
    struct Light {
        Colour* colour;
        Colour own;
    };

    void FindLights();
    template <class Look>
    void AddShining();

    /// Of components on this object and below, which live as long as it does.
    std::vector<Light> lights;
    bool isRivals = false;
};
