/*
 * Leads a player into the shared room through a chain of network events. Join sets isWanted and
 * connects; from there Enter asks for the room, TryOtherWay answers a refusal, and a lost
 * connection leads back to Connect after a pause. Leave clears isWanted before it disconnects, so
 * that the try which follows comes to nothing.
 */
#include "game/gallery/rooms/Meeting.h"

#include "engine/network/Regions.h"

namespace {

constexpr const char* RoomName = "Gallery";
constexpr int MostPlayers = 6;
constexpr float SecondsBetweenTries = 2;

}  // namespace

void Meeting::Describe(ClassOf<Meeting>& it) {
    it.Field("region", &Meeting::region);
    it.Field("cubeTemplate", &Meeting::cubeTemplate);
    it.Method("Join", &Meeting::Join);
    it.Method("Leave", &Meeting::Leave);
}

void Meeting::Join() {
    isWanted = true;
    Connect();
}

void Meeting::Leave() {
    isWanted = false;
    network->Disconnect();
}

void Meeting::OnCreated() {
    network->Connected.Add(*this, &Meeting::Enter);
    network->EntryRefused.Add(*this, &Meeting::TryOtherWay);
    network->Disconnected.Add(*this, &Meeting::TryAgain);
    network->RoomEntered.Add(*this, &Meeting::MakeCube);
    network->RoomLeft.Add(*this, &Meeting::MakeCube);
}

void Meeting::OnFirstFrame() {
    Join();
    MakeCube();
}

void Meeting::Connect() {
    // Also stops a delayed try that comes due after Leave, or when a connection is already there
    // or on its way.
    if (!isWanted || network->Client().IsOnline() || network->Client().IsConnecting())
        return;
    if (const Region* found = regions->Find(region))
        network->Connect(found->Address(), "gallery");
    else
        LogError(Path() + ": there is no region " + region);
}

void Meeting::Enter() {
    if (network->Client().CanReturn())
        network->Client().ReturnToRoom();
    else
        network->Client().JoinRoom(RoomName);
}

// If two visitors both find no room, both try to create it; the one told that the name is taken
// joins the other's. Any other refusal disconnects, and TryAgain starts over.
void Meeting::TryOtherWay(Refusal why) {
    if (why == Refusal::NoSuchRoom)
        network->Client().CreateRoom(RoomName, {.maximum = MostPlayers});
    else if (why == Refusal::NameTaken)
        network->Client().JoinRoom(RoomName);
    else
        network->Disconnect();
}

void Meeting::TryAgain() {
    Delay(SecondsBetweenTries, &Meeting::Connect);
}

// Runs at the start and whenever a room is entered or left, replacing the old cube by one made
// under the present player number.
void Meeting::MakeCube() {
    if (cube)
        network->Destroy(*cube);
    // The places lie on a circle, 60 degrees apart for 6 players: number 2 stands at 120.
    const auto turn =
        Quaternion::Euler(0, static_cast<float>(network->Room().Me().number) * 360 / MostPlayers, 0);
    cube = network->Create(cubeTemplate->Name(), transform.PointToWorld(turn * Vector3{-2, 0, -2.5f}), {});
}
