#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "engine/network/Streamed.h"
#include "engine/objects/Event.h"
#include "engine/objects/Replica.h"
#include "engine/objects/SceneObject.h"

/// Makes its object one and the same for all players in a room: it has an id and an owner, its components
/// can call each other across the room, and what is `Streamed` follows the owner.
class NetworkView : public Component, public Replica {
public:
    static void Describe(ClassOf<NetworkView>& it);

    // Set by the template or the scene.
    /// Scene files fix it, within the ranges of Views.h; created objects get theirs from the room. A
    /// template that has one is for scenes only: no player can create it for the others.
    int id = 0;
    /// Passes to the room when its owner leaves; otherwise it goes too.
    bool outlivesOwner = false;
    /// Every player may take it over, but only its creator and the master end it: others ask the master.
    bool isFree = false;
    /// Their states go out while this is on, in this order. Code may add more, the same on every peer.
    std::vector<Ref<Streamed>> observed;

    Event<> OwnerChanged;
    /// Asked on the master's peer: whether a free thing also ends for that player, who hasn't made it. As
    /// long as nobody has set this, it doesn't.
    std::function<bool(int player)> endsFor;

    /// None when it is gone, or not there yet.
    static Ref<NetworkView> Find(int id);

    /// The room knows it. Not so outside of rooms, nor for a plain copy, which only this player has.
    bool IsShared() const;
    /// The number of a player, or 0 for the room.
    int Owner() const;
    /// Owned by this player, or by the room while this player is its master. Outside of rooms all is mine.
    bool IsMine() const override;
    /// What its creator passed to `Network::Create`; known before `OnCreated`.
    const ValueList& CreationData() const { return creationData; }

    /// Gives it to a player or the room (0), or takes it. False, and nothing happens, when this player may
    /// not.
    bool SetOwner(int player);

    /// By name, for callers that don't know the receiver's class; the others use `Component::Call`.
    void Call(const Receivers& to, std::string_view method, const ValueList& arguments = {});
    void SendCall(const Receivers& to, const Method& method, const ValueList& arguments) override;

private:
    friend class Network;
    friend class SharedObjects;

    void OnCreated() override;
    void AskForEnd();
    void StayShown();

    /// A list of values for each observed component; empty when none of them has anything to say.
    ValueList WriteStates();
    void ReadStates(const ValueList& states, double time);

    ValueList creationData;
    bool wasCreatedInRoom = false;
    bool hasRefusedState = false;
    /// Hidden here since this player has ended it, until the master answers.
    bool awaitsEnd = false;
};
