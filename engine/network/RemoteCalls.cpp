/*
 * Carries a call on a view's object to the players it is meant for and invokes the fitting remote
 * method on components here. Send checks the sender against the methods found here, hands the call
 * to the room client, and then goes through Run if this player is among the receivers. Run is
 * where methods are invoked; meanwhile the member `caller` holds the sender, which Caller reads.
 * Both paths narrow the sender's ownership by the same rule for free views.
 */
#include "engine/network/RemoteCalls.h"

#include <algorithm>
#include <utility>

#include "engine/log/Log.h"

namespace {

/// Who has taken what is free may move it, and no more.
bool IsKeeper(const NetworkView& view, const Sender& sender) {
    return view.isFree ? sender.isMaster : sender.isOwner;
}

struct Receiver {
    Ref<Component> component;
    const Method* method;

    // Needs a method whose `remote` holds a value, which FindRemote sees to. From::Owner relies on
    // isOwner having gone through IsKeeper first, so on a free view it means the master.
    bool Obeys(const Sender& sender) const {
        const From from = *method->remote;
        return from == From::Anyone || (from == From::Owner ? sender.isOwner : sender.isMaster);
    }
};

/// Overloads that are not remote don't count, however well they fit.
const Method* FindRemote(const ClassTable& table, std::string_view name, const ValueList& arguments) {
    if (!table.HasMethod(name))
        return nullptr;
    const Method* best = nullptr;
    Fit bestFit = Fit::No;
    for (const Method& method : table.Methods()) {
        const Fit fit = method.remote && method.name == name ? method.fit(arguments) : Fit::No;
        // Strictly greater, so of two overloads that fit equally well the one listed first wins,
        // and Fit::No is never taken.
        if (fit > bestFit) {
            best = &method;
            bestFit = fit;
        }
    }
    return best;
}

std::vector<Receiver> FindReceivers(const NetworkView& view, std::string_view name,
                                    const ValueList& arguments) {
    std::vector<Receiver> receivers;
    for (const Ref<Component>& component : view.object.Components())
        if (const Method* method = FindRemote(component->Class(), name, arguments))
            receivers.push_back({component, method});
    return receivers;
}

}  // namespace

void RemoteCalls::Send(NetworkView& view, const Receivers& to, const std::string& method,
                       const ValueList& arguments) {
    const Sender me = Me(view);
    // Without a receiver here it goes out all the same: others may have added one.
    const std::vector<Receiver> receivers = FindReceivers(view, method, arguments);
    // One willing component is enough to let the call through; Run skips the others.
    if (!receivers.empty() &&
        std::ranges::none_of(receivers, [&](const Receiver& one) { return one.Obeys(me); })) {
        LogWarning(view.object.Path() + ": this player may not call " + method);
        return;
    }
    // These conditions hold back only the sending. The local run below happens without them.
    if (view.IsShared() && client.IsOnline() && (IsInEveryScene(view.id) || !follower.IsClosing()))
        Transmit(view.id, to, method, arguments,
                 receivers.empty() ? Kept::All : receivers.front().method->kept);
    // Comes after Transmit, so calls that the method makes in turn are handed to the client behind
    // this one.
    if (IsForMe(view, to))
        Run(view, me, method, arguments);
}

bool RemoteCalls::Run(NetworkView& view, Sender sender, std::string_view method, const ValueList& arguments) {
    sender.isOwner = IsKeeper(view, sender);
    // Calls can nest. If a call from player 2 makes this player 1 call something, Caller gives 1
    // during the inner call and 2 again after it.
    const std::optional<Sender> outer = std::exchange(caller, sender);
    bool hasRun = false;
    for (const Receiver& receiver : FindReceivers(view, method, arguments)) {
        // The receivers were gathered before the first one ran, and that one may have destroyed a
        // later component.
        if (!receiver.component || !receiver.Obeys(sender))
            continue;
        Component& component = *receiver.component;
        Contain(component, receiver.method->name.c_str(),
                [&] { receiver.method->Call(component.Whole(), arguments); });
        hasRun = true;
    }
    caller = outer;
    return hasRun;
}

Sender RemoteCalls::Me(const NetworkView& view) const {
    const KnownRoom& room = client.Room();
    // An object that no room knows has no other master, so this player counts as one for it.
    Sender me{room.Me().number, room.IsMaster() || !view.IsShared(), view.IsMine()};
    me.isOwner = IsKeeper(view, me);
    return me;
}

Sender RemoteCalls::Caller() const {
    const KnownRoom& room = client.Room();
    return caller.value_or(Sender{room.Me().number, room.IsMaster() || !client.IsInRoom(), true});
}

void RemoteCalls::Transmit(int view, const Receivers& to, const std::string& method,
                           const ValueList& arguments, Kept kept) {
    const KnownRoom& room = client.Room();
    // Player number 0 is not a player and falls through to the group.
    if (to.player > 0) {
        if (to.player != room.Me().number)
            client.CallPlayer(to.player, view, method, arguments);
    } else if (to.group == To::Master) {
        if (!room.IsMaster())
            client.CallMaster(view, method, arguments);
    } else {
        const bool isBuffered = to.group == To::AllBuffered || to.group == To::OthersBuffered;
        using enum RoomClient::Keep;
        client.CallOthers(view, method, arguments,
                          !isBuffered            ? No
                          : kept == Kept::Latest ? Latest
                                                 : ForLaterPlayers);
    }
}

bool RemoteCalls::IsForMe(const NetworkView& view, const Receivers& to) const {
    if (to.player > 0)
        return to.player == client.Room().Me().number;
    // Also true for a view that isn't shared, so such a call runs here instead of getting lost.
    if (to.group == To::Master)
        return Me(view).isMaster;
    return to.group == To::All || to.group == To::AllBuffered;
}
