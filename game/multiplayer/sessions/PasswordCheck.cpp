/*
 * A newcomer to a guarded room shuts its scene gate and sends its password to the master, while
 * those already there note a deadline for it. The master's answer goes to all when it accepts,
 * which strikes the player off every list and opens the newcomer's gate; a refusal goes to the
 * newcomer alone, who is then removed. The master's frames refuse whoever is late. The deadlines
 * and mustProve belong to the game and not to the component, so entering a room has to reset them.
 */
#include "game/multiplayer/sessions/PasswordCheck.h"

#include "engine/network/Network.h"
#include "engine/network/SceneGate.h"
#include "game/multiplayer/replication/NetUtils.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/multiplayer/sessions/CorePhotonLauncher.h"
#include "game/multiplayer/sessions/SessionProperties.h"

void PasswordCheck::Describe(ClassOf<PasswordCheck>& it) {
    // Anyone may call this one, so it checks for itself who asks and whether an answer is due. The
    // other three are answers, which only a master may give.
    it.Remote("CheckRoomPasswordNetworked", &PasswordCheck::CheckRoomPasswordNetworked, From::Anyone);
    it.Remote("RoomPasswordAcceptedNetworked", &PasswordCheck::RoomPasswordAcceptedNetworked, From::Master);
    it.Remote("RoomPasswordRefusedNetworked", &PasswordCheck::RoomPasswordRefusedNetworked, From::Master);
    it.Remote("RoomAccessChangedNetworked", &PasswordCheck::RoomAccessChangedNetworked, From::Master);
}

bool PasswordCheck::IsProtected() {
    // The service's own option decides, not the password property, which is only a marker for the
    // list.
    return network->Room().Options().isGuarded;
}

void PasswordCheck::ChangeAccess(const std::string& password, bool isPrivate) {
    if (!network->Room().IsMaster())
        return;
    network->Client().GuardRoom(!password.empty());
    // Accepting a player erases its deadline, so the loop runs over a copy.
    if (password.empty())
        for (const auto& [player, deadline] : std::map(*deadlines))
            Call(To::All, &PasswordCheck::RoomPasswordAcceptedNetworked, player);
    // Whoever still has a deadline is left out, so that the password reaches nobody who has yet to
    // prove it.
    for (const auto& [player, data] : network->Room().Players())
        if (!deadlines->contains(player))
            Call(Receivers::Player(player), &PasswordCheck::RoomAccessChangedNetworked, password, isPrivate);
    RoomKeys::Private.Write(isPrivate);
    KeepMarker();
    const RoomOptions& room = network->Room().Options();
    network->Client().ChangeRoom(room.maximum, room.isOpen, !isPrivate);
}

void PasswordCheck::OnCreated() {
    network->RoomEntered.Add(*this, &PasswordCheck::OnRoomEntered);
    network->PlayerEntered.Add(*this, &PasswordCheck::OnPlayerEntered);
    network->MasterChanged.Add(*this, &PasswordCheck::OnMasterChanged);
    network->PropertiesChanged.Add(*this, &PasswordCheck::KeepMarker);
}

void PasswordCheck::OnFrame() {
    if (deadlines->empty() || !network->Room().IsMaster())
        return;
    for (const auto& [player, deadline] : std::map(*deadlines))
        if (Game::Current()->clock.HasReachedReal(deadline))
            Refuse(player);
}

void PasswordCheck::OnRoomEntered() {
    // Numbers from the last room would mean other players here.
    deadlines->clear();
    *CorePhotonLauncher::isPrivate = RoomKeys::Private.Read().value_or(false);
    *mustProve = IsProtected() && !network->Room().IsMaster();
    sceneGate->Shut(*mustProve ? network->Room().Visit() : 0);
    if (!IsProtected())
        CorePhotonLauncher::sessionPassword->clear();
    Prove();
}

void PasswordCheck::OnPlayerEntered(const RoomPlayer& player) {
    // Somebody who enters at 100 seconds has until 105. Without a guard there is no entry, and so
    // nothing to check.
    if (IsProtected())
        (*deadlines)[player.number] = Game::Current()->clock.RealNow() + SecondsToProve;
}

void PasswordCheck::OnMasterChanged() {
    // The password may have gone to the master who has left, so the new one gets it again.
    if (!network->Room().IsMaster())
        return Prove();
    // It would go on to check others against what may be a guess.
    if (*mustProve)
        return CorePhotonLauncher::GiveUp(SessionTrouble::RoomGone);
    // The last master may have been silent for longer than that.
    for (auto& [player, deadline] : *deadlines)
        deadline = Game::Current()->clock.RealNow() + SecondsToProve;
    KeepMarker();
}

void PasswordCheck::Prove() {
    if (*mustProve)
        Call(To::Master, &PasswordCheck::CheckRoomPasswordNetworked, *CorePhotonLauncher::sessionPassword);
}

// Anybody in a room can write its properties.
void PasswordCheck::KeepMarker() {
    // Writes only on a mismatch: this also runs when properties change, and would otherwise answer
    // its own writes.
    if (network->Room().IsMaster() && IsProtected() != HasPassword(NetUtils::RoomProperties()))
        RoomKeys::Password.Write(PasswordMarker(IsProtected()));
}

void PasswordCheck::Refuse(int player) {
    // Nothing here listens for players who leave, so their entries stay until the deadline and are
    // dropped here.
    deadlines->erase(player);
    if (!network->Room().FindPlayer(player))
        return;
    // The refusal has to go out before the removal, while the player can still receive it.
    Call(Receivers::Player(player), &PasswordCheck::RoomPasswordRefusedNetworked);
    network->Client().RemovePlayer(player);
}

void PasswordCheck::CheckRoomPasswordNetworked(const std::string& password) {
    const int player = network->Caller().player;
    // It came while the password was being taken away, and still waits for an answer.
    if (network->Room().IsMaster() && !IsProtected())
        return Call(To::All, &PasswordCheck::RoomPasswordAcceptedNetworked, player);
    // Without a deadline the player has had its answer, so there is one try for each entry.
    if (!network->Room().IsMaster() || !deadlines->contains(player))
        return;
    const std::string& right = *CorePhotonLauncher::sessionPassword;
    // An empty password here matches nobody, or an empty guess would be right.
    if (right.empty() || password != right)
        return Refuse(player);
    network->Client().LetIn(player);
    Call(To::All, &PasswordCheck::RoomPasswordAcceptedNetworked, player);
}

void PasswordCheck::RoomPasswordAcceptedNetworked(int player) {
    // Everybody strikes the player off, but only the player itself opens its gate.
    deadlines->erase(player);
    if (player != network->Room().Me().number)
        return;
    *mustProve = false;
    sceneGate->Open();
}

void PasswordCheck::RoomPasswordRefusedNetworked() {
    CorePhotonLauncher::GiveUp(SessionTrouble::WrongPassword);
}

void PasswordCheck::RoomAccessChangedNetworked(const std::string& password, bool isPrivate) {
    *CorePhotonLauncher::sessionPassword = password;
    *CorePhotonLauncher::isPrivate = isPrivate;
}
