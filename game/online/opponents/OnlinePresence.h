#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/PerGame.h"
#include "engine/objects/Event.h"
#include "engine/objects/SceneObject.h"
#include "engine/time/Routine.h"
#include "game/online/opponents/MatchRecords.h"
#include "game/online/service/WebApi.h"

class NewMessageNotificationController;

/// Tells others that this player is here, and carries invitations both ways. It is one of the managers: an
/// answer may come when the player is somewhere else already. After a yes both games search, and the service
/// pairs these two.
class OnlinePresence : public Component {
public:
    static void Describe(ClassOf<OnlinePresence>& it);

    static inline Instance<OnlinePresence> instance;

    /// What an answer button says; the service takes this one for a yes.
    static constexpr const char* Yes = "Yes!";
    static constexpr int MostInvitations = 4;

    // ---- Set by the template

    /// Shows what others ask.
    Ref<SceneObject> messageNotificationPrefab;

    // ---- What players do

    /// For good. Who doesn't want to be asked isn't listed, and no longer waits for an opponent, either.
    void SetAlwaysNotifyPvPGames(bool notify);
    void Invite(const std::string& name);
    /// After a yes the search for the other begins.
    void ReplyMessage(const std::string& id, const std::string& message);

    // ---- What has become of this player's invitations

    bool MayInvite() const;
    /// Empty when that player was not asked, or not for some minutes; else their answer, or the key of a text
    /// that there is none yet.
    std::string AnswerOf(const std::string& name) const;
    /// Who has said yes, while the search for them goes on.
    std::string accepted;

    /// An answer has come, an invitation was sent, or the player may be asked from now on, or no longer.
    Event<> Changed;

private:
    void OnCreated() override;
    void OnFrame() override;

    Routine UpdatePlayerState();
    Routine GetPendingMessages();
    Routine GetMessageResponses();
    Routine Send(std::string name);
    Routine Answer(std::string id, std::string message);
    Routine Ask(std::string path, WebApi::Query query);

    struct Invitation {
        std::string answer;
        double sent = 0;
    };
    std::map<std::string, Invitation> invited;
    /// What this player does, for others.
    std::string doing = "Available";
    /// The ids of what this player has answered: the service may repeat them until it has heard that.
    std::vector<std::string> answered;
    Ref<NewMessageNotificationController> popUp;
    float untilReport = 0, untilAnswers = 0;
    RoutineHandle reporting, fetching, listening;
};
