/*
 * Fills one row of the list of players: the name, what that player is doing, and either a button
 * to invite them or the state of an earlier invitation. SetPlayerParams works all of this out anew
 * from its two arguments and from OnlinePresence, and keeps the name for the button.
 */
#include "game/online/opponents/OnlinePlayerRowController.h"

#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/user/CoreUser.h"
#include "game/foundation/user/ShortName.h"
#include "game/online/opponents/OnlinePresence.h"
#include "game/online/service/Nick.h"

namespace {

/// What belongs to an answer; other texts are shown as they were sent.
struct AnswerLook {
    // The answer is compared word for word, while the key picks the translated text and may
    // differ: "Waiting for response" is shown by the text for "Asked".
    const char *answer, *key, *icon, *colour;
};
constexpr AnswerLook looks[]{{"Yes!", "Yes!", "check", "own"},
                             {"Not now", "Not now", "close", "quiet"},
                             {"Waiting for response", "Asked", "time", "quiet"}};

}  // namespace

void OnlinePlayerRowController::Describe(ClassOf<OnlinePlayerRowController>& it) {
    it.Field("nickName", &OnlinePlayerRowController::nickName);
    it.Field("status", &OnlinePlayerRowController::status);
    it.Field("responseTxt", &OnlinePlayerRowController::responseTxt);
    it.Field("inviteButton", &OnlinePlayerRowController::inviteButton);
    it.Field("onlineStatus", &OnlinePlayerRowController::onlineStatus);
}

void OnlinePlayerRowController::OnCreated() {
    // The name is read at the press, so the invitation goes to whoever the row shows by then.
    inviteButton->Pressed.Add(*this, [this] { OnlinePresence::instance->Invite(user); });
}

void OnlinePlayerRowController::SetPlayerParams(const std::string& name, const std::string& doing) {
    user = name;
    const OnlinePresence& presence = *OnlinePresence::instance;
    const std::string answer = presence.AnswerOf(name);
    const bool isSelf = name == CoreUser::instance->GetNickName();
    // Their match may count for the ladder, and then they aren't asked.
    const bool isBusy = doing == "In game (PvP)";
    object.SetName(name);
    nickName->SetPlainText(ShortName(name));
    status->SetText(LocalizationManager::GetText(doing));
    // What the player is doing is compared in its untranslated form, here as for isBusy; the
    // translation is only for display.
    onlineStatus->SetIcon(doing == "Available" || doing == "In lobby" ? "dot" : "ring");
    // The button needs an empty answer and the response text one that isn't empty, so the two
    // never show together.
    inviteButton->object.SetActive(!isSelf && !isBusy && HasName() && answer.empty() && presence.MayInvite());
    responseTxt->object.SetActive(!answer.empty());
    // "Not now", for example, finds the second entry and gets the icon "close" and the colour
    // "quiet". An empty answer finds none and takes the other branch, where its text stays hidden.
    if (const auto look = std::ranges::find(looks, answer, &AnswerLook::answer); look != std::end(looks)) {
        responseTxt->SetText(LocalizationManager::GetText(look->key));
        responseTxt->SetIcon(look->icon);
        responseTxt->SetColour(look->colour);
    } else {
        responseTxt->SetPlainText(ShortName(answer));
        // Clears the icon that an earlier answer may have left in this row.
        responseTxt->SetIcon("");
    }
}
