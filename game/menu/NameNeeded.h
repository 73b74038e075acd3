#pragma once

#include "engine/objects/Event.h"
#include "engine/objects/SceneObject.h"

/// What a place shows to who has no name yet: why it takes one, and a `NameField`. It goes as soon as the
/// player has a name. In the template "Name needed", whose words each place may replace.
class NameNeeded : public Component {
public:
    static void Describe(ClassOf<NameNeeded>& it);

    /// Gives way to the field's own alert.
    Ref<SceneObject> why;

    /// The player has a name now.
    Event<> Chosen;

private:
    void OnEnabled() override;
    void OnFrame() override;
};
