/*
 * Reads the state of the meeting and the network five times a second and writes all of it to the
 * panel, so no event has to be followed and a change shows within about 0.2 seconds.
 */
#include "game/gallery/rooms/MeetingPanel.h"

#include <cmath>

#include "engine/network/Network.h"
#include "game/gallery/rooms/PlayerCube.h"

void MeetingPanel::Describe(ClassOf<MeetingPanel>& it) {
    it.Field("meeting", &MeetingPanel::meeting);
    it.Field("status", &MeetingPanel::status);
    it.Field("rows", &MeetingPanel::rows);
    it.Field("joinButton", &MeetingPanel::joinButton);
    it.Field("leaveButton", &MeetingPanel::leaveButton);
}

void MeetingPanel::OnFirstFrame() {
    Show();
    Repeat(0, 0.2f, &MeetingPanel::Show);
}

void MeetingPanel::Show() {
    status->SetText(Status());
    joinButton->SetActive(!meeting->IsWanted());
    leaveButton->SetActive(meeting->IsWanted());
    const KnownRoom& room = network->Room();
    auto player = room.Players().begin();
    // Rows and players are walked together: with 2 players and 6 rows, the last four are hidden.
    // Players beyond the last row are not shown.
    for (const Ref<Text>& row : rows) {
        row->object.SetActive(player != room.Players().end());
        if (player == room.Players().end())
            continue;
        // Moves on to the next player as it reads this one's number, so it must stay below the
        // check for the end.
        const int number = player++->first;
        row->SetText(PlayerCube::NameOf(number) + (number == room.Master() ? " · master" : ""));
        row->SetColour(PlayerCube::ColourOf(number));
    }
}

std::string MeetingPanel::Status() const {
    const RoomClient& client = network->Client();
    // Being in a room comes first, since IsWanted holds there as well. A round trip of 0.0834
    // seconds reads as 83 ms.
    if (client.IsInRoom())
        return "In the room<br>Round trip " + std::to_string(std::lround(client.RoundTrip() * 1000)) + " ms";
    if (meeting->IsWanted())
        return "Looking for the service. Run <b>./serve</b>, and this scene in a second window.";
    return "Playing alone";
}
