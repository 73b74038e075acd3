#include "game/interaction/haptics/VibrationManager.h"

#include <algorithm>

#include "engine/input/Input.h"

void VibrationManager::Describe(ClassOf<VibrationManager>& it) {
    it.Method("TriggerVibration",
              static_cast<void (VibrationManager::*)(int, Side)>(&VibrationManager::TriggerVibration));
}

void VibrationManager::OnFirstFrame() {
    if (instance)
        Destroy();
    else
        instance = *this;
}

void VibrationManager::TriggerVibration(int iteration, int frequency, int strength, Side controller) {
    std::vector<std::uint8_t> clip(std::max(iteration, 0));
    for (std::size_t i = 0; i < clip.size(); i += std::max(frequency, 1))
        clip[i] = std::uint8_t(std::clamp(strength, 0, 255));
    input->Vibrate(controller, std::move(clip));
}

void VibrationManager::TriggerVibration(int type, Side controller) {
    if (type == 0)
        TriggerVibration(11, 10, 255, controller);
}
