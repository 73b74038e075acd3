#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/PerGame.h"
#include "engine/objects/SceneObject.h"

/// Lets the player feel shots, hits and flight through a vest with arm bands and a head piece. Each of its
/// five parts plays one pattern at a time.
///
///     if (const Ref<KeltarsBhapticsPlayer> vest = KeltarsBhapticsPlayer::Worn())
///         vest->PlayEffect(KeltarsBhapticsPlayer::Effect::Healing);
class KeltarsBhapticsPlayer : public Component {
public:
    static void Describe(ClassOf<KeltarsBhapticsPlayer>& it);

    // clang-format off
    enum class Effect {
        Test, Recoil, Spawn, Reload, ExplosiveDamage, BulletDamage, FireDamage, RangedDamage, MeleeDamage,
        BigMeleeDamage, Death, Flying, JetPackStart, DrivingVehicle, VehicleIdle, VehicleStart, ArrowPulling,
        JetPackFlying, Slash, InteractSaber, Healing,
    };
    // clang-format on
    enum class Source { RArm, LArm, Head, LVest, RVest };

    struct Pattern {
        /// Patterns that feel the same on either side share a row.
        std::vector<std::string> names;
        float seconds = 0;
        /// From 0 to 1, spread evenly over that time.
        std::vector<float> strengths;

        static void Describe(ClassOf<Pattern>& it);
    };
    /// What drives a real vest.
    class Device {
    public:
        virtual ~Device() = default;
        /// In the place of what that part was playing.
        virtual void Play(Source source, const std::string& name, const Pattern& pattern) = 0;
    };

    static inline Instance<KeltarsBhapticsPlayer> instance;
    /// The same, but none unless the player wants to feel it.
    static Ref<KeltarsBhapticsPlayer> Worn();

    std::vector<Pattern> patterns;
    /// Without one nothing is felt.
    std::shared_ptr<Device> device;

    /// The side of the hand that does it, and whether the other one helps.
    void PlayEffect(Effect effect, bool leftHand = false, bool bothHands = false);
    /// Only `Recoil` is felt, and only of weapons that have one.
    void PlayWeaponEffect(Effect effect, const std::string& weapon, bool leftHand, bool bothHands);

private:
    void OnCreated() override;

    void Play(Source source, const std::string& name);
    /// For what is asked for in every frame: it isn't begun again while it, or a variant of it, plays.
    void KeepPlaying(Source source, const std::string& name, const std::string& variant = "");

    struct Playing {
        std::string name;
        double end = 0;
    };
    std::array<Playing, 5> playing;
};
