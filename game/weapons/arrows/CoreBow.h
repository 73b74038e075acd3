#pragma once

#include "engine/network/Streamed.h"
#include "game/weapons/arrows/DrawnWeapon.h"

class WorldLine;

/// The plasma bow. Its slide is the middle of its string; the limbs follow the draw, also for the others.
class CoreBow : public DrawnWeapon, public Streamed {
public:
    static void Describe(ClassOf<CoreBow>& it);

    /// They turn about their x axes, toward the archer.
    Ref<SceneObject> upperLimb, lowerLimb;
    /// Degrees at a full draw.
    float limbBend = 16;
    /// The string runs from one through the slide to the other. It is seen from its own object.
    Ref<SceneObject> upperTip, lowerTip;
    Ref<WorldLine> bowString;

    void SetHolster(bool isHolstered) override;
    void WriteState(ValueList& state) override;
    void ReadState(StateReader& state) override;

private:
    void OnCreated() override;
    void OnLateFrame() override;

    bool IsDrawKeyHeld() const override { return IsTriggerPulled(); }
    void FeelFullDraw();

    /// On the other peers: how far its archer has it drawn.
    float toldTravel = 0;
};
