#pragma once

#include <vector>

#include "engine/panels/Group.h"
#include "game/menu/campaign/VoiceGlow.h"

class Model;

/// A hologram that stands on the floor and always faces the player. Whoever looks back can read its caption.
/// It may be a unit too, and then can't be destroyed.
class AssistantRotationController : public Component {
public:
    static void Describe(ClassOf<AssistantRotationController>& it);

    /// When silent, and when loud.
    std::vector<Colour> eyesColor;
    Ref<Model> meshRenderer;
    /// Fades the caption. One that is hidden in the template appears when it is first needed, and can so
    /// write itself before the player's eyes.
    Ref<Group> canvas;

private:
    void OnFirstFrame() override;
    void OnFrame() override;

    void FadeCaption(float seconds);

    // Seconds since the other was last the case.
    float timeLookingAtMe = 0, timeNOTLookingAtMe = 0;
    VoiceGlow glow;
};
