/*
 * Builds clips of one strength byte per tick and hands them to the input, which plays them on a
 * controller. The pulse and sound overloads each fill a clip, and the numbered one calls the pulse
 * overload.
 */
#include "game/interaction/haptics/VibrationManager.h"

#include <algorithm>

#include "engine/Game.h"
#include "engine/content/Content.h"
#include "engine/input/Input.h"
#include "engine/sound/SoundFile.h"

void VibrationManager::Describe(ClassOf<VibrationManager>& it) {
    // The name has three overloads, so the cast picks the one that takes a type.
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
    // A step of at least 1 keeps the loop from standing still. With 11 ticks and a frequency of
    // 10, ticks 0 and 10 sound and the nine between stay 0.
    for (std::size_t i = 0; i < clip.size(); i += std::max(frequency, 1))
        clip[i] = std::uint8_t(std::clamp(strength, 0, 255));
    input->Vibrate(controller, std::move(clip));
}

void VibrationManager::TriggerVibration(const Sound& vibrationAudio, Side controller) {
    SoundFile file(Game::Current()->content.PathOf(vibrationAudio.File()));
    const std::vector<std::int16_t> samples = file.Read(0, file.Length());
    // The extra tick keeps the clip from being empty for a very short sound.
    std::vector<std::uint8_t> clip(std::size_t(file.Seconds() * Input::ClipRate) + 1);
    for (std::size_t i = 0; i < samples.size(); i += std::size_t(file.Channels())) {
        // Samples are spread over the ticks in proportion: of 100 samples and 11 ticks, sample 50
        // falls into tick 5. Each tick keeps its loudest sample; -32768 would give 256, hence the
        // limit of 255.
        std::uint8_t& tick = clip[i * clip.size() / samples.size()];
        tick = std::max(tick, std::uint8_t(std::min(std::abs(samples[i]) / 128, 255)));
    }
    input->Vibrate(controller, std::move(clip));
}

void VibrationManager::TriggerVibration(int type, Side controller) {
    if (type == 0)
        TriggerVibration(11, 10, 255, controller);
}
