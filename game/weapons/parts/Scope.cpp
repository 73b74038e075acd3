/*
 * Turns the holding player's pad presses into zoom steps, and draws the lens only while it is at
 * the eye. OnFrame finds the press, then sets camera and lens anew; ScopeToggle chooses between
 * lens and screen view. Widen undoes the screen zoom, also when the gun is let go or the scope is
 * disabled.
 */
#include "game/weapons/parts/Scope.h"

#include "engine/scenery/Camera.h"
#include "engine/scenery/LiveTexture.h"
#include "game/weapons/AskPlayer.h"
#include "game/weapons/guns/VRGunHandler.h"

namespace {

constexpr int LensPixels = 384;
/// Its picture costs as much as a third eye's, so it is drawn only within so many metres of the head.
constexpr float EyeRelief = 0.35f;

}  // namespace

void Scope::Describe(ClassOf<Scope>& it) {
    it.Field("camera", &Scope::camera);
    it.Field("lens", &Scope::lens);
    it.Field("zooms", &Scope::zooms);
    it.Field("screenZoom", &Scope::screenZoom);
    it.Method("ScopeToggle", &Scope::ScopeToggle);
}

void Scope::OnCreated() {
    gunHandler = object.GetAbove<VRGunHandler>(Inactive::Include);
}

void Scope::OnFrame() {
    const bool isHeld = AskPlayer::Owns(gunHandler->heldBy);
    const bool isPressed = isHeld && gunHandler->heldBy->vrInput->PadPressed();
    // The exchange comes first so that `wasPressed` is renewed every frame; a held press thus
    // toggles once.
    if (!std::exchange(wasPressed, isPressed) && isPressed)
        ScopeToggle();
    if (!isHeld)
        Widen();

    const bool isAtEye =
        isHeld && !gunHandler->IsHeldOnScreen() &&
        Distance(AskPlayer::Eyes()->transform.Position(), lens->transform.Position()) < EyeRelief;
    if (isAtEye && !camera->target) {
        camera->target = std::make_shared<LiveTexture>(Image(LensPixels, LensPixels));
        lens->SetTexture("colourMap", camera->target);
    }
    camera->fieldOfView = zooms.at(zoom);
    camera->SetEnabled(isAtEye);
    lens->object.SetActive(isAtEye);
}

void Scope::ScopeToggle() {
    if (!gunHandler->IsHeldOnScreen()) {
        // With zooms of 8 and 4 the index runs 0, 1, 0.
        zoom = (zoom + 1) % std::max<std::size_t>(zooms.size(), 1);
    } else if (narrowed) {
        Widen();
    } else if ((narrowed = Camera::Main())) {
        usualView = std::exchange(narrowed->fieldOfView, screenZoom);
    }
}

void Scope::Widen() {
    // Clearing `narrowed` as it is read lets OnFrame call this every frame without writing an old
    // view back twice.
    if (const Ref<Camera> view = std::exchange(narrowed, nullptr))
        view->fieldOfView = usualView;
}
