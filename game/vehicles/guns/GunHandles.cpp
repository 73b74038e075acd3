/*
 * Turns the grips on two handles into the aim of a mounted gun. Pickup and drop events of the
 * handles reach `NoteGrip`, which keeps the flags, sets the starting angles and grounds or frees
 * the gunner. In each late frame `Aim` then follows the hands while both handles are held, and the
 * checks that may make hands let go run after it. `GripToward` is the reverse of `Aim`: it finds
 * the place of a hand from a target.
 */
#include "game/vehicles/guns/GunHandles.h"

#include <algorithm>
#include <cmath>

#include "engine/maths/Numbers.h"
#include "game/actors/ZelvorActor.h"
#include "game/actors/turrets/LineOfFire.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/movement/ArcTeleporter.h"
#include "game/player/movement/RigTravel.h"

namespace {

/// The degrees by which a line through the pivot leaves the axis. None for hands at the pivot, where the
/// least tremble would swing the gun all the way round.
std::optional<float> DegreesOffAxis(float across, float along) {
    constexpr float DeadZone = 0.02f;
    // Written as a negated comparison so that NaN fails it too; the second test catches infinite
    // input.
    if (!(std::hypot(across, along) > DeadZone) || !std::isfinite(across + along))
        return std::nullopt;
    // The ratio drops the sign of the side, so hands behind the pivot give the direction before
    // it: 0.1 to the left and 0.5 behind is -0.1 / -0.5, about 11 degrees to the right.
    return std::atan(across / along) * ToDegrees;
}

/// The controller whose button opens the arc. None at a screen, where the pad is that button and steers too,
/// and for who needs the button to reload.
Ref<VRInput> ButtonsOfArc() {
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    const Ref<ArcTeleporter> arc = rig ? RigTravel::TeleporterOf(*rig) : nullptr;
    const Ref<VRInput> buttons = arc ? arc->object.Get<VRInput>() : nullptr;
    const bool opensArc = buttons && !AppSettings::instance->FPSMode && !ArcTeleporter::WorksMagazines() &&
                          buttons->hmdType() != VRInput::HMDType::VIVE;
    return opensArc ? buttons : nullptr;
}

}  // namespace

void GunHandles::Describe(ClassOf<GunHandles>& it) {
    it.Field("leftHandle", &GunHandles::leftHandle);
    it.Field("rightHandle", &GunHandles::rightHandle);
    it.Field("horizontalRotationComp", &GunHandles::horizontalRotationComp);
    it.Field("verticalRotationComp", &GunHandles::verticalRotationComp);
    it.Field("yawLimit", &GunHandles::yawLimit);
    it.Field("slipsWhenFar", &GunHandles::slipsWhenFar);
    it.Field("groundsGunner", &GunHandles::groundsGunner);
}

void GunHandles::OnCreated() {
    // `NoteGrip` gets the flag of the handle by reference, so one method serves both sides.
    leftHandle->pickupEvent.Add(*this, [this] { NoteGrip(isLeftGrabbed, true); });
    leftHandle->dropEvent.Add(*this, [this] { NoteGrip(isLeftGrabbed, false); });
    rightHandle->pickupEvent.Add(*this, [this] { NoteGrip(isRightGrabbed, true); });
    rightHandle->dropEvent.Add(*this, [this] { NoteGrip(isRightGrabbed, false); });
}

// ---- Holding

Ref<GunHandles> GunHandles::HeldBy(const VRInteractor& hand) {
    return hand.heldItem ? hand.heldItem->object.GetAbove<GunHandles>() : nullptr;
}

bool GunHandles::IsHeldBy(const VRInteractor& hand) const {
    return (isLeftGrabbed && leftHandle->heldBy.Get() == &hand) ||
           (isRightGrabbed && rightHandle->heldBy.Get() == &hand);
}

void GunHandles::SetUsable(bool usable) {
    if (!usable)
        LetGo();
    for (const Ref<GunHandle>& handle : {leftHandle, rightHandle}) {
        handle->DisableHover();
        handle->interactionDisabled = !usable;
    }
}

bool GunHandles::YieldToArc() {
    return bool(ButtonsOfArc());
}

void GunHandles::LetGo() const {
    for (const Ref<GunHandle>& handle : {leftHandle, rightHandle})
        if (handle->heldBy)
            handle->heldBy->Drop();
}

// Runs on each change of grip. When the second hand joins, `yaw` and `pitch` are read back from
// where the gun points now, so that it does not jump. `pitchOfGrip` becomes what the hands ask for
// beyond that: hands 0.1 above and 0.5 behind a level barrel ask for about 11 degrees down, and
// `Aim` takes these 11 off again.
void GunHandles::NoteGrip(bool& isGrabbed, bool grabs) {
    isGrabbed = grabs;
    pitchOfGrip = 0;
    if (IsHeldByBoth()) {
        const Vector3 way = transform.DirectionToLocal(AimDirection());
        yaw = std::atan2(way.x, way.z) * ToDegrees;
        pitch = std::atan2(-way.y, way.Flat().Length()) * ToDegrees;
        constexpr float MostAmiss = 35;
        // With the heading undone, y and z alone give the pitch. Hands at the pivot ask for
        // nothing, so the present pitch stands in and the offset is 0.
        const Vector3 behind = Quaternion::Euler(0, -yaw, 0) * Hands();
        const float asked = DegreesOffAxis(-behind.y, behind.z).value_or(pitch);
        pitchOfGrip = AppSettings::instance->FPSMode ? 0 : std::clamp(asked - pitch, -MostAmiss, MostAmiss);
    }
    if (groundsGunner)
        GroundGunner();
    GripChanged.Raise();
}

void GunHandles::GroundGunner() {
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    // A value in `wasJetPackDisabled` also marks the gunner as grounded. If that already agrees
    // with the main hand there is nothing to do; a second pass would overwrite the saved value
    // with `true`.
    if (!rig || IsHeldBy(*rig->MainHand()) == wasJetPackDisabled.has_value())
        return;
    // Taking hold switches teleporting off and letting go switches it on outright, whereas the jet
    // pack gets back the value it had before.
    rig->teleportEnabled = wasJetPackDisabled.has_value();
    if (wasJetPackDisabled)
        rig->jetPackDisabled = *std::exchange(wasJetPackDisabled, std::nullopt);
    else
        wasJetPackDisabled = std::exchange(rig->jetPackDisabled, true);
}

// A mere tap would throw the gunner out in the midst of a fight.
void GunHandles::LetGoForArc() {
    constexpr float Meant = 0.4f;
    const Ref<VRInput> buttons = ButtonsOfArc();
    // A single frame without the button starts the count anew. Without `buttons` it is 0, so past
    // the next check `buttons` is set.
    arcSeconds = buttons && buttons->ActionPressed("TELEPORT") ? arcSeconds + FrameTime() : 0;
    if (arcSeconds < Meant)
        return;
    arcSeconds = 0;
    // The handles go first: dropping the main hand's one is what lets `GroundGunner` enable
    // teleporting again before the button is passed on.
    LetGo();
    buttons->SendMessageToInteractor("TELEPORT");
}

void GunHandles::OnLateFrame() {
    if (IsHeldByBoth())
        Aim();
    if (wasJetPackDisabled)
        LetGoForArc();
    if (slipsWhenFar) {
        SlipWhenFar(*leftHandle, leftSeconds);
        SlipWhenFar(*rightHandle, rightSeconds);
    }
}

void GunHandles::SlipWhenFar(GunHandle& handle, float& heldSeconds) const {
    constexpr float Grace = 0.3f, ArmsReach = 1.5f;
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    // Time is counted for each handle from when it is taken, so a hand has 0.3 seconds before the
    // distance to the eyes matters. A count above 0 also means that `heldBy` is set.
    heldSeconds = handle.heldBy ? heldSeconds + FrameTime() : 0;
    if (rig && heldSeconds > Grace &&
        Distance(rig->centerEyeAnchor->transform.Position(), handle.transform.Position()) > ArmsReach)
        handle.heldBy->Drop();
}

// ---- Aiming

Vector3 GunHandles::Hands() const {
    // Both handles must be held, as both `heldBy` are dereferenced.
    return transform.PointToLocal(
        (leftHandle->heldBy->transform.Position() + rightHandle->heldBy->transform.Position()) / 2);
}

void GunHandles::Aim() {
    const Vector3 hands = Hands();
    // At or beyond the limit the old yaw stays, and the pitch below is still worked out, against
    // that old heading.
    if (const auto wanted = DegreesOffAxis(hands.x, hands.z); wanted && std::abs(*wanted) < yawLimit)
        yaw = *wanted;
    const Quaternion heading = Quaternion::Euler(0, yaw, 0);
    const Vector3 behind = heading.Inverse() * hands;
    if (const auto asked = DegreesOffAxis(-behind.y, behind.z))
        pitch = *asked - pitchOfGrip;
    horizontalRotationComp->transform.SetLocalRotation(heading);
    verticalRotationComp->transform.SetLocalRotation(Quaternion::Euler(pitch, 0, 0));
}

Vector3 GunHandles::FirstSeen(Vector3 from, Vector3 direction) const {
    // Barrels that met any nearer would cross.
    constexpr float Nearest = 5, Farthest = 1000;
    const std::optional<Hit> hit = FirstInLineOfFire(from, direction, Farthest, ZelvorActor::Of(object));
    // A hit at 2 gives a point at 5, and no hit one at 1000.
    return from + direction * (hit ? std::max(hit->distance, Nearest) : Farthest);
}

Vector3 GunHandles::GripToward(const GunHandle& handle, Vector3 target) const {
    const Vector3 way = transform.PointToLocal(target);
    // One degree inside the limit, as `Aim` ignores an angle that reaches it: a limit of 90 gives
    // 89 at most.
    const float widest = yawLimit - 1;
    // `Aim` takes `pitchOfGrip` off what the hands ask for, so it is added here. The handle's
    // resting place is then swung about the pivot by these angles.
    const Quaternion turn =
        Quaternion::Euler(std::atan2(-way.y, way.Flat().Length()) * ToDegrees + pitchOfGrip,
                          std::clamp(std::atan2(way.x, way.z) * ToDegrees, -widest, widest), 0);
    return transform.PointToWorld(turn * handle.transform.LocalPosition());
}
