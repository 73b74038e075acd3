/*
 * Turns the distance of the nearer hand into one number and drives the whole look with it, so that
 * scale, spin, colour and icon turn change together each frame.
 */
#include "game/weapons/selector/HandApproach.h"

#include "engine/maths/Numbers.h"
#include "engine/scenery/Shape.h"
#include "game/interaction/VRInteractor.h"
#include "game/weapons/AskPlayer.h"

namespace {

constexpr Colour ReachedColour{1, 0.64f, 0.18f};
constexpr float ReachedScale = 1.2f, ReachedIconTurn = 15;
// Degrees a second.
constexpr float IdleSpin = 10, ReachedSpin = 55;

}  // namespace

void HandApproach::Describe(ClassOf<HandApproach>& it) {
    it.Field("backgroundRotator", &HandApproach::backgroundRotator);
    it.Field("weaponIcons", &HandApproach::weaponIcons);
    it.Field("maxDistance", &HandApproach::maxDistance);
    it.Field("backColor", &HandApproach::backColor);
}

float HandApproach::Nearness() const {
    // Starting at twice the distance gives 0 when no hand is found.
    float nearest = 2 * maxDistance;
    for (const bool isLeft : {true, false})
        if (const Ref<VRInteractor> hand = AskPlayer::Hand(isLeft))
            nearest = std::min(nearest, Distance(hand->transform.Position(), transform.Position()));
    // With maxDistance at 0.065, a hand at 0.065 m or closer gives 1, at 0.0975 m 0.5, and from
    // 0.13 m on 0.
    return Clamp01(2 - nearest / maxDistance);
}

void HandApproach::OnFrame() {
    const float near = Nearness();
    Transform& backing = backgroundRotator->transform;
    backing.SetLocalScale(Vector3::One * Blend(1.f, ReachedScale, near));
    // The spin adds up over frames and so needs the frame time; the scale and the icons' turn are
    // set outright.
    backing.Turn({0, Blend(IdleSpin, ReachedSpin, near) * FrameTime(), 0});
    backgroundRotator->SetColour("colour", Blend(backColor, ReachedColour, near));
    weaponIcons->transform.SetLocalRotation(Quaternion::Euler(0, ReachedIconTurn * near, 0));
}
