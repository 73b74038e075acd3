/*
 * Leads into the public lobby with the most players, or creates one if none is open. The button
 * works only while the launcher has the list of rooms, which Show checks twice a second together
 * with the number of players. Enter searches again when pressed, so it may pick another room than
 * the one last shown.
 */
#include "game/menu/multiplayer/PublicLobby.h"

#include "engine/network/Network.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/multiplayer/sessions/CorePhotonLauncher.h"
#include "game/multiplayer/sessions/ListedSession.h"
#include "game/multiplayer/sessions/SessionProperties.h"

namespace {

std::optional<ListedRoom> FullestOpenLobby() {
    std::optional<ListedRoom> fullest;
    for (const ListedRoom& room : network->Client().Rooms()) {
        const ListedSession session(room);
        // On a tie the first one listed stays: of rooms with 3, 5 and 5 players it is the first
        // with 5.
        if (session.level == LobbyLevel && !session.hasPassword && !session.isFull &&
            (!fullest || room.players > fullest->players))
            fullest = room;
    }
    return fullest;
}

}  // namespace

void PublicLobby::Describe(ClassOf<PublicLobby>& it) {
    it.Field("enter", &PublicLobby::enter);
    it.Field("players", &PublicLobby::players);
}

void PublicLobby::OnFirstFrame() {
    enter->Pressed.Add(*this, &PublicLobby::Enter);
    Repeat(0, 0.5f, &PublicLobby::Show);
}

void PublicLobby::Show() {
    const bool isListed = CorePhotonLauncher::instance->isInLobby;
    const std::optional<ListedRoom> lobby = isListed ? FullestOpenLobby() : std::nullopt;
    // Without the list no lobby would be found, and a press would needlessly create another.
    enter->SetUsable(isListed);
    players->SetText(lobby ? std::to_string(lobby->players) + "/" + std::to_string(lobby->maximum) : "");
}

void PublicLobby::Enter() {
    CorePhotonLauncher& launcher = *CorePhotonLauncher::instance;
    if (const std::optional<ListedRoom> lobby = FullestOpenLobby())
        return CorePhotonLauncher::EnterRoom(*lobby);
    AppSettings& settings = *AppSettings::instance;
    settings.gameType = launcher.isPVP ? GameType::CaptureTheFlag : GameType::Defense;
    // Strangers come, whatever this player has mastered last.
    settings.difficulty = settings.defaultDifficulty;
    launcher.JoinRandom = false;
    launcher.CreatePublicSession(LobbyLevel, "", "", LobbyLevel, 0);
}
