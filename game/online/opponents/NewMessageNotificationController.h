#pragma once

#include <string>
#include <vector>

#include "engine/panels/Button.h"
#include "engine/panels/Text.h"
#include "game/online/opponents/MatchRecords.h"

/// Shows what other players ask, one at a time, and takes the answers.
class NewMessageNotificationController : public Component {
public:
    static void Describe(ClassOf<NewMessageNotificationController>& it);

    /// What an invitation says, after the name of who sends it. Whoever gets it reads it in their own
    /// language.
    static constexpr const char* Invitation = " has invited you to a PvP Game, are you able to join now?";

    // ---- Set by the template

    Ref<Text> messageTxt;
    /// "1 / 2". A press on it shows the next.
    Ref<Text> numOfMessage;
    /// Each answers with its own text.
    Ref<Button> accept, reject;

    /// All that are open. It stays at the one that is shown, and goes when there is none any more.
    void SetMessages(const std::vector<MessageData>& messages);
    void NextMessage();
    void AnswerMessage(const std::string& answer);

private:
    void OnCreated() override;
    void Show();

    std::vector<MessageData> currentPendingMessages;
    std::size_t currentIndex = 0;
};
