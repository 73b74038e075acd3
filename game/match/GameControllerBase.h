#pragma once

#include "engine/PerGame.h"
#include "engine/objects/Event.h"
#include "game/match/MatchRoster.h"
#include "game/match/WaveManager.h"

/// The hub of a match. Every level has one; the component of its mode sits on the same object.
class GameControllerBase : public MatchRoster {
public:
    static void Describe(ClassOf<GameControllerBase>& it);

    /// None outside of levels.
    static inline Instance<GameControllerBase> instance;
    /// The stage at which a staged match goes on when its level is loaded again.
    static inline PerGame<int> checkpoint{0};

    Ref<WaveManager> waveManager;
    /// How long the host's console says a match lasts, in seconds.
    float matchTimer = 120;
    bool matchStarted = false;
    /// The scripted first match of Survival is being played.
    bool isSurvivalTutorial = false;
    /// The room has got another master since this level began.
    bool masterLeft = false;
    Event<> GameStarted;

    // ---- For all players in the room

    /// Also goes on after a pause.
    void StartGameBase();
    // Only the master may pause and reset.
    void PauseGameBase() { Call(To::All, &GameControllerBase::PauseGame); }
    void ResetGameBase() { Call(To::All, &GameControllerBase::ResetGame); }
    /// Writes the settings' mode and state into the room.
    void SetRoomPropertiesFromConfig();
    /// At the master's word all take the room's mode and `matchTimer`.
    void GetRoomPropertiesBase() { Call(To::All, &GameControllerBase::GetRoomProperties); }

private:
    void OnCreated() override;

    void StartGame();
    void PauseGame();
    void ResetGame() { matchStarted = false; }
    void GetRoomProperties();
};
