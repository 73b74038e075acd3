#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/units/TalvecAISystem.h"

/// For shooters that have more than shots: instead of one they heal themselves when they are weak, or summon
/// others. Every copy shows it; the owner's takes effect.
class UnitSupport : public Component {
public:
    static void Describe(ClassOf<UnitSupport>& it);

    struct Ability {
        /// The health that it gives back, or the template that it summons, which must be of its own side.
        int healing = 0;
        std::string summons;
        /// Shown at its hit point; may be none.
        Ref<SceneObject> castEffect;
        /// Which of its attack clips, from 0.
        int AbilityAnimaition = 0;

        static void Describe(ClassOf<Ability>& it);
    };

    // Set by the template.
    std::vector<Ability> SupportAbilities, SummoningAbilities;
    int HealthPercentageToHeal = 40;
    /// In seconds.
    float HealingCooldown = 12;
    int MaxAllowedSummonedAI = 2;

    /// For the attack that begins. False when that is to be a shot.
    bool Pick();
    /// False when nothing was picked.
    bool Cast();

private:
    void OnCreated() override;

    void Summon(const std::string& kind);
    void SummonedNetworked(int viewId);

    Ref<TalvecAISystem> unit;
    std::optional<Ability> picked;
    double nextHealing = 0;
    std::vector<Ref<ZelvorActor>> summoned;
};
