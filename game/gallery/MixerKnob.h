#pragma once

#include <string>

#include "engine/objects/SceneObject.h"

/// Lets a slider or a switch set one parameter of the mixer, until its scene ends.
class MixerKnob : public Component {
public:
    static void Describe(ClassOf<MixerKnob>& it);

    std::string parameter;

    /// Of a volume, from 0 to 1.
    void SetShare(float share);
    /// Of a low-pass filter.
    void SetMuffled(bool isMuffled);

private:
    void OnEnabled() override;
    void OnDisabled() override;

    float found = 0;
};
