/*
 * Shows the state of the connection on the buttons and texts that a scene provides, and passes it
 * on to the menu's panels if there are any. Each part may be missing, so each is tested before it
 * is used. The `Show` methods are protected: the launcher built on this class calls them as its
 * connection changes.
 */
#include "game/multiplayer/sessions/SessionFeedback.h"

#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "engine/text/Guid.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/user/Anonymous.h"
#include "game/multiplayer/sessions/UI_MenuManager.h"

namespace {

/// Rooms that nobody has named go by their host, as in the list of rooms.
std::string TitleOf(const KnownRoom& room) {
    // Only a room whose name is a GUID counts as unnamed. The host stays null for named rooms and
    // also if the master is not among the players; the room's name is then shown.
    const RoomPlayer* host = IsGuid(room.Name()) ? room.FindPlayer(room.Master()) : nullptr;
    if (host && room.IsMaster())
        return "<Color=Green>" + LocalizationManager::GetText("Your room") + "</Color>";
    return "<Color=Green>" + LocalizationManager::GetText("Connected to:") + "</Color> " +
           WithoutTags(host ? ShownName(host->nick) : room.Name());
}

}  // namespace

void SessionFeedback::Describe(ClassOf<SessionFeedback>& it) {
    it.Field("btnConnect", &SessionFeedback::btnConnect);
    it.Field("btnDisconnect", &SessionFeedback::btnDisconnect);
    it.Field("txtConnectedTo", &SessionFeedback::txtConnectedTo);
    it.Field("feedbackText", &SessionFeedback::feedbackText);
}

void SessionFeedback::LogFeedback(const std::string& message) {
    if (feedbackText)
        feedbackText->SetText(feedbackText->Get() + "\n" + message);
}

void SessionFeedback::ClearFeedback() {
    if (feedbackText)
        feedbackText->SetText("");
}

void SessionFeedback::ShowButtons(bool isConnected) {
    if (btnConnect)
        btnConnect->SetActive(!isConnected);
    if (btnDisconnect)
        btnDisconnect->SetActive(isConnected);
}

void SessionFeedback::ShowConnecting() {
    // Counts as connected already, so the disconnect button is there while the attempt still runs.
    ShowButtons(true);
    ClearFeedback();
    ShowStatus(LocalizationManager::GetText("Connecting..."));
}

void SessionFeedback::ShowLobby() {
    ShowStatus(LocalizationManager::GetText("Connected to the public lobby"));
}

void SessionFeedback::ShowRoom() {
    const KnownRoom& room = network->Room();
    // Goes out as plain text, so tags in a room's name are shown as they are. The menu below gets
    // formatted text and needs `TitleOf`.
    ShowStatus(LocalizationManager::GetText("Connected to:") + room.Name());
    if (const Ref<UI_MenuManager> panels = FindFirst<UI_MenuManager>())
        panels->SetUIConnectedToRoom(TitleOf(room) + "  <icon=player>" +
                                     std::to_string(room.Players().size()));
}

void SessionFeedback::ShowDisconnected() {
    LogFeedback("<Color=Red>Disconnected</Color>");
    if (txtConnectedTo) {
        ShowStatus("");
        ClearFeedback();
        ShowButtons(false);
    }
    if (const Ref<UI_MenuManager> panels = FindFirst<UI_MenuManager>())
        panels->SetUIDisconnected();
}

void SessionFeedback::ShowStatus(const std::string& status) {
    if (txtConnectedTo)
        txtConnectedTo->SetPlainText(status);
}
