#include "engine/network/Follower.h"

#include <utility>

#include "engine/network/Network.h"

namespace {

/// The same state goes out so often, since some are lost, and then once a second.
constexpr int FirstRepeats = 4;
constexpr int StatesInASecond = 15;

/// Changes whenever somebody begins to get states.
int Audience() {
    int sum = 0;
    for (const auto& [number, player] : network->Room().Players())
        sum += player.isInScene ? number : 0;
    return sum;
}

}  // namespace

void Follower::WriteState(ValueList& state) {
    if (!IsOn())
        return;
    ValueList written;
    Write(written);
    const int before = std::exchange(audience, Audience());
    repeats = written == lastWritten && before == audience ? repeats + 1 : 0;
    if (repeats <= FirstRepeats || repeats % StatesInASecond == 0)
        state = lastWritten = std::move(written);
}

void Follower::ReadState(StateReader& state) {
    if (!IsOn())
        return;
    NoticeOwner();
    Read(state, network->Client().Time());
}

void Follower::OnFirstFrame() {
    view = object.GetAbove<NetworkView>(Inactive::Include);
    // At once, so that whoever takes a thing can go on to throw it.
    if (view)
        view->OwnerChanged.Add(*this, &Follower::NoticeOwner);
    NoticeOwner();
}

void Follower::OnFrame() {
    NoticeOwner();
    if (isFollowing)
        Show(network->Client().Time());
}

void Follower::OnDisabled() {
    if (!object.IsDying())
        SetFollowing(false);
}

void Follower::NoticeOwner() {
    SetFollowing(IsOn() && view && !view->IsMine());
    if (!isFollowing)
        return;
    const int owner = view->Owner();
    const int sender = owner == 0 ? network->Room().Master() : owner;
    if (std::exchange(leader, sender) != sender)
        Forget();
}

void Follower::SetFollowing(bool on) {
    if (std::exchange(isFollowing, on) == on)
        return;
    OnFollowingChanged(on);
    Forget();
    lastWritten.clear();
}
