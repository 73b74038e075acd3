#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/classes/ClassOf.h"
#include "game/foundation/settings/GameModes.h"

struct PlayerReward;

/// What carries a match from the menus into the level: whoever starts one sets these first. A part of
/// `AppSettings`.
class MatchSettings {
public:
    enum class GameNetWorkModeTypes { SinglePlayer, MultiPlayer };
    enum class Difficulty { Easy, Normal, Hard, Insane, Custom };
    /// The names of those that are ranked, from the gentlest on.
    static inline const std::vector<std::string> DifficultyNames{"Easy", "Normal", "Hard", "Insane"};

    /// A level that comes with the game, or a map that players made.
    struct LevelsData {
        /// The scene to load; for players' maps the map's id, of 36 characters.
        std::string sceneName;
        std::string leaderboardID;
        /// The name under which the level is completed and unlocked, and the key of what players read.
        std::string mapName;
        /// That key instead, where a mode has the same name.
        std::string title;
        /// On which it lies; empty for a place in space, or on a land of its own.
        std::string planet;
        bool completed = false;
        bool unlocked = false;
        // Keys of texts.
        std::string mission, missionLong;
        /// The map name of the level that follows in the campaign.
        std::string nextLevel;
        std::string nextLevelSceneName;
        /// The name of a mode.
        std::string defaultGameMode;
        std::string mapTitle;
        bool campaignLevel = false;
        /// Research points for the player's first victory in it.
        int researchReward = 0;
        int maxPlayers = 0;
        bool hasLevelTips = false;

        const std::string& Title() const { return title.empty() ? mapName : title; }
        PlayerReward FirstWinReward() const;

        static void Describe(ClassOf<LevelsData>& it);
    };

    GameNetWorkModeTypes GameMode = GameNetWorkModeTypes::SinglePlayer;
    Difficulty difficulty = Difficulty::Normal;
    GameType gameType = GameType::Defense;
    GameState gameState = GameState::WaitingToStart;
    DurationType durationType = DurationType::FixedWaves;
    WaveTrigger waveTrigger = WaveTrigger::FixedInterval;
    /// In minutes, where time ends the match.
    float GameDuration = 5;
    std::optional<LevelsData> currentLevel;
    bool isSinglePlayer = false;
    bool FriendlyFire = false;
    /// Aliens also attack where players fight each other.
    bool allowPvPAliens = false;
    bool fillPvPWithBots = true;
    bool coopMods = false;
    /// The planet of a match that is played alone; -1 is none.
    int currentPlanetID = -1;
    /// Units that stand beside the player when the match begins.
    std::vector<std::string> CompanionUnits;
    bool isPaused = false;
    /// Because the player looks at something else.
    bool pausedByFocus = false;

    /// Sets up the mode that a level is made for, with its usual end and waves. Without a level it is
    /// Defense; an unknown mode changes nothing.
    void SetSinglePlayerLevelConfig(const std::optional<LevelsData>& level);
    /// The same for the name of a mode.
    void SetGameConfig(const std::string& gameMode);

    bool IsPlayingInTeams() const;
    /// Players fight each other, alone or in teams.
    bool IsPlayingInVersusMode() const;
};
