#pragma once

#include "engine/objects/Component.h"

/// Lets the slider on its object set one of the player's volumes, which is heard at once and kept.
class VolumeSlider : public Component {
public:
    static void Describe(ClassOf<VolumeSlider>& it);

    enum class Volume { Master, Music, Effects };
    Volume volume = Volume::Master;

private:
    void OnFirstFrame() override;
    void Set(float level);
};
