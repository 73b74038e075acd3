#pragma once

#include "engine/objects/SceneObject.h"

class Text;

/// Keeps a text at the match's clock: the time that is left or, where none ends it and once it is over, how
/// long it has lasted.
class DeathMatchTimerController : public Component {
public:
    static void Describe(ClassOf<DeathMatchTimerController>& it);

    Ref<Text> timer;

protected:
    void OnLateFrame() override;
};

/// The clock between the kills of both sides.
class DeathMatchPanelController : public DeathMatchTimerController {
public:
    static void Describe(ClassOf<DeathMatchPanelController>& it);

    Ref<Text> killsPlayerTeam, killsRivalTeam;

    void SetStatus(int allyKills, int rivalKills) const;
};

/// The clock between what is left of both sides' gates.
class DestroyTheBaseController : public DeathMatchPanelController {
public:
    static void Describe(ClassOf<DestroyTheBaseController>& it) { it.Inherits<DeathMatchPanelController>(); }

    void SetStatus(float allyKills, float rivalKills) const;
};
