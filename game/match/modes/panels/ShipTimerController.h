#pragma once

#include "engine/objects/SceneObject.h"

class Text;

/// Writes into a text how long it is until the ship of Survival comes.
class ShipTimerController : public Component {
public:
    static void Describe(ClassOf<ShipTimerController>& it);

    Ref<Text> timerTxt;

private:
    void OnFrame() override;
};
