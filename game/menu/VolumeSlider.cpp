/*
 * Binds a slider to one of the player's volumes: the first frame shows the stored level, and each
 * later change goes to the settings, to the saved value and to the sound.
 */
#include "game/menu/VolumeSlider.h"

#include <array>

#include "engine/panels/Slider.h"
#include "engine/sound/SoundSource.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"

namespace {

struct Option {
    float PlayerOptions::*level;
    const char* key;
};

/// In the order of `VolumeSlider::Volume`.
constexpr std::array options{Option{&PlayerOptions::masterVolumeLevel, PreferenceKeys::masterVolumePrefKey},
                             Option{&PlayerOptions::musicLevel, PreferenceKeys::musicVolumePrefKey},
                             Option{&PlayerOptions::sfxLevel, PreferenceKeys::sfxVolumePrefKey}};

}  // namespace

void VolumeSlider::Describe(ClassOf<VolumeSlider>& it) {
    it.Field("volume", &VolumeSlider::volume);
}

void VolumeSlider::OnFirstFrame() {
    Slider& slider = *object.Get<Slider>();
    slider.SetValue((*AppSettings::instance).*options.at(std::size_t(volume)).level);
    // Added after the stored level is set, so that setting it can't run `Set`, which would save it
    // again and play the sample.
    slider.Changed.Add(*this, &VolumeSlider::Set);
}

void VolumeSlider::Set(float level) {
    // `volume` is the index here, and `at` throws if it has no entry.
    const Option& option = options.at(std::size_t(volume));
    (*AppSettings::instance).*option.level = level;
    Saved::Write(option.key, level);
    AppSettings::instance->ApplySound();
    // For what is not heard in a menu anyway.
    if (const Ref<SoundSource> sample = object.Get<SoundSource>())
        sample->Play();
}
