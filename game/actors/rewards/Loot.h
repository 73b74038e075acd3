#pragma once

#include <optional>
#include <string>

#include "engine/classes/Value.h"

/// What a crate holds. It travels as the data with which its reward is created.
struct Loot {
    enum class Kind { Health, Weapon, PowerUp, Minerals, Unit };
    enum class PowerUp { Invisibility, IncreasedDamage };

    /// Of the first four kinds; the rest is power-ups.
    struct Odds {
        float health = 0.15f, weapon = 0.15f, minerals = 0.15f, unit = 0.15f;
        /// Among power-ups.
        float invisibility = 0.4f;
    };

    Kind kind = Kind::Minerals;
    /// Places in the tables of weapons and of structures.
    int weapon = 0, unit = 0;
    /// The view of the character that has opened the crate.
    int opener = 0;
    PowerUp powerUp = PowerUp::Invisibility;

    /// Never of the kind before, which is -1 at first, if anything else can be had.
    static Loot Draw(const Odds& odds, int kindBefore);
    /// From a map's words: "Minerals,False", "Weapon,AK6,True", "Unit,8,False", "PowerUp,Invisibility,False".
    static Loot FromText(const std::string& text);
    /// The last of those words: the crate hangs where it was put.
    static bool Hangs(const std::string& text);

    ValueList ToData() const;
    /// None for what is no loot, or names what there isn't.
    static std::optional<Loot> FromData(const ValueList& data);

    /// Of its weapon or unit; empty for other kinds, and when there is no such template.
    std::string TemplateName() const;
};
