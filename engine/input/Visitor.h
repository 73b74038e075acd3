#pragma once

#include "engine/classes/ClassOf.h"
#include "engine/objects/Component.h"

/// Lets the player fly a camera through a scene: with keys or sticks, and with the mouse while its right
/// button is held.
class Visitor : public Component {
public:
    static void Describe(ClassOf<Visitor>& it) {
        it.Field("speed", &Visitor::speed);
        it.Field("runningSpeed", &Visitor::runningSpeed);
    }

    // Metres a second.
    float speed = 4;
    float runningSpeed = 16;

private:
    void OnFrame() override;
    void Turn();
    void Move();
};
