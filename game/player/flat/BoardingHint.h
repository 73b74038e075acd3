#pragma once

#include "engine/objects/SceneObject.h"

/// Tells players that the arc would take them onto what they look at: a vehicle, or a tower.
class BoardingHint : public Component {
public:
    static void Describe(ClassOf<BoardingHint>& it);

    Ref<SceneObject> prompt;

private:
    void OnFirstFrame() override;

    void Look() { prompt->SetActive(IsBoardableAhead()); }
    bool IsBoardableAhead() const;
};
