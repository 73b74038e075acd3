#pragma once

#include "engine/curves/Curve.h"
#include "engine/objects/SceneObject.h"
#include "engine/sound/SoundSource.h"
#include "game/effects/animators/LootDropTiming.h"

/// Lets the `SoundSource` on its object swell and fade. Kept for finds that hum.
class LootDrop_AudioCurves : public LootDropTiming {
public:
    static void Describe(ClassOf<LootDrop_AudioCurves>& it) {
        it.Inherits<LootDropTiming>();
        it.Field("AudioCurve", &LootDrop_AudioCurves::AudioCurve);
        it.Field("AudioCurveFadeOut", &LootDrop_AudioCurves::AudioCurveFadeOut);
    }

    /// Shares of the volume that the source has at first.
    Curve AudioCurve = Curve::EaseInOut(0, 0, 1, 1), AudioCurveFadeOut = Curve::EaseInOut(0, 1, 1, 0);

private:
    void OnCreated() override { startVolume = object.Get<SoundSource>()->volume; }
    void Run(float share) override { SetShare(AudioCurve.At(share)); }
    void Fade(float share) override { SetShare(AudioCurveFadeOut.At(share)); }
    void SetShare(float share) const { object.Get<SoundSource>()->volume = share * startVolume; }

    float startVolume = 1;
};
