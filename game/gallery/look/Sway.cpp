/*
 * Works out an object's local place each frame from its running time and the place it had on the
 * first frame, so no error adds up, and local moves made by others are overwritten.
 */
#include "game/gallery/look/Sway.h"

#include "engine/maths/Numbers.h"

void Sway::Describe(ClassOf<Sway>& it) {
    it.Field("drift", &Sway::drift);
    it.Field("nod", &Sway::nod);
    it.Field("swell", &Sway::swell);
    it.Field("seconds", &Sway::seconds);
    it.Field("spin", &Sway::spin);
}

void Sway::OnFirstFrame() {
    position = transform.LocalPosition();
    rotation = transform.LocalRotation();
    scale = transform.LocalScale();
}

void Sway::OnFrame() {
    time += FrameTime();
    const auto wave = [&](double pace) { return float(std::sin(time * pace * 2 * Pi / seconds)); };
    const Vector3 turn = nod.Scaled({wave(0.87), wave(0.59), wave(1.13)});
    // The remainder is taken in double before the cast, so the spin stays smooth however long the
    // scene runs.
    transform.SetLocalPlace(
        position + drift.Scaled({wave(0.71), wave(1), wave(0.53)}),
        rotation * Quaternion::Euler(turn + Vector3::Up * float(std::fmod(time * spin, 360))),
        scale * (1 + swell * wave(1)));
}
