#pragma once

#include <optional>
#include <vector>

#include "engine/objects/Event.h"
#include "engine/objects/SceneObject.h"
#include "engine/sound/Sound.h"
#include "game/weapons/melee/Lunge.h"

class Lamp;
class SoundSource;
class Trail;
class VRGunHandler;
class VRInteractor;

/// The blade of the hilt beside it: which form is lit, how it looks and sounds in a swing, and the lunge. The
/// trigger lights it and changes its form. At a flat screen the left button lights and swings it, with the
/// running key thrusts it, and the reload key changes its form.
class EnergyBlade : public Component {
public:
    static void Describe(ClassOf<EnergyBlade>& it);

    enum class BladeState { Off, WideBlade, Sword };

    // ---- Set by the template
    int baseDamage = 200;
    float BonusVsStructures = 0.05f, BonusVsBosses = 0.05f;
    /// Seconds after a hit in which it does no harm.
    float canDamageDelay = 0.3f;
    /// Each has an `EnergyBladeDamager`, and grows out of the hilt.
    Ref<SceneObject> wideBlade, swordBlade;
    /// It swells with speed, which is measured at its place.
    Ref<SceneObject> whiteBlade;
    std::vector<Ref<Trail>> trails;
    std::vector<Ref<Lamp>> lightEffects;
    /// From metres a second to the measure of a swing: trails show from 50, a swoosh comes from 400.
    float ScaleMultiplier = 100, maxSpeedRatio = 600;
    /// A template.
    Ref<SceneObject> hitEffectPrefab;
    Ref<SoundSource> bladeLoopAudio, bladeStatesAudio;
    Sound bladeStartClip, bladeStopClip;
    std::vector<Sound> swooshes;

    // ---- How it is
    BladeState currentState = BladeState::Off;
    Ref<VRGunHandler> item;
    /// Its holder has the research.
    bool canDeflect = false;
    /// On the holder's peer.
    Event<> OnBladeChanged, OnTurnOff;

    bool CanDamage() const { return pause <= 0; }
    /// It has hit, or met another blade.
    void Rest() { pause = canDamageDelay; }
    /// Sparks, and a jolt in the hand.
    void HitSomething(Vector3 point) const;

    void ACTION(Ref<VRInteractor> hand);
    void ToggleBladeStates();
    /// As its holder, for all.
    void Light(BladeState form);
    /// On this peer alone.
    void Show(BladeState state);
    void ForceTurnOff(bool isRPC);

private:
    void OnCreated() override;
    void OnLateFrame() override;

    void Grow(SceneObject& blade, bool activate);
    void MeasureSwing();
    void ShowSwing();
    void FollowThrust();

    float pause = 0, swooshDelay = 0;
    /// As seen from whoever carries it, so that walking is no swing.
    std::optional<Vector3> prevPos;
    Vector3 speedVector, initialScale;
    Lunge lunge;
    bool swingsBack = false;
};
