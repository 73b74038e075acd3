/*
 * Ties an object to the room: it looks up the owner, passes calls on, and packs the states of what
 * it observes into one list, which the other side unpacks by position. Ending a free object can
 * take two remote calls: `AskForEnd` reaches the master, who destroys the object or sends
 * `StayShown` back to the asker.
 */
#include "engine/network/NetworkView.h"

#include <algorithm>
#include <utility>

#include "engine/network/Network.h"

void NetworkView::Describe(ClassOf<NetworkView>& it) {
    it.Field("id", &NetworkView::id);
    it.Field("outlivesOwner", &NetworkView::outlivesOwner);
    it.Field("isFree", &NetworkView::isFree);
    it.Field("observed", &NetworkView::observed);
    it.Event("OwnerChanged", &NetworkView::OwnerChanged);
    it.Remote("AskForEnd", &NetworkView::AskForEnd, From::Anyone);
    it.Remote("StayShown", &NetworkView::StayShown, From::Master);
}

Ref<NetworkView> NetworkView::Find(int id) {
    return network->objects.Find(id);
}

bool NetworkView::IsShared() const {
    // A created object is shared by its flag, one from the scene just as long as this player is in
    // a room.
    return wasCreatedInRoom || (id > 0 && IsFromScene(id) && network->client.IsInRoom());
}

int NetworkView::Owner() const {
    if (IsShared())
        return network->Room().OwnerOf(id);
    // Outside of rooms an object from the scene still names the room as its owner, though `IsMine`
    // is true for it.
    return id > 0 && IsFromScene(id) ? 0 : network->Room().Me().number;
}

bool NetworkView::IsMine() const {
    return !IsShared() || network->Room().IsMine(id);
}

bool NetworkView::SetOwner(int player) {
    // Without a room to ask, or while the follower is closing, this counts as done, but no owner
    // changes and no event is raised.
    if (!IsShared() || network->follower.IsClosing())
        return true;
    // Noted before the request, to compare with afterwards: giving it to the present owner
    // succeeds without an event.
    const int before = Owner();
    if ((player != 0 && !network->Room().FindPlayer(player)) || !network->client.SetOwner(id, player))
        return false;
    if (player != before)
        OwnerChanged.Raise();
    return true;
}

void NetworkView::Call(const Receivers& to, std::string_view method, const ValueList& arguments) {
    network->calls.Send(*this, to, std::string(method), arguments);
}

void NetworkView::SendCall(const Receivers& to, const Method& method, const ValueList& arguments) {
    network->calls.Send(*this, to, method.name, arguments);
}

void NetworkView::OnCreated() {
    network->objects.Adopt(*this);
}

void NetworkView::AskForEnd() {
    // Anyone may send this call, so the conditions are tested here and not left to the sender.
    if (!isFree || !network->Room().IsMaster())
        return;
    const int asker = network->Caller().player;
    if (endsFor && endsFor(asker))
        network->Destroy(object);
    else
        Component::Call(Receivers::Player(asker), &NetworkView::StayShown);
}

void NetworkView::StayShown() {
    // Clearing the flag makes a second answer do nothing, and an object that is inactive for
    // another reason stays so.
    if (std::exchange(awaitsEnd, false))
        object.SetActive(true);
}

ValueList NetworkView::WriteStates() {
    ValueList states;
    std::size_t used = 0;
    for (std::size_t i = 0; i < observed.size(); ++i) {
        ValueList state;
        if (observed[i])
            observed[i]->WriteState(state);
        // If just the second of three has something to say, the list becomes an empty value and
        // the second's state. The gap in front keeps the positions right; the third is cut off.
        if (!state.empty())
            used = i + 1;
        states.push_back(state.empty() ? Value() : Value(std::move(state)));
    }
    states.resize(used);
    return states;
}

void NetworkView::ReadStates(const ValueList& states, double time) {
    // Either side may observe more than the other for a while.
    for (std::size_t i = 0; i < std::min(states.size(), observed.size()); ++i) {
        const ValueList* values = std::get_if<ValueList>(&states[i]);
        if (!values || !observed[i])
            continue;
        try {
            StateReader state(*values, time);
            observed[i]->ReadState(state);
        } catch (const std::exception& error) {
            // One component's bad state doesn't keep the others from reading theirs. The warning
            // comes once for each view, or it could be repeated with every state.
            if (!std::exchange(hasRefusedState, true))
                LogWarning(object.Path() + " can't follow its owner: " + error.what());
        }
    }
}
