/*
 * Blends a camera between the player's eyes and its own place by `share`, which moves toward 1 or
 * 0 as `isEnabled` says. The object needs a parent, since its own place is kept relative to that.
 */
#include "game/effects/cameras/SmoothCameraChange.h"

#include "engine/Game.h"
#include "engine/scenery/Camera.h"

void SmoothCameraChange::Describe(ClassOf<SmoothCameraChange>& it) {
    it.Field("playerCamera", &SmoothCameraChange::playerCamera);
    it.Method("SmoothChange", &SmoothCameraChange::SmoothChange);
}

void SmoothCameraChange::OnCreated() {
    myPosition = transform.LocalPosition();
    myRotation = transform.LocalRotation();
}

void SmoothCameraChange::SmoothChange() {
    isEnabled = !isEnabled;
    // Also on the way back: this camera stays the view until the glide has come close to the eyes.
    Show(true);
}

void SmoothCameraChange::EnablePlayerCamera() {
    isEnabled = false;
    share = 0;
    Show(false);
}

void SmoothCameraChange::Show(bool own) const {
    object.Get<Camera>()->SetEnabled(own);
    playerCamera->SetEnabled(!own);
}

void SmoothCameraChange::OnLateFrame() {
    // Of what is left, in a second; and the metres from the eyes at which a cut is not noticed.
    constexpr float Rate = 5, CloseEnough = 1;
    if (!object.Get<Camera>()->IsEnabled())
        return;
    const Transform& eyes = playerCamera->transform;
    const Transform& parent = object.Parent()->transform;
    // The exponential makes the pace independent of the frame rate, and real time keeps the glide
    // going in a pause.
    const float step = 1 - std::exp(-Rate * Game::Current()->clock.RealFrameTime());
    share += ((isEnabled ? 1.0f : 0.0f) - share) * step;
    transform.SetPlace(Blend(eyes.Position(), parent.PointToWorld(myPosition), share),
                       Slerp(eyes.Rotation(), parent.Rotation() * myRotation, share));
    // `share` only creeps toward 0, so nearness ends the glide.
    if (!isEnabled && Distance(transform.Position(), eyes.Position()) < CloseEnough)
        EnablePlayerCamera();
}
