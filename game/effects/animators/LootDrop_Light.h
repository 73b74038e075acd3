#pragma once

#include "engine/curves/Curve.h"
#include "engine/curves/Gradient.h"
#include "engine/objects/SceneObject.h"
#include "game/effects/animators/LootDropTiming.h"

/// Lets the `Lamp` on its object swell, change its colour and fade.
class LootDrop_Light : public LootDropTiming {
public:
    static void Describe(ClassOf<LootDrop_Light>& it);

    /// Both times `GraphIntensityMultiplier` give its strength.
    Curve LightCurve = Curve::EaseInOut(0, 0, 1, 1), LightCurveFadeOut = Curve::EaseInOut(0, 1, 1, 0);
    float GraphIntensityMultiplier = 1;
    /// Times the colour that the lamp has at first.
    Gradient LightColor;

    void SetStartColor(Colour colour) { startColor = colour; }

private:
    void OnCreated() override;
    void Run(float share) override;
    void Fade(float share) override;

    Colour startColor;
};
