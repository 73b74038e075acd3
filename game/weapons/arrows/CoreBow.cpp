/*
 * Derives the look of the bow from one number, the travel of its slide: the limbs turn by it and
 * the string is laid through it. The archer's peer sends that number through WriteState; elsewhere
 * ReadState keeps it as toldTravel, and OnLateFrame eases the local slide toward it before
 * anything is drawn from it.
 */
#include "game/weapons/arrows/CoreBow.h"

#include "engine/effects/WorldLine.h"
#include "engine/maths/Numbers.h"
#include "game/interaction/haptics/KeltarsBhapticsPlayer.h"
#include "game/weapons/parts/VRGunSlide.h"

void CoreBow::Describe(ClassOf<CoreBow>& it) {
    it.Inherits<DrawnWeapon>();
    it.Field("upperLimb", &CoreBow::upperLimb);
    it.Field("lowerLimb", &CoreBow::lowerLimb);
    it.Field("limbBend", &CoreBow::limbBend);
    it.Field("upperTip", &CoreBow::upperTip);
    it.Field("lowerTip", &CoreBow::lowerTip);
    it.Field("bowString", &CoreBow::bowString);
}

void CoreBow::OnCreated() {
    DrawnWeapon::OnCreated();
    Racked.Add(*this, &CoreBow::FeelFullDraw);
}

void CoreBow::FeelFullDraw() {
    if (const Ref<KeltarsBhapticsPlayer> vest = KeltarsBhapticsPlayer::Worn(); vest && heldBy)
        vest->PlayEffect(KeltarsBhapticsPlayer::Effect::ArrowPulling, !heldBy->IsLeftHand());
}

void CoreBow::SetHolster(bool isHolstered) {
    fixedArrow->SetActive(isLoaded && !isHolstered);
}

void CoreBow::OnLateFrame() {
    constexpr float CatchingUp = 15;
    // Eases by a share of the gap, at 60 frames a second 15/60, a quarter. Once the arrow is gone
    // the string snaps to 0 instead of easing back.
    if (!IsMine())
        slide->DrawTo(isLoaded ? Blend(slide->Travel(), toldTravel, CatchingUp * FrameTime()) : 0);
    // A travel of 0.5 with a limbBend of 16 turns the limbs by 8 degrees, in opposite senses.
    const float bend = limbBend * slide->Travel();
    upperLimb->transform.SetLocalRotation(Quaternion::Euler(-bend, 0, 0));
    lowerLimb->transform.SetLocalRotation(Quaternion::Euler(bend, 0, 0));
    bowString->points.clear();
    // The order makes the line: tip, slide, tip. Its points are local to bowString, so world
    // positions are converted.
    for (const SceneObject* point : {upperTip.Get(), &slide->object, lowerTip.Get()})
        bowString->points.push_back(bowString->transform.PointToLocal(point->transform.Position()));
}

void CoreBow::WriteState(ValueList& state) {
    // Nothing is written while the bow is neither held nor drawn.
    if (heldBy || slide->Travel() > 0)
        state = {slide->Travel()};
}

void CoreBow::ReadState(StateReader& state) {
    // A NaN would pass through the blend into the slide and the limb angles, so it counts as
    // undrawn.
    const float travel = state.Read<float>();
    toldTravel = std::isfinite(travel) ? travel : 0;
}
