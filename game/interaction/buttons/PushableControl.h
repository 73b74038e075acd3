#pragma once

#include "engine/objects/Event.h"
#include "game/interaction/buttons/PhysicalControl.h"

/// A solid button that the player's hands push in, along its object's forward axis. It springs back by
/// itself.
class PushableControl : public PhysicalControl {
public:
    static void Describe(ClassOf<PushableControl>& it);

    /// What moves: a child that rests at this object's place.
    Ref<SceneObject> cap;
    /// In metres: how far it goes in, and how far from its axis a hand still meets it.
    float travel = 0.04f, radius = 0.09f;

    /// From 0, out, to 1.
    Event<float> ValueChanged;
    Event<> MaxLimitReached, MinLimitReached;

    void Click() override { SetValue(1); }

private:
    void OnFrame() override;

    /// How far a hand at this point of the world has pushed it.
    float PushedBy(Vector3 hand) const;
    void SetValue(float to);

    float value = 0;
    /// It has told so, and was not out again.
    bool isIn = false;
};
