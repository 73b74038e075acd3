#pragma once

#include <string>
#include <vector>

#include "engine/PerGame.h"
#include "engine/objects/Event.h"
#include "engine/panels/DropDown.h"
#include "engine/panels/Text.h"
#include "engine/time/Routine.h"

/// The host's console, on the match hub: how long a match lasts, its mode, start, pause and new scores. Only
/// the master of a versus match sees it, and only the master's word counts. While the match runs it is out of
/// the way; the hand menu pauses then.
class MasterClientController : public Component {
public:
    static void Describe(ClassOf<MasterClientController>& it);

    // Set by the template.
    Ref<SceneObject> panel;
    /// What is of use only in a pause with others. Before the match, the panel beside it has the start.
    std::vector<Ref<SceneObject>> pauseControls;
    /// The length of the match, for modes that have one.
    std::vector<Ref<SceneObject>> timeControls;
    /// Its options begin with minutes: "10 min".
    Ref<DropDown> timerDropdown;
    /// Its options are deathmatch, team deathmatch, capture the flag and supremacy.
    Ref<DropDown> modeDropDown;
    /// Tells all players "Start" and "Game Paused"; it may be missing.
    Ref<Text> statusText;
    /// What `timerDropdown` offers.
    std::vector<float> minutes;

    /// Here, what the host tells all players: "Start", "Game Paused", or nothing any more.
    static inline PerGame<Event<std::string>> Announced;

    /// Connects, and gives the room its first length and scores.
    void Connect();
    void Disconnect();

    /// Tells the room the hub's match length.
    void SetProperties();
    void SelectMatchTime(const Ref<DropDown>& dropDown);
    /// The level is loaded anew, since a mode gives out sides and bots when it begins.
    void SelectGameMode(const Ref<DropDown>& dropDown);

    /// Also after a pause.
    void StartGame();
    /// Whoever is alone then pauses for nobody else: the match goes on when a friend arrives.
    void PauseGame();
    void ResetAllParameters();

    /// This player may pause the running match, or end it for everybody. Where strangers can enter, whoever
    /// has only become the master because the host has gone may not, as long as others play on; nor may
    /// anybody in a match for the ladder.
    static bool MayStopMatch();

private:
    void OnFirstFrame() override;

    void ShowChoices();
    /// Offers only what would have an effect now.
    void ShowControls();
    void EndLonelyPause();
    Routine ConnectAndPrepare();
    void SetMatchLengthNetworked(float length);
    void Announce(const std::string& key);
    void SetGameStatusTextNetworked(const std::string& key);
    void HideStatus() { statusText->object.SetActive(false); }

    bool pausedAlone = false;
};
