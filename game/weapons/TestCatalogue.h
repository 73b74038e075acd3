#pragma once

#include <fstream>
#include <iterator>
#include <optional>
#include <set>

#include "engine/network/Network.h"
#include "engine/objects/Create.h"
#include "game/foundation/tables/WeaponsConfiguration.h"
#include "game/units/TalvecAISystem.h"
#include "game/weapons/TestRange.h"

/// All weapons of these types that players are offered, so that tests take in new ones by themselves.
inline std::vector<WeaponsConfiguration::WeaponData> WeaponsOfTypes(const std::set<std::string>& types) {
    std::ifstream file(CONTENT_FOLDER "/texts/tables/weapons.json");
    std::vector<WeaponsConfiguration::WeaponData> weapons =
        WeaponsConfiguration::LoadFromJSON({std::istreambuf_iterator(file), {}}).weapons;
    std::erase_if(weapons, [&](const WeaponsConfiguration::WeaponData& weapon) {
        return !weapon.available || !types.contains(weapon.type);
    });
    return weapons;
}

/// Those whose cards tell what they do a second.
inline std::vector<WeaponsConfiguration::WeaponData> WeaponsOfWorth() {
    return WeaponsOfTypes({"Gun", "Bow", "Melee"});
}

/// What a weapon does a second to one alien that stands still, with the time that reloading takes: so many
/// metres ahead, or else near.
inline float MeasuredDamageASecond(const WeaponsConfiguration::WeaponData& weapon,
                                   std::optional<float> metres = {}) {
    constexpr int Seconds = 12, Plenty = 1000000;
    const bool isBow = weapon.type == "Bow", isBlade = weapon.type == "Melee";
    const float distance = metres.value_or(isBlade ? 1.1f : 4);
    Range range(Story::Gear::Mouse, weapon.id);
    Ref<TalvecAISystem> alien;
    bool isHeldDown = false;
    range.player.game.Do([&] {
        using enum GunSettings::FiringMode;
        const Transform& rig = ZelvorPlayerController::instance->transform;
        const Vector3 place = rig.Position() + rig.Forward() * distance;
        // An arrow falls by this on its way.
        const float fall = isBow ? 1.2f * distance * distance / (25 * 25) : 0;
        CreateEmpty("Mark", {.position = place + Vector3::Up * (0.4f + fall)});
        alien = network->Create("BugModel2AI", place, {})->Get<TalvecAISystem>();
        alien->isPosessed = true;
        alien->CurrentHealth = alien->StartingHealth = Plenty;
        // A flamethrower reads the trigger itself.
        const GunSettings::FiringMode mode = Range::Held()->firingMode;
        isHeldDown = !isBlade && (mode == FULLY_AUTOMATIC || mode == SAFE);
    });
    const std::string pull = isBow        ? "hold MouseLeft \n wait 0.8 \n release MouseLeft \n wait 0.2 \n"
                             : isHeldDown ? "hold MouseLeft \n wait 1 \n"
                                          : "tap MouseLeft 0.1 \n wait 0.1 \n";
    std::string script = "wait 0.3 \n aim Mark \n";
    for (int pulls = isBow || isHeldDown ? Seconds : 5 * Seconds; pulls > 0; --pulls)
        script += pull;
    EXPECT_TRUE(range.Plays(script));
    return float(Plenty - range.player.Ask([&] { return alien->CurrentHealth; })) / Seconds;
}
