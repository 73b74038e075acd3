/*
 * Writes the text of a dialog anew each time the map hand-shake changes, and opens or closes the
 * dialog to match. The first frame ties the hand-shake's event to the drawing, and the cancel
 * button straight to the hand-shake. Nothing is kept between two drawings: the names come from the
 * room, the lists of players from the hand-shake.
 */
#include "game/menu/multiplayer/WaitingForPlayers.h"

#include "engine/network/Network.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/user/Anonymous.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/menu/multiplayer/MultiplayerMenu.h"
#include "game/multiplayer/sessions/CorePhotonLauncher.h"
#include "game/multiplayer/sessions/MapHandShake.h"
#include "game/world/map/VersionToPlay.h"

namespace {

MapHandShake& HandShake() {
    return *CorePhotonLauncher::instance->object.Get<MapHandShake>();
}

// The player has to be in the room still, as `at` throws for an unknown one.
std::string NickOf(int player) {
    return WithoutTags(ShownName(network->Room().Players().at(player).nick));
}

}  // namespace

void WaitingForPlayers::Describe(ClassOf<WaitingForPlayers>& it) {
    it.Field("waitingForPlayersPanel", &WaitingForPlayers::waitingForPlayersPanel);
    it.Field("cancel", &WaitingForPlayers::cancel);
}

void WaitingForPlayers::OnFirstFrame() {
    HandShake().Changed.Add(*this, &WaitingForPlayers::Show);
    cancel->Pressed.Add(HandShake(), &MapHandShake::Cancel);
}

void WaitingForPlayers::Show() {
    const MapHandShake& handShake = HandShake();
    // Alone in the room there is nobody to wait for, so the dialog closes even while the
    // hand-shake runs.
    if (!handShake.IsUnderWay() || network->Room().Players().size() < 2)
        return waitingForPlayersPanel->Close();
    std::string text = LocalizationManager::GetText("WaitingForMaps");
    for (const int player : handShake.playersReady)
        text += "\n<icon=check>" + NickOf(player);
    for (const int player : handShake.playersFailed)
        text += "\n<color=#FFCF40><icon=warning>" + NickOf(player) + ": " +
                LocalizationManager::GetText("cannot get the map") + "</color>";
    // The web service may have an older one, or none. A newer one of a published map waits to be published
    // too.
    const std::string& uid = MultiplayerMenu::instance->mapUID;
    // Looked up only once somebody has failed: the advice below is for that case alone.
    const std::optional<MapRecords::World> map =
        handShake.playersFailed.empty() ? std::nullopt : FindMap(uid, VersionToPlay(uid));
    if (map && Contains(OwnMaps(), uid) && IsDraft(uid))
        text += "\n" + LocalizationManager::GetText(map->status > 0 ? "PublishMapFirst" : "SaveMapFirst");
    waitingForPlayersPanel->SetText(text);
    // Asked at each drawing, so the button follows a new master at the next change of the
    // hand-shake.
    cancel->object.SetActive(network->Room().IsMaster());
    waitingForPlayersPanel->Open();
}
