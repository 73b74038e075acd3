#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"
#include "engine/sound/Sound.h"

class TalvecAISystem;

/// What is heard and seen of a unit's fight: it cries out, flinches and bleeds.
class UnitVoice : public Component {
public:
    static void Describe(ClassOf<UnitVoice>& it);

    enum class UseBloodEffect { Yes, No };

    // Set by the template.
    std::vector<Sound> AttackSounds, ImpactSounds, InjuredSounds, DeathSounds;
    /// For hits that it takes while it blocks.
    std::vector<Sound> BlockSounds;
    UseBloodEffect UseBloodEffectRef = UseBloodEffect::Yes;
    std::vector<Ref<SceneObject>> BloodEffectsList;
    /// In the place of the first, for players who have asked for it.
    Ref<SceneObject> alternativeBloodEffect;
    float bloodScale = 1;
    int TotalHitAnimations = 1;
    /// Between two cries and two flinches, so that under steady fire it still gets its legs moving.
    float flinchSeconds = 1.2f;

private:
    void OnFirstFrame() override;

    void Wince();
    void Thud();
    void Bleed();
    void Say(const std::vector<Sound>& clips);
    void CryLast();

    Ref<TalvecAISystem> unit;
    double lastCry = -1000, lastFlinch = -1000, lastBlood = -1000, lastBlock = -1000;
};
