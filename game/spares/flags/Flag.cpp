/*
 * Runs the flags and the bases where they score. A touch makes a rival the carrier or sends the
 * flag home, and OnFrame then copies the carrier's position until a death, a loss or a base ends
 * it. GoHome and DropFlag share the carrier and isCarried, which together decide whether a drop is
 * announced.
 */
#include "game/spares/flags/Flag.h"

#include <algorithm>

#include "engine/network/Network.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/RigidBody.h"
#include "engine/scenery/Shape.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/multiplayer/replication/Properties.h"

void Flag::Describe(ClassOf<Flag>& it) {
    it.Field("flagTeam", &Flag::flagTeam);
    it.Field("flag", &Flag::flag);
    it.Remote("DropFlag", &Flag::DropFlag, From::Anyone);
}

Colour Flag::ColourOf(Team team) {
    return team == Team::A ? Colour{0.1f, 0.35f, 1} : Colour{1, 0.12f, 0.1f};
}

void Flag::OnFirstFrame() {
    initialPosition = transform.Position();
    flag->colour = ColourOf(flagTeam);
}

// A living rival takes the flag even from another carrier. The flag's own side sends it home only
// from more than 0.5 away, so touching it at its place does nothing.
void Flag::OnEnter(const Contact& contact) {
    constexpr float AtHome = 0.5f, Reach = 3;
    const Ref<ZelvorPlayer> toucher = contact.other.object.GetAbove<ZelvorPlayer>();
    if (!toucher || toucher == carrier || toucher->Health <= 0 ||
        AppSettings::instance->ControlConfiguration != AppSettings::Config::Simple)
        return;
    // Another contact of the same step may have sent it home.
    if (Distance(toucher->transform.Position(), transform.Position()) > Reach)
        return;
    if (toucher->playerTeam != flagTeam) {
        carrier = toucher;
        isCarried = true;
        SetLoose(false);
        Tell("captured");
    } else if (Distance(transform.Position(), initialPosition) > AtHome) {
        GoHome();
        Tell("restored");
    }
}

// It follows its carrier, and is no child of it: that would take it along out of the room.
void Flag::OnFrame() {
    if (!isCarried)
        return;
    // isCarried outlasts the reference, so a carrier whose object is gone still leads to a drop.
    if (!carrier)
        return DropFlag();
    // Each player's own peer tells the others of the death.
    if (carrier->Health <= 0 && carrier->IsMine())
        return DropFlagBase();
    transform.SetPosition(carrier->object.FindChild("Body")->transform.Position());
}

// What is solid at a carrier's feet would lift them.
void Flag::SetLoose(bool isLoose) {
    // While carried, the flag is placed by OnFrame, so physics must not move it too.
    object.Get<RigidBody>()->SetKinematic(!isLoose);
    object.Get<BoxCollider>()->SetTrigger(!isLoose);
}

// While there is a carrier, a call counts only from a sender marked as owner or from the owner of
// the carrier's view.
void Flag::DropFlag() {
    const Sender caller = network->Caller();
    if (carrier && !caller.isOwner && carrier->object.Get<NetworkView>()->Owner() != caller.player)
        return;
    carrier = nullptr;
    SetLoose(true);
    if (std::exchange(isCarried, false))
        Tell("droppped");
}

// Clearing isCarried first keeps DropFlag from announcing a drop. The velocity is cleared last, so
// that the flag does not go on moving from its place.
void Flag::GoHome() {
    isCarried = false;
    DropFlag();
    transform.SetPlace(initialPosition, {});
    object.Get<RigidBody>()->SetVelocity({});
}

void Flag::Tell(const std::string& what) const {
    if (network->Room().IsMaster())
        ZelvorPlayer::TellAll((flagTeam == Team::A ? "Blue flag " : "Red flag ") + what);
}

void FlagBase::Describe(ClassOf<FlagBase>& it) {
    it.Field("flagBaseTeam", &FlagBase::flagBaseTeam);
    it.Field("teamBase", &FlagBase::teamBase);
}

void FlagBase::OnFirstFrame() {
    teamBase->colour = Flag::ColourOf(flagBaseTeam);
}

// Any flag away from its place is sent home, but only a rival's flag scores, and only on the
// master.
void FlagBase::OnEnter(const Contact& contact) {
    constexpr int MostPoints = 1'000'000;
    const Ref<Flag> flag = contact.other.object.Get<Flag>();
    // Each of its colliders comes in, but it is home after the first.
    if (!flag || flag->transform.Position() == flag->initialPosition)
        return;
    flag->GoHome();
    if (flag->flagTeam == flagBaseTeam || !network->Room().IsMaster())
        return;
    const bool isBlue = flagBaseTeam == Flag::Team::A;
    const RoomKey<int>& points = isBlue ? RoomKeys::TeamAPoints : RoomKeys::TeamBPoints;
    // An unset count becomes 1. The clamp comes before the addition, so a huge stored number
    // cannot overflow.
    points.Write(std::clamp(points.Read().value_or(0), 0, MostPoints) + 1);
    ZelvorPlayer::TellAll(isBlue ? "The blue team got a point" : "The red team got a point");
}
