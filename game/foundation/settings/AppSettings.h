#pragma once

#include <string>
#include <vector>

#include "engine/PerGame.h"
#include "engine/objects/SceneObject.h"
#include "game/foundation/settings/BuildSettings.h"
#include "game/foundation/settings/LevelRecords.h"
#include "game/foundation/settings/MatchTuning.h"
#include "game/foundation/settings/PlayerOptions.h"
#include "game/foundation/settings/PlayerProgress.h"
#include "game/foundation/settings/PreferenceKeys.h"
#include "game/foundation/settings/TeamRules.h"
#include "game/foundation/tables/GameTables.h"

struct PlayerReward;
struct StructureData;

/// The one store of settings, progress, and what a match is to be like:
///
///     if (AppSettings::instance->gameState == GameState::GameEnded)
///
/// What belongs together has a class of its own, from which this one has it. Here is what needs several of
/// them. It lives from the first scene to the end; copies in later scenes give way to it.
class AppSettings : public Component,
                    public PreferenceKeys,
                    public BuildSettings,
                    public LevelRecords,
                    public MatchTuning,
                    public PlayerOptions,
                    public PlayerProgress,
                    public GameTables,
                    public TeamRules {
public:
    static void Describe(ClassOf<AppSettings>& it);

    static inline Instance<AppSettings> instance;

    // ---- Rules of matches; in match/SettingsInMatch.cpp

    /// Seconds between waves. The level's own number counts, unless the default is asked for.
    float GetWaveCoolDownTime(bool getDefault) const;
    /// Minerals that a player gets a second; the same holds for these.
    float GetResourcesXSecond(bool getDefault) const;
    bool IsStructureUnlocked(const StructureData& item) const;
    /// Never while the player climbs.
    bool GetShowInventoryWeapons() const;

    // ---- What menus show

    std::vector<std::string> botNames;

    /// The colours of the displays that count ammunition.
    struct BulletCountColorScheme {
        int id = 0;
        Colour backGroundColor, loadingBarColor, textColor;

        static void Describe(ClassOf<BulletCountColorScheme>& it);
    };
    std::vector<BulletCountColorScheme> counterColorSchemes;

    // ---- Options and weapons

    /// The code of the chosen language: "en".
    std::string Language() const;
    // Who has changed options of that kind makes them heard, or seen.
    void ApplySound() const;
    void ApplyDisplay() const;

    void SetShowInventoryWeapons(bool show) { showInventoryWeapons = show; }
    /// Reads the catalogue anew, with what the player has unlocked.
    void LoadWeaponConfiguration() { LoadWeapons(UnlockAllWeapons); }
    /// Gives the achievements that the player has earned by now.
    void CheckAchievements();

    // ---- The galaxy

    enum class Reward { Research, Experience, Minerals };

    int currentMissionsComplete = 0;
    std::string currentMissionsDifficulties;
    std::string currentMissionsIDs;
    Reward currentRewardType = Reward::Research;
    /// What comes up twice is drawn twice as often.
    std::vector<Reward> possibleRewards{Reward::Research, Reward::Research, Reward::Minerals,
                                        Reward::Experience};

    // These two are in galaxy/SettingsOfGalaxy.cpp.

    /// The planet that the current match is fought for, as a number in a text; empty when there is none.
    std::string GetCurrentPlanetId() const;
    /// Pays what a win on a planet brings: research points, and the reward of a battle there, which is the
    /// result.
    PlayerReward NewMapCompleted(const std::string& sceneName, const std::string& difficultyName,
                                 const std::string& mapId, bool alreadyCompleted);

    /// Draws another kind of reward than the last one.
    void GetNextReward();

    // ---- Frames a second

    static constexpr int FullFrameRate = 90;

    bool countFps = false;
    /// Seconds that a frame takes, smoothed.
    float avgFPS = 0;
    /// For rules that save effects on a slow machine: `FullFrameRate` while the display keeps its own rate,
    /// whatever that is, and before any frame was counted. Where the game pins the rate, that one.
    int FPSCounter() const;

private:
    void OnCreated() override;
    void OnFirstFrame() override;
    void OnFrame() override;

    void LoadPreferences();
    void ApplyLanguage();
    void ChooseLanguageOfSystem();

    bool showInventoryWeapons = true;
};
