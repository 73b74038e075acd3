/*
 * Pages through the open messages of other players and sends an answer to the one on show.
 * SetMessages replaces the whole list, while NextMessage and AnswerMessage work on the current
 * index; all three end in Show, which redraws the panel or destroys it when the list is empty. The
 * index has to stay below the size of the list whenever Show runs with messages left.
 */
#include "game/online/opponents/NewMessageNotificationController.h"

#include <algorithm>

#include "game/online/opponents/MatchMakerController.h"
#include "game/online/opponents/OnlinePresence.h"
#include "game/online/service/Nick.h"

void NewMessageNotificationController::Describe(ClassOf<NewMessageNotificationController>& it) {
    it.Field("messageTxt", &NewMessageNotificationController::messageTxt);
    it.Field("numOfMessage", &NewMessageNotificationController::numOfMessage);
    it.Field("accept", &NewMessageNotificationController::accept);
    it.Field("reject", &NewMessageNotificationController::reject);
}

void NewMessageNotificationController::OnCreated() {
    accept->Pressed.Add(*this, [this] { AnswerMessage(OnlinePresence::Yes); });
    // The player rows compare answers with this exact text to choose an icon, so both places have
    // to change together.
    reject->Pressed.Add(*this, [this] { AnswerMessage("Not now"); });
    numOfMessage->object.Get<Button>()->Pressed.Add(*this, &NewMessageNotificationController::NextMessage);
}

void NewMessageNotificationController::SetMessages(const std::vector<MessageData>& messages) {
    // The id is taken before the list is replaced, because the same index may mean another message
    // afterwards. If the second of two is shown and the first drops out of the new list, the index
    // goes from 1 to 0 and the message stays.
    const std::string shown =
        currentPendingMessages.empty() ? "" : currentPendingMessages.at(currentIndex).id;
    currentPendingMessages = messages;
    const auto found = std::ranges::find(messages, shown, &MessageData::id);
    currentIndex = found == messages.end() ? 0 : static_cast<std::size_t>(found - messages.begin());
    Show();
}

void NewMessageNotificationController::NextMessage() {
    // Wraps round at the end: with three messages, index 2 leads to (2 + 1) % 3 = 0. The list must
    // not be empty, or this divides by zero.
    currentIndex = (currentIndex + 1) % currentPendingMessages.size();
    Show();
}

void NewMessageNotificationController::AnswerMessage(const std::string& answer) {
    const auto message = currentPendingMessages.begin() + std::ptrdiff_t(currentIndex);
    // The id has to be read before the erase, which makes the iterator invalid.
    OnlinePresence::instance->ReplyMessage(message->id, answer);
    currentPendingMessages.erase(message);
    currentIndex = 0;
    Show();
}

void NewMessageNotificationController::Show() {
    if (currentPendingMessages.empty())
        return object.Destroy();
    const MessageData& message = currentPendingMessages.at(currentIndex);
    // The invitation text follows the sender's name, so only the end is compared. A match is
    // replaced by a translated sentence; anything else appears as it was sent.
    if (message.msg.ends_with(Invitation))
        messageTxt->SetText(WithName("PvPInvite", message.username) + MatchMakerController::PriceOfPlaying());
    else
        messageTxt->SetPlainText(message.msg);
    const std::size_t count = currentPendingMessages.size();
    numOfMessage->object.SetActive(count > 1);
    numOfMessage->SetText(std::to_string(currentIndex + 1) + " / " + std::to_string(count));
}
