#pragma once

#include "engine/objects/Component.h"

class VRInput;

/// For machines at fairs, on the hand: whoever holds the pad down for 5 seconds starts the level anew. With
/// the makers' switch `DebugMode` on, all that is saved is deleted, too.
class DemoReseter : public Component {
public:
    static void Describe(ClassOf<DemoReseter>& it);

private:
    void OnFirstFrame() override;
    void OnFrame() override;
    static void Reset();

    static constexpr float HoldSeconds = 5;

    Ref<VRInput> vrInput;
    /// Seconds until it happens.
    float counter = 0;
};
