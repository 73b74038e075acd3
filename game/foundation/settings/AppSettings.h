#pragma once

#include <string>
#include <vector>

#include "engine/PerGame.h"
#include "engine/objects/Component.h"
#include "game/foundation/settings/BuildSettings.h"
#include "game/foundation/settings/GameTables.h"
#include "game/foundation/settings/LevelRecords.h"
#include "game/foundation/settings/PlayerOptions.h"
#include "game/foundation/settings/PlayerProgress.h"
#include "game/foundation/settings/PreferenceKeys.h"
#include "game/foundation/settings/TeamRules.h"

/// The one store of settings, progress, and what a match is to be like:
///
///     if (AppSettings::instance->gameType == GameType::Conquer)
///
/// What belongs together has a class of its own, from which this one has it. Here is what needs several of them.
/// It lives from the first scene to the end; copies in later scenes give way to it.
class AppSettings : public Component,
                    public PreferenceKeys,
                    public BuildSettings,
                    public LevelRecords,
                    public PlayerOptions,
                    public PlayerProgress,
                    public GameTables,
                    public TeamRules {
public:
    static void Describe(ClassOf<AppSettings>& it);

    static inline Instance<AppSettings> instance;

    // ---- Rules of matches

    float resourcesXSecondCoop = 1;
    float resourcesXSecondVS = 10;
    float playerRespawnDelay = 10;
    float playerVSRespawnDelay = 5;
    float ReloadCooldown = 4;
    /// Seconds until what is dead is taken away.
    float StructuresDefaultDespawnTime = 1.5f;
    float CharactersDefaultDespawnTime = 1.5f;
    int distanceBonus = 2;
    float LastHitDelay = 0;
    float TalvecsClock = 0;
    /// What the health of units is multiplied with where players fight each other.
    float PvPUnitHpBonus = 3;
    float teleportEnergy = 1;
    float teleportMaxDistance = 10;
    /// How far a stick has to be pushed for a turn.
    float snapTurnTriggerThreshold = 0.5f;
    float repairCost = 2;
    /// The share of its price that a recycled thing brings.
    float recycleRatio = 0.5f;
    float powerUpsTimer = 37;

    /// Seconds between waves. The level's own number counts, unless the default is asked for.
    float GetWaveCoolDownTime(bool getDefault) const;
    /// Minerals that a player gets a second; the same holds for these.
    float GetResourcesXSecond(bool getDefault) const;
    bool IsStructureUnlocked(const StructuresConfiguration::StructureData& item) const;

    // ---- What menus show

    std::vector<GameTypeDefinition> gameTypeDefinitions;
    std::vector<std::string> botNames;

    /// The colours of the displays that count ammunition.
    struct BulletCountColorScheme {
        int id = 0;
        Colour backGroundColor, loadingBarColor, textColor;

        static void Describe(ClassOf<BulletCountColorScheme>& it);
    };
    std::vector<BulletCountColorScheme> counterColorSchemes;

    // ---- Options and weapons

    /// Never while the player climbs.
    bool GetShowInventoryWeapons() const;
    void SetShowInventoryWeapons(bool show) { showInventoryWeapons = show; }
    /// Reads the catalogue anew, with what the player has unlocked.
    void LoadWeaponConfiguration() { LoadWeapons(UnlockAllWeapons); }
    /// Gives the achievements that the player has earned by now.
    void CheckAchievements();

    // ---- The galaxy

    enum class Faction { Keltars, Bugs };
    enum class Reward { Research, Experience, Minerals };

    int currentMissionsComplete = 0;
    std::string currentMissionsDifficulties;
    std::string currentMissionsIDs;
    Reward currentRewardType = Reward::Research;
    /// What comes up twice is drawn twice as often.
    std::vector<Reward> possibleRewards{Reward::Research, Reward::Research, Reward::Minerals,
                                        Reward::Experience};
    Faction currentFaction = Faction::Keltars;

    /// Draws another kind of reward than the last one.
    void GetNextReward();

    // ---- Frames a second

    bool countFps = false;
    /// Seconds that a frame takes, smoothed.
    float avgFPS = 0;
    /// 0 before any frame was counted.
    int FPSCounter() const;

private:
    void OnCreated() override;
    void OnFirstFrame() override;
    void OnFrame() override;

    void LoadPreferences();
    void ApplySound() const;
    void ApplyDisplay();
    void ApplyLanguage();

    bool showInventoryWeapons = true;
    float unsavedFor = 0;
};
