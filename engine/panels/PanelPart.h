#pragma once

#include "engine/objects/SceneObject.h"

/// A component that has a say in how its canvas looks. Where the content gives its object no `Box`, it gets
/// one that fills its parent.
class PanelPart : public Component {
protected:
    /// To be called after each change that shows: the canvas is then laid out and drawn anew.
    void Touch();
    void OnCreated() override;
    void OnEnabled() override { Touch(); }
    void OnDisabled() override { Touch(); }
};
