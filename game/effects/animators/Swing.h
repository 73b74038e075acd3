#pragma once

#include <cmath>

#include "engine/Game.h"
#include "engine/objects/SceneObject.h"

/// What all share that swing to and fro with the game's time.
class Swing : public Component {
public:
    static void Describe(ClassOf<Swing>& it) {
        it.Field("amplitude", &Swing::amplitude);
        it.Field("speed", &Swing::speed);
    }

    float amplitude = 0.1f;
    /// Radians a second.
    float speed = 1;

protected:
    /// Between the amplitude and its opposite.
    float Swung() const { return amplitude * float(std::sin(speed * Game::Current()->clock.Now())); }
};
