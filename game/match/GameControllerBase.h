#pragma once

#include <optional>

#include "engine/PerGame.h"
#include "engine/text/Date.h"
#include "game/actors/ZelvorActor.h"
#include "game/foundation/settings/GameModes.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/match/MatchAlerts.h"
#include "game/match/MatchRules.h"
#include "game/match/WaveManager.h"

/// The hub of a match: it starts, pauses and ends it for all. Every level has one; the director of the waves
/// and the component of the mode sit on the same object. The state is `AppSettings::gameState`.
///
/// It has the rest from its bases: `MatchRoster` (players, bots, teams), `MatchScores` (kills, `Stats`),
/// `MatchRules` (minerals, weapons, coming back) and `MatchAlerts`.
class GameControllerBase : public MatchRules, public MatchAlerts {
public:
    static void Describe(ClassOf<GameControllerBase>& it);

    /// None outside of levels.
    static inline Instance<GameControllerBase> instance;
    /// The stage at which a staged match goes on when its level is loaded again.
    static constexpr PerGame<int>& checkpoint = CoreSceneLoader::Checkpoint;
    /// There is a match, and it has begun and not ended.
    static bool IsRunning();

    // ---- Set by the scene, the map or the mode

    /// By banners, voices and the intercom.
    bool announceWaves = true;
    /// What units and bots go for.
    Ref<SceneObject> MainObjective;
    /// Where dropships land in the present stage.
    std::vector<Ref<SceneObject>> DropshipPoints;
    std::string leaderBoardId, leaderBoardKey;

    // ---- Start and pause

    /// Any player may. After a pause, the master's goes on.
    void StartGameBase();
    // Only the master may. A pause also ends when it leaves, and with the match.
    void PauseGameBase() { Call(To::All, &GameControllerBase::PauseGame); }
    void ResumeGameBase() { Call(To::All, &GameControllerBase::ResumeGame); }
    void ResetGameBase() { Call(To::All, &GameControllerBase::ResetGame); }
    bool IsPaused() const { return isPaused; }

    /// On every peer, again at each stage, and for a newcomer when the master has told it.
    Event<> GameStarted;
    Event<> GamePaused, GameResumed;

    // ---- The end. Any peer may find it, however often: it asks the master, who ends the match once, for
    // all. Of a guest it believes only what it sees itself: `EndClaims.h`.

    /// Where players fight each other, the leading team wins instead.
    void SetGameEnded(bool victory);
    /// Or `Draw`. Nobody loses to rivals who have left: whoever is left wins after a while (`LeftAlone`).
    void SetGameEndedTeams(int winnerTeam);

    /// Once on every peer, when the following are known.
    Event<> GameEnded;
    /// By this player's side.
    bool LastGameWon = false;
    int WinnerTeam = 0;
    /// Where players fight each other. It pays all of them as a defeat does.
    bool IsDrawn() const;

    // ---- Time

    /// Seconds since the match began, also for newcomers.
    float gameDuration = 0;
    std::optional<Date> startTime;
    /// How long the host's console says a match lasts, in seconds.
    float matchTimer = 120;

    // "02:05": since the start, until the end, until the next wave.
    std::string GetGameDuration() const;
    std::string GetGameTimer() const;
    std::string GetWaveTimer() const;

    // ---- The room

    /// The room has got another master since this level began.
    bool masterLeft = false;

    /// Writes the settings' mode and state into the room.
    void SetRoomPropertiesFromConfig();
    /// At the master's word all take the room's mode and `matchTimer`.
    void GetRoomPropertiesBase() { Call(To::All, &GameControllerBase::GetRoomProperties); }

    // ---- What others keep and tell here, each peer for itself

    /// Each adds itself.
    std::vector<Ref<ZelvorActor>> warpGates;
    /// That of this player's side; may be none.
    Ref<SceneObject> armory;
    std::vector<int> armoryAppliedUpgrades;
    /// The kind of the last crate, so that the next one differs.
    int lastRewardIndex = -1;
    std::vector<ZelvorActor::ActorNameId> seenEnemies;

    Event<> StageEnded, ObjectiveChanged, CheckPointReached, ResearchCompleted, ShowSpawnLimits,
        HideSpawnLimits;

    // ---- For all peers

    struct AlienArtifactData {
        bool recovered = false;
        int artifactType = 0, researchPoints = 0;
    };
    AlienArtifactData recoveredArtifact;

    /// Gives what this player has just built its team, and sets a structure to work; also for later players.
    void SetStructureParameters(int teamId, int viewId);

private:
    struct End {
        bool victory;
        int winnerTeam;
    };

    void OnCreated() override;
    void OnFirstFrame() override;
    void OnFrame() override;

    void PreloadWhatMayCome() const;

    void StartGame();
    void Begin(float secondsAgo);
    void PauseGame();
    void ResumeGame();
    void ResetGame() { matchStarted = false; }
    void GetRoomProperties();

    void Welcome(int player);
    void JoinGame(GameState state, float seconds, bool paused);
    void FollowNewMaster();
    void TakeOver();

    void AskForEnd(End end);
    void EndGame(bool victory, int winnerTeam);
    void SetDuration(float seconds);
    void SetWinnerTeam(int winnerTeam);
    void SetNetworkGameVictory() { Finish(true); }
    void SetNetworkGameDefeat() { Finish(false); }
    void Finish(bool victory);

    void SetStructureParametersNetworked(int viewId, int teamId);

    // Here, unlike the settings' state, only by the players' calls.
    bool matchStarted = false, isPaused = false, hasEnded = false;
    /// The master that was asked may leave without an answer.
    std::optional<End> askedEnd;
};
