#pragma once

#include "engine/effects/Particles.h"
#include "engine/objects/SceneObject.h"
#include "engine/sound/SoundSource.h"

/// A gust of sand or snow that swells and dies away: the `Particles` on its object, and its sound if it has
/// one.
class SandEffectController : public Component {
public:
    static void Describe(ClassOf<SandEffectController>& it);

    /// Particles a second at full strength.
    int rateMax = 100;
    /// Seconds in which the rate changes by one.
    float waitingTime = 0.1f;

    /// Only while none blows.
    void ActivateWind();
    /// Not while it still swells.
    void DeactivateWind();

private:
    void OnCreated() override;
    void OnFrame() override;
    void OnDisabled() override { trend = Trend::Steady; }
    void Blow(float rate);

    enum class Trend { Steady, Swelling, Dying };
    Trend trend = Trend::Steady;
    Ref<Particles> sandParticles;
    Ref<SoundSource> windAudio;
    float fullVolume = 1;
};
