/*
 * Keeps the list of rooms with an open editor up to date, or says why there is none. It looks once
 * a second, and at once after being enabled, since that sets the next look to 0. Rooms come from
 * the network client and are narrowed down to those whose level is the editor's.
 */
#include "game/editor/OpenEditors.h"

#include "engine/Game.h"
#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "game/multiplayer/sessions/CoreCustomServerButtonController.h"
#include "game/multiplayer/sessions/CorePhotonLauncher.h"
#include "game/multiplayer/sessions/ListedSession.h"
#include "game/multiplayer/sessions/ServerChoice.h"
#include "game/multiplayer/sessions/SessionProperties.h"

namespace {

// The first reason that holds is given, so a missing address or another version is named only when
// no connection is under way.
std::string WhyThereIsNoList() {
    const RoomClient& client = network->Client();
    if (client.IsConnecting() || client.IsOnline())
        return "Connecting...";
    if (!ServerChoice::Address())
        return "NoAddressAdvice";
    return *CorePhotonLauncher::isOtherVersion ? "ServerIsOtherVersion" : "NetworkError";
}

}  // namespace

void OpenEditors::OnFrame() {
    constexpr double Pause = 1;
    const Clock& clock = Game::Current()->clock;
    if (!clock.HasReachedReal(nextLook))
        return;
    nextLook = clock.RealNow() + Pause;
    const bool isListed = CorePhotonLauncher::instance->isInLobby;
    unreached->object.SetActive(!isListed);
    if (!isListed) {
        unreached->key = WhyThereIsNoList();
        unreached->TranslateText();
        // Clearing comes before the check for waiting rows, so those go too when the lobby is
        // lost.
        return list->Clear();
    }
    // A row that waits for the player's answer has to stay what it is.
    for (const auto& row : object.GetAllBelow<CoreCustomServerButtonController>())
        if (row->IsWaiting())
            return;
    std::vector<ListedRoom> rooms = network->Client().Rooms();
    // The client lists rooms of all levels; those of matches are dropped here.
    std::erase_if(rooms, [](const ListedRoom& room) { return ListedSession(room).level != EditorLevel; });
    list->Fill(rooms, [](SceneObject& row, const ListedRoom& room) {
        CoreCustomServerButtonController& session = *row.Get<CoreCustomServerButtonController>();
        session.ResetButton();
        session.SetInfo(room);
    });
}
