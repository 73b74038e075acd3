#pragma once

#include <optional>
#include <string>

#include "engine/PerGame.h"
#include "engine/objects/Event.h"
#include "engine/objects/SceneObject.h"
#include "engine/rooms/RoomData.h"
#include "engine/time/Routine.h"
#include "game/online/opponents/MatchRecords.h"
#include "game/online/service/Fetched.h"
#include "game/online/service/WebApi.h"

class MatchMakerPopUpController;

/// Finds this player an opponent, and brings both into one room. It is one of the managers, so a search goes
/// on while the player does something else.
///
/// The web service pairs a request that waits with one that comes later. The two agree on it there, step by
/// step; whoever came later opens the room, whose name only they learn, and the other enters it. Whenever
/// the other is silent for a minute, or takes it back, this player reads so and can search again.
///
/// While both stay in the room, each match that "Play again" brings counts like the first.
class MatchMakerController : public Component {
public:
    static void Describe(ClassOf<MatchMakerController>& it);

    static inline Instance<MatchMakerController> instance;

    enum class State {
        /// Idle.
        RequestingMatch,
        WaitingForPlayers,
        /// Both have agreed; the other opens the room.
        WaitingToStart,
        WaitingForPlayerConfirmation,
        CreatingGame,
        /// The level runs, and the other is on the way.
        GameCreated,
        /// Takes no time, as `JoiningInitiated`: the room is entered by its name, and looked for in no list.
        JoiningGame,
        LoadingGame,
        JoinedGame,
        /// Wants to be found while doing something else.
        WaitingForPlayersDelayed,
        JoiningInitiated,
        /// Somebody has been found meanwhile, and this player is asked.
        JoinConfirmation,
        Playing,
        GameEnded
    };

    // ---- Set by the template

    /// Goes into the hash of a result.
    std::string leaderBoardKey;
    /// Where opponents meet. The menu sets the one that was played last in this mode.
    std::string mapName;
    /// Asks this player in `JoinConfirmation`.
    Ref<SceneObject> alertPopUpPrefab;

    // ---- How far it is

    State currentState = State::RequestingMatch;
    /// None before the service has answered.
    std::optional<wsRequestNewMatch> info;
    wsGetMatchStatus match;
    /// On the ladder, as far as known.
    std::string playerRating = "0";
    void SetRating(int rating);

    /// The other player; empty while there is none.
    std::string Opponent() const;
    /// The player waits for somebody, and for nothing else.
    bool IsSearching() const;
    /// How much of the time for this state has passed, from 0 to 1.
    float ShareWaited() const;
    /// That player of the room is the opponent.
    bool IsOpponent(const RoomPlayer& player) const;
    /// They have played in this room already.
    bool HavePlayed() const { return matches > 0; }
    /// The opponent has not arrived yet, so the match can't begin.
    static bool IsOpponentMissing();
    /// This player is in a match against whom the service has found, or on the way to it. It counts for the
    /// ladder.
    static bool IsDuel();
    /// A line for whoever is asked to play during a match, which they would leave; empty for all others.
    static std::string PriceOfPlaying();

    /// Why the last search has led to nothing: a text for the player. Empty after one that did, and during
    /// one.
    const std::string& Outcome() const { return outcome; }
    /// That is why: the player needs another name before the next search.
    bool IsNameTaken() const { return isNameTaken; }

    // ---- What players do

    /// Anew, in place of whatever was before.
    void SendNewMatchRequest();
    /// Out of a search or of a match that has not begun; to who is asked, it is a no.
    void SendCancelRequest(const std::string& why = "");
    /// After a search that found nobody: to be asked later.
    void KeepWaiting();
    /// The player has taken up that open request.
    void TakeUp(const wsRequestNewMatch& request);
    /// A yes in `JoinConfirmation`.
    void Accept();
    /// Nothing comes of it, and the player reads why.
    void Refuse(const std::string& why);

    /// Lets the service count a new public game. Those who run it can pass that on to their community.
    void NotifyDiscordRequest(bool isPvP);

    // ---- What happens

    /// Another state, opponent or outcome.
    Event<> Changed;

private:
    void OnCreated() override;
    void OnFrame() override;

    /// With the outcome.
    void Enter(State state, const std::string& why = "");
    void ResetStates(const std::string& why = "");
    void OnSceneLoaded(const std::string& scene);
    void OnPlayerLeft();

    Routine Search();
    Routine Poll(std::string id);
    void Follow(const std::string& status);
    void AgreeToMatch();
    Routine TellAgreed();
    /// Without waiting for an answer.
    void Tell(const std::string& status);
    Routine Ask(std::string path, WebApi::Query query);

    void GiveUpWaiting();
    // Both take the key of an outcome.
    void SearchAgain(const std::string& why);
    /// The match is off. Who is on the way to it comes back to the menu.
    void EndSearch(const std::string& why);

    Routine GoToRoom(bool isCreator);
    /// From then on it is a match like any other, whatever becomes of the service.
    bool AreBothThere() const;
    void LookAround();
    void ShowPopUp();
    void AttendMatch();
    /// The level was loaded anew: to play again, or in another mode.
    void AttendNextMatch();
    void OnMatchStarted();
    void OnMatchEnded();
    void TellLadder(WebApi::Query query);

    /// Where these two meet; empty until they go there.
    std::string room;
    /// Of the present state, in seconds.
    float timeLeft = 0, untilPoll = 0;
    /// Until the search that begins by itself; 0 when there is none.
    float untilSearch = 0;
    /// That these two have begun in their room.
    int matches = 0;
    std::string outcome;
    bool isNameTaken = false;
    /// Of the menu, once that is there: the name of a tab.
    std::string pageToOpen;
    /// Where the search was begun.
    std::string scene;
    Ref<MatchMakerPopUpController> popUp;
    RoutineHandle asking, polling;
};
