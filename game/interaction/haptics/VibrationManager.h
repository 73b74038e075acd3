#pragma once

#include "engine/PerGame.h"
#include "engine/input/Key.h"
#include "engine/objects/SceneObject.h"
#include "engine/sound/Sound.h"

/// Plays short trains of pulses on a controller, in the place of what that was playing.
class VibrationManager : public Component {
public:
    static void Describe(ClassOf<VibrationManager>& it);

    static inline Instance<VibrationManager> instance;

    /// So many ticks long, of which the first and each `frequency`th after it has that strength, up to 255.
    void TriggerVibration(int iteration, int frequency, int strength, Side controller);
    /// As loud as the first channel of that sound is from moment to moment.
    void TriggerVibration(const Sound& vibrationAudio, Side controller);
    /// 0 is the double tick of a touch; there are no others.
    void TriggerVibration(int type, Side controller);

private:
    void OnFirstFrame() override;
};
