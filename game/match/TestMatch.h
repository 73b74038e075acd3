#pragma once

#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/match/GameControllerBase.h"
#include "game/testing/Story.h"

// For tests of matches; all but the first two act on the current game.

/// Stands in the desert with a body, without having come through the menu.
inline Story::Player& InDesert(Story& story, const std::function<void(AppSettings&)>& configure = {}) {
    Story::Player& player = story.Add("Ann", Story::Gear::Mouse, "Desert");
    player.game.Do([&] {
        AppSettings& settings = *AppSettings::instance;
        settings.PrepareSoloMatch("Desert");
        settings.CompanionUnits.clear();
        if (configure)
            configure(settings);
    });
    EXPECT_TRUE(player.Plays("until health > 0"));
    return player;
}

/// By mouse, on either side of the place where players arrive in the desert; it takes minerals.
inline testing::AssertionResult BuildsTurretAndDroid(Story::Player& player) {
    return player.Plays(R"(
        tap E
        press "Turret card"
        click -5,0,2
        until count Turret is 1
        press "CombatDroid card"
        click 5,0,2
        until count CombatDroid is 1)");
}

inline GameControllerBase& TheHub() {
    return *GameControllerBase::instance;
}

inline WaveManager& TheDirector() {
    return *TheHub().waveManager;
}

inline Wave WaveOfRunners(int count, float gap) {
    return {.enemyTypes = {"BugModel2AI"}, .enemiesToSpawn = count, .secondsBetweenEnemies = gap};
}

/// By this player.
inline void Slay(ZelvorActor& victim) {
    victim.TakeDamage(1000000, {}, 0, ZelvorCharacter::Local()->object, {});
}

inline void SlayAllEnemies() {
    for (const Ref<ZelvorActor>& enemy : std::vector(TheDirector().aliveEnemies))
        if (enemy && !enemy->IsDead)
            Slay(*enemy);
}
