#pragma once

#include "engine/objects/Event.h"
#include "engine/objects/SceneObject.h"

/// Raises its event once, some seconds after it has come.
class Countdown : public Component {
public:
    static void Describe(ClassOf<Countdown>& it);

    float seconds = 1;
    Event<> Due;

private:
    void OnFirstFrame() override { Delay(seconds, &Countdown::Give); }
    void Give();
};
