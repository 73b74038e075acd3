#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

class Bar;
class Lamp;
class Particles;
class SoundSource;
class Text;
class VRGunHandler;

/// On the root of the flamethrower: it burns while the trigger is held and there is fuel. Pulling its slide
/// refills it, and so does its owner's return to life; at a flat screen it needs no fuel.
class FlameThrowerController : public Component {
public:
    static void Describe(ClassOf<FlameThrowerController>& it);

    Ref<VRGunHandler> gunHandler;
    /// A full tank. The flame takes 90 a second.
    float ammo = 250;
    /// With a `FlamethrowerDamager`.
    Ref<Particles> flameEffect;
    /// It flickers at the strength that it has in the template.
    Ref<Lamp> flameLight;
    std::vector<Ref<SoundSource>> audios;
    Ref<Bar> radialBar;
    Ref<Text> leftBulletsText;

    float currentAmmo = 0;
    /// The flame burns.
    bool shoot = false;

    // The owner's calls reach the others too.
    void CreateFireFlame();
    void StopFireFlame();

private:
    void OnCreated() override;
    void OnFirstFrame() override;
    void OnFrame() override;

    void FollowTrigger();
    void SetFuel(float fuel);
    void Flicker();

    bool triggerPressed = false;
    float fullLight = 0, glow = 0;
    int shownPercent = -1;
};
