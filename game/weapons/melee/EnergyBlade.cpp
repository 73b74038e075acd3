/*
 * Runs the energy blade from the trigger to the swing. Input goes through ToggleBladeStates and
 * Light to Show, which changes currentState and starts the growing, the shrinking and the sounds;
 * Light and ForceTurnOff also raise the events by which other peers learn of it. In a late frame
 * of a lit blade the speed of the core is measured first, since the looks, the hum and the lunge
 * all read speedVector. Rest and CanDamage share one pause, which runs down there too.
 */
#include "game/weapons/melee/EnergyBlade.h"

#include "engine/effects/Trail.h"
#include "engine/input/Input.h"
#include "engine/maths/Ease.h"
#include "engine/maths/Numbers.h"
#include "engine/objects/Create.h"
#include "engine/scenery/Lamp.h"
#include "engine/sound/SoundSource.h"
#include "engine/time/Tween.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/utilities/Dice.h"
#include "game/interaction/haptics/KeltarsBhapticsPlayer.h"
#include "game/weapons/AskPlayer.h"
#include "game/weapons/carrying/HandMoves.h"
#include "game/weapons/guns/VRGunHandler.h"

namespace {

constexpr int LungeTech = 7, DeflectionTech = 10;
constexpr float SecondsToLight = 0.15f, SecondsToGoOut = 0.3f;
constexpr float TrailFrom = 50, HighestHumAt = 150, SwooshFrom = 400, SecondsBetweenSwooshes = 0.4f;
constexpr float LowestHum = 1.48f, HighestHum = 1.58f;
constexpr Vector3 SwollenCore{1.2f, 2, 1.2f};
constexpr int LeastRateForLights = 65;

void ShakeVestWithBlade(const VRInteractor& hand) {
    if (const Ref<KeltarsBhapticsPlayer> vest = KeltarsBhapticsPlayer::Worn())
        vest->PlayEffect(KeltarsBhapticsPlayer::Effect::InteractSaber, hand.IsLeftHand());
}

}  // namespace

void EnergyBlade::Describe(ClassOf<EnergyBlade>& it) {
    it.Field("baseDamage", &EnergyBlade::baseDamage);
    it.Field("BonusVsStructures", &EnergyBlade::BonusVsStructures);
    it.Field("BonusVsBosses", &EnergyBlade::BonusVsBosses);
    it.Field("canDamageDelay", &EnergyBlade::canDamageDelay);
    it.Field("wideBlade", &EnergyBlade::wideBlade);
    it.Field("swordBlade", &EnergyBlade::swordBlade);
    it.Field("whiteBlade", &EnergyBlade::whiteBlade);
    it.Field("trails", &EnergyBlade::trails);
    it.Field("lightEffects", &EnergyBlade::lightEffects);
    it.Field("ScaleMultiplier", &EnergyBlade::ScaleMultiplier);
    it.Field("maxSpeedRatio", &EnergyBlade::maxSpeedRatio);
    it.Field("hitEffectPrefab", &EnergyBlade::hitEffectPrefab);
    it.Field("bladeLoopAudio", &EnergyBlade::bladeLoopAudio);
    it.Field("bladeStatesAudio", &EnergyBlade::bladeStatesAudio);
    it.Field("bladeStartClip", &EnergyBlade::bladeStartClip);
    it.Field("bladeStopClip", &EnergyBlade::bladeStopClip);
    it.Field("swooshes", &EnergyBlade::swooshes);
    it.Method("ACTION", &EnergyBlade::ACTION);
}

void EnergyBlade::OnCreated() {
    item = object.Get<VRGunHandler>();
    initialScale = whiteBlade->transform.LocalScale();
}

// ---- Its form

void EnergyBlade::ACTION(Ref<VRInteractor> hand) {
    if (item->heldBy != hand || !AskPlayer::MayFire())
        return;
    if (!item->IsHeldOnScreen())
        return ToggleBladeStates();
    if (currentState == BladeState::Off)
        ToggleBladeStates();
    HandMoves& arm = *object.Get<HandMoves>();
    // The side changes only when Play accepts the swing, so a refused press doesn't break the
    // alternation, and a thrust leaves it alone.
    if (input->Get("Run").isHeld)
        arm.Play("Thrust");
    else if (arm.Play(swingsBack ? "Backhand" : "Swing"))
        swingsBack = !swingsBack;
}

// Off and Sword lead to WideBlade, WideBlade to Sword; the blade never goes out this way.
void EnergyBlade::ToggleBladeStates() {
    Light(currentState == BladeState::WideBlade ? BladeState::Sword : BladeState::WideBlade);
}

void EnergyBlade::Light(BladeState form) {
    // Set before the event is raised, as the replicator sends it along with the form.
    canDeflect = AskPlayer::HasResearched(DeflectionTech);
    Show(form);
    if (item->heldBy) {
        item->heldBy->TriggerHapticPulse(120);
        ShakeVestWithBlade(*item->heldBy);
    }
    OnBladeChanged.Raise();
}

void EnergyBlade::Show(BladeState state) {
    // currentState is already the new one when Grow reads it below. Showing the same form twice
    // does nothing, so a repeated message starts no sound or tween.
    const BladeState before = std::exchange(currentState, state);
    if (before == state)
        return;
    const bool isLit = state != BladeState::Off;
    for (const auto& [form, blade] :
         {std::pair(BladeState::WideBlade, wideBlade), std::pair(BladeState::Sword, swordBlade)})
        if (form == before || form == state)
            Grow(*blade, form == state);
    whiteBlade->SetActive(isLit);
    // The next measurement then starts from rest, with no way behind it.
    prevPos.reset();
    if (!isLit)
        bladeLoopAudio->Stop();
    if (!object.IsActive())
        return;
    bladeStatesAudio->PlayOnce(isLit ? bladeStartClip : bladeStopClip);
    if (isLit && !bladeLoopAudio->IsPlaying())
        bladeLoopAudio->Play();
}

void EnergyBlade::Grow(SceneObject& blade, bool activate) {
    // Below a scale of nothing no place can be worked out.
    static constexpr float Smallest = 0.01f;
    // On a change of form the old one stays visible while it shrinks; when the blade goes out it
    // vanishes at once.
    blade.SetActive(currentState != BladeState::Off);
    StartTween(
        *this, blade.Name(), activate ? SecondsToLight : SecondsToGoOut,
        [grown = Ref<SceneObject>(blade), activate](float progress) {
            const float share = Eased(Ease::Out, progress);
            grown->transform.SetLocalScale(Vector3::One * std::max(activate ? share : 1 - share, Smallest));
            if (!activate && progress >= 1)
                grown->SetActive(false);
        });
}

// Raises OnTurnOff only for a lit blade that is put out on this peer; a message from the network
// passes true and isn't sent round again.
void EnergyBlade::ForceTurnOff(bool isRPC) {
    const bool wasLit = currentState != BladeState::Off;
    Show(BladeState::Off);
    if (wasLit && !isRPC)
        OnTurnOff.Raise();
}

// ---- In a swing

void EnergyBlade::OnLateFrame() {
    if (item->IsHeldOnScreen() && AskPlayer::MayFire() && input->Get("Reload").wentDown)
        ToggleBladeStates();
    // A frame without length would make MeasureSwing divide by zero.
    if (currentState == BladeState::Off || FrameTime() == 0)
        return;
    pause -= FrameTime();
    MeasureSwing();
    ShowSwing();
    if (currentState == BladeState::WideBlade && AskPlayer::Owns(item->heldBy) &&
        AskPlayer::HasResearched(LungeTech))
        FollowThrust();
}

void EnergyBlade::MeasureSwing() {
    // A carried blade is measured in the space of its root object, and the way is then turned back
    // to world directions; a loose one is measured in the world itself.
    const Ref<SceneObject> carrier = item->item->Parent() ? object.Root() : nullptr;
    const Vector3 core = whiteBlade->transform.Position();
    const Vector3 place = carrier ? carrier->transform.PointToLocal(core) : core;
    const Vector3 way = place - prevPos.value_or(place);
    prevPos = place;
    speedVector = (carrier ? carrier->transform.DirectionToWorld(way) : way) / FrameTime();
}

void EnergyBlade::ShowSwing() {
    const float speedRatio = speedVector.Length() * ScaleMultiplier;
    for (const Ref<Trail>& trail : trails)
        trail->SetEnabled(speedRatio > TrailFrom);
    // Once off they stay off, as nothing in this class switches them on again.
    if (AppSettings::instance && AppSettings::instance->FPSCounter() < LeastRateForLights)
        for (const Ref<Lamp>& light : lightEffects)
            light->SetEnabled(false);
    // With the defaults, 3 m/s gives 300 of 600, which is half way: 1.1 times the size in x and z,
    // 1.5 times in y.
    whiteBlade->transform.SetLocalScale(
        Blend(initialScale, initialScale.Scaled(SwollenCore), speedRatio / maxSpeedRatio));
    bladeLoopAudio->pitch = Blend(LowestHum, HighestHum, speedRatio / HighestHumAt);
    // The countdown stands first in the condition so that it runs on slow frames too; a swoosh
    // needs more than 4 m/s at the default multiplier.
    if ((swooshDelay -= FrameTime()) > 0 || speedRatio <= SwooshFrom || !item->item->Parent() ||
        swooshes.empty())
        return;
    swooshDelay = SecondsBetweenSwooshes;
    bladeStatesAudio->PlayOnce(dice->Pick(swooshes));
}

void EnergyBlade::FollowThrust() {
    const Transform& eyes = AskPlayer::Eyes()->transform;
    const Vector3 facing = eyes.Forward().Flat().Normalized();
    const float stretch = (item->heldBy->transform.Position() - eyes.Position()).Flat().Length();
    // This is reached only under the conditions in OnLateFrame, so the timers of the lunge stand
    // still whenever they fail.
    if (lunge.Pass(FrameTime(), {speedVector, wideBlade->transform.Forward(), facing, stretch}))
        AskPlayer::Lunge(facing);
}

void EnergyBlade::HitSomething(Vector3 point) const {
    Create(*hitEffectPrefab, {.position = point, .rotation = Quaternion::Look(speedVector)});
    if (!item->heldBy)
        return;
    item->heldBy->TriggerHapticPulse(90);
    ShakeVestWithBlade(*item->heldBy);
}
