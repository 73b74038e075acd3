#pragma once

#include "engine/objects/Component.h"

/// Lets the switch on its object open and close the player's microphone, at once and for later runs.
class MicrophoneSwitch : public Component {
public:
    static void Describe(ClassOf<MicrophoneSwitch>&) {}

private:
    void OnFirstFrame() override;
    void Set(bool isOpen);
};
