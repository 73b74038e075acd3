#pragma once

#include "engine/objects/SceneObject.h"

/// Before panels the mouse points instead of looking. Whenever the window cuts one of them off, this says how
/// the view is turned there.
class LookHint : public Component {
public:
    static void Describe(ClassOf<LookHint>& it);

    Ref<SceneObject> prompt;

private:
    void OnFirstFrame() override;

    void Look() { prompt->SetActive(IsPanelCut()); }
    bool IsPanelCut() const;
};
