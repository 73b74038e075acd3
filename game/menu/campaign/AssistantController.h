#pragma once

#include <vector>

#include "engine/maths/Colour.h"
#include "engine/objects/SceneObject.h"
#include "engine/sound/SoundSource.h"
#include "game/menu/campaign/VoiceGlow.h"

class Model;

/// The hologram by the map table. It welcomes the player and speaks briefings through the `SoundSource` of
/// its object, glows with its voice, and looks at the player or at what it explains.
class AssistantController : public Component {
public:
    static void Describe(ClassOf<AssistantController>& it);

    std::vector<Ref<SceneObject>> tablePoints;
    /// When silent, and when loud.
    std::vector<Colour> eyesColor;
    /// The others are for the first return after the campaign is won.
    std::vector<Sound> welcomeClips, homecomingClips;
    Ref<Model> meshRenderer;
    /// Seconds, in turns, during a briefing.
    float timeLookPlayer = 7, timeLookTable = 4;

    /// In place of whatever it was saying. It leaves newcomers to their guide.
    void Explain(const Sound& briefing);
    /// A welcome goes on.
    void EndBriefing();

private:
    void OnFirstFrame() override;
    void OnFrame() override;

    void Turn(float seconds);

    bool explainingMission = false;
    float briefingTime = 0;
    /// None while it looks at the player.
    Ref<SceneObject> attentionPoint;
    VoiceGlow glow;
};
