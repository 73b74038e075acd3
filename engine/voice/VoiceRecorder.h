#pragma once

#include "engine/classes/ClassOf.h"
#include "engine/objects/Component.h"

/// Lets the others hear this player, as long as it is on an object that this player has created and owns.
class VoiceRecorder : public Component {
public:
    static void Describe(ClassOf<VoiceRecorder>& it);

    bool transmits = false;
    /// The player talks while holding a key, and may begin at any moment.
    bool isReady = false;

private:
    void OnLateFrame() override;
};
