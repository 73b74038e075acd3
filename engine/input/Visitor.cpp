/*
 * Flies an object by changing its local transform in each frame. Turn comes before Move, which
 * takes its heading from the rotation just set; looking up or down doesn't tilt the way.
 */
#include "engine/input/Visitor.h"

#include <algorithm>

#include "engine/input/Input.h"
#include "engine/objects/Transform.h"

void Visitor::OnFrame() {
    Turn();
    Move();
}

void Visitor::Turn() {
    constexpr float degreesByPixel = 0.15f, degreesBySecond = 120;
    const bool isLooking = input->Get(Key::MouseRight).isHeld;
    input->cursor = isLooking ? Input::Cursor::Bound : Input::Cursor::Free;
    const float time = Game::Current()->clock.RealFrameTime();
    Vector2 turn = Vector2{input->Get("Turn").value, input->Get("Look").value} * (degreesBySecond * time);
    if (isLooking)
        turn += input->mouse.motion * degreesByPixel;

    const Vector3 angles = transform.LocalRotation().ToEuler();
    // Brings 350 degrees to -10. Otherwise the clamp below would take a slight tilt for a steep
    // one and throw the view to 85.
    const float pitch = angles.x > 180 ? angles.x - 360 : angles.x;
    transform.SetLocalRotation(
        Quaternion::Euler(std::clamp(pitch - turn.y, -85.0f, 85.0f), angles.y + turn.x, 0));
}

void Visitor::Move() {
    const Quaternion heading = Quaternion::Euler(0, transform.LocalRotation().ToEuler().y, 0);
    const Vector3 way{input->Get("Horizontal").value, input->Get("Rise").value, input->Get("Vertical").value};
    const float most = input->Get("Run").isHeld ? runningSpeed : speed;
    const float time = Game::Current()->clock.RealFrameTime();
    // Two full axes make a length of 1.41 and are scaled back to 1, so that slanting ways are no
    // faster. A stick pushed halfway stays slow, as nothing shorter than 1 is stretched.
    transform.SetLocalPosition(transform.LocalPosition() +
                               heading * way * (most * time / std::max(1.0f, way.Length())));
}
