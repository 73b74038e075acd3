/*
 * Decides each frame whether a hand may launch a shield and whether its player asks for one, then
 * creates it over the network and starts the recharge. `OnFrame` runs the recharge, then reads the
 * trigger at a screen or times the gesture in a headset; both end in `FirePulse`, the sole way in
 * for a bot's mount. `isArmed` joins the two halves: `FirePulse` clears it and `OnFrame` sets it
 * again.
 */
#include "game/weapons/force/EnergyPulse.h"

#include "engine/network/Network.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/PlaceRules.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/interaction/VRInteractor.h"
#include "game/interaction/haptics/KeltarsBhapticsPlayer.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/weapons/AskPlayer.h"

namespace {

// Degrees at most: the fingers from upright, the hand from the gaze, the palm from ahead.
constexpr float FingersLean = 45, HandOffGaze = 50, PalmOffAhead = 35;

}  // namespace

void EnergyPulse::Describe(ClassOf<EnergyPulse>& it) {
    it.Field("coolDownPeriod", &EnergyPulse::coolDownPeriod);
    it.Field("activationPeriod", &EnergyPulse::activationPeriod);
    it.Field("botMount", &EnergyPulse::botMount);
    it.Method("FirePulse", &EnergyPulse::FirePulse);
}

void EnergyPulse::OnCreated() {
    interactor = object.Get<VRInteractor>();
}

void EnergyPulse::OnFrame() {
    // The recharge stands still, too, while this hand may not pulse. A bot's mount is not asked.
    if (!botMount && !MayPulse())
        return;
    if (!isArmed && (cooldownCounter -= FrameTime()) <= 0) {
        isArmed = true;
        if (!botMount)
            TellReady();
    }
    if (!isArmed || botMount || interactor->heldItem)
        return;
    if (AskPlayer::PlaysOnScreen()) {
        if (interactor->vrInput->TriggerPressed() && !ZelvorPlayerController::instance->isOnVehicle)
            FirePulse();
        return;
    }
    // One frame without the gesture starts the count anew. At frames of 0.06 s and the default 0.2
    // s, the fourth in a row fires, at 0.24. The grip needs just one counted frame.
    fireCounter = HoldsGesture() ? fireCounter + FrameTime() : 0;
    if (fireCounter > activationPeriod || (fireCounter > 0 && interactor->vrInput->GripPressed()))
        FirePulse();
}

bool EnergyPulse::MayPulse() const {
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    if (!AskPlayer::MayFire() || !rig->energyShieldEnabled || !rig->myCharacter ||
        !PlaceRules::Here().allowsWeapons)
        return false;
    // Who has drawn a gun with that hand is asked for the free one, too.
    const bool isOtherFree = !AskPlayer::PlaysOnScreen() && rig->SecondaryHand()->heldItem;
    // With a gun in the secondary hand, only the main one passes; `OnFrame` still refuses it if it
    // holds something.
    return interactor == (isOtherFree ? rig->MainHand() : rig->SecondaryHand());
}

Vector3 EnergyPulse::Palm() const {
    return interactor->IsLeftHand() ? transform.Right() : -transform.Right();
}

bool EnergyPulse::HoldsGesture() const {
    const Transform& eyes = AskPlayer::Eyes()->transform;
    return Angle(transform.Forward(), Vector3::Up) < FingersLean &&
           Angle(eyes.Forward(), transform.Position() - eyes.Position()) < HandOffGaze &&
           Angle(Palm(), eyes.Forward()) < PalmOffAhead;
}

Vector3 EnergyPulse::Direction() const {
    if (botMount)
        return transform.Forward();
    return AskPlayer::PlaysOnScreen() ? AskPlayer::Eyes()->transform.Forward() : Palm();
}

void EnergyPulse::TellReady() const {
    constexpr int LightTap = 35;
    interactor->TriggerHapticPulse(LightTap);
    if (SoundManager::instance)
        SoundManager::instance->PlayAutoReload();
}

void EnergyPulse::FirePulse() {
    // Asks and disarms in one step, so a second call before the recharge ends creates nothing.
    if (!std::exchange(isArmed, false))
        return;
    cooldownCounter = coolDownPeriod;
    fireCounter = 0;
    const Ref<ZelvorCharacter> caster =
        botMount ? object.GetAbove<ZelvorCharacter>() : ZelvorCharacter::Local();
    // At a screen the hand is still on its way up.
    const Vector3 place = !botMount && AskPlayer::PlaysOnScreen()
                              ? AskPlayer::Eyes()->transform.PointToWorld({-0.18f, -0.15f, 0.55f})
                              : transform.Position();
    // The id travels with the creation, so that other peers can look up the same caster; 0 is sent
    // when none was found.
    network->Create("EPC_v2", place, Quaternion::Look(Direction()), OwnedBy::Me, {caster ? caster->id : 0});
    if (botMount)
        return;
    interactor->TriggerHapticPulse(90);
    if (const Ref<KeltarsBhapticsPlayer> vest = KeltarsBhapticsPlayer::Worn())
        vest->PlayWeaponEffect(KeltarsBhapticsPlayer::Effect::Recoil, "AK5", interactor->IsLeftHand(), false);
    ZelvorPlayerController::instance->ShieldCreated.Raise();
}
