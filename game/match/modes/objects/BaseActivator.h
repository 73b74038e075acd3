#pragma once

#include "engine/objects/SceneObject.h"

class PushableControl;
class Shape;
class ZelvorStructure;

/// The button that captures a gate in Domination and Supremacy. It only asks; the master's mode decides.
class BaseActivator : public Component {
public:
    static void Describe(ClassOf<BaseActivator>& it);

    // ---- Set by the template

    Ref<ZelvorStructure> thisStructure;
    /// Shown while this player is near, and could capture it.
    Ref<SceneObject> tooltip;
    /// It works, and its cap shines, only while this player could capture the gate.
    Ref<PushableControl> button;
    Ref<Shape> cap;

    /// This player has pressed it.
    void Activate();
    /// This player is near, and could capture the gate.
    bool IsAtHand() const;
    /// As the master: a bot of that team has reached it.
    void BotActivate(int teamId) const;

private:
    void OnFirstFrame() override;
    void OnFrame() override;

    bool CanBeCaptured() const;
    void PlayRevival();
};
