#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

class Bar;
class Text;
class ZelvorActor;

/// Keeps the HUD's numbers up to date while they are shown. What has nothing to say in a mode is hidden.
class HudNumbers : public Component {
public:
    static void Describe(ClassOf<HudNumbers>& it);

    Ref<Text> health, minerals, timer, timerName;
    /// Where they end, and no score tells those of the side.
    Ref<Text> lives;
    Ref<Bar> healthBar;
    /// These share a plate with what the match is lost with.
    Ref<Text> progress, task, threat;
    /// Says that some of it is being attacked, which may well happen behind the player's back.
    Ref<SceneObject> objectiveAlarm;
    /// On the alarm: an arrow to the right, which turns to where that is.
    Ref<SceneObject> alarmArrow;
    Ref<Text> frameRate;

private:
    void OnLateFrame() override;

    void ShowAlarm(const std::vector<Ref<ZelvorActor>>& actors) const;
};
