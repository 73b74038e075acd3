#include "game/editor/OpenEditors.h"

#include "engine/Game.h"
#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "game/multiplayer/sessions/CoreCustomServerButtonController.h"
#include "game/multiplayer/sessions/CorePhotonLauncher.h"
#include "game/multiplayer/sessions/ListedSession.h"
#include "game/multiplayer/sessions/SessionProperties.h"

void OpenEditors::OnFrame() {
    constexpr double Pause = 1;
    const Clock& clock = Game::Current()->clock;
    if (!clock.HasReachedReal(nextLook))
        return;
    nextLook = clock.RealNow() + Pause;
    connecting->SetActive(network->Client().IsConnecting());
    // A row that waits for the player's answer has to stay what it is.
    for (const auto& row : object.GetAllBelow<CoreCustomServerButtonController>())
        if (row->IsWaiting())
            return;
    std::vector<ListedRoom> rooms;
    if (CorePhotonLauncher::instance->isInLobby)
        rooms = network->Client().Rooms();
    std::erase_if(rooms, [](const ListedRoom& room) { return ListedSession(room).level != EditorLevel; });
    list->Fill(rooms, [](SceneObject& row, const ListedRoom& room) {
        CoreCustomServerButtonController& session = *row.Get<CoreCustomServerButtonController>();
        session.ResetButton();
        session.SetInfo(room);
    });
}
