#pragma once

#include <vector>

#include "game/multiplayer/replication/NetworkBehaviour.h"

class Grabbable;

/// Tells the room who holds the `Grabbable` beside it, so that nobody else takes it meanwhile, and makes the
/// holder its owner. Its views have to be free for all to take. Of two who grab at once, the one whose word
/// reaches the room last keeps it, and the other lets go.
class NetworkGrabManager : public NetworkBehaviour {
public:
    static void Describe(ClassOf<NetworkGrabManager>& it);

    static constexpr const char* PROP_KEY_ID = "ngm$";

    /// Set by the template: further views that go to the holder.
    std::vector<Ref<NetworkView>> ownAdditionalPhotonviews;

    /// The number of the player who holds it; 0 for nobody.
    int currentGrabOwner() const { return grabOwner; }
    /// For this peer only.
    void InitState(int ownerId);
    void SendState();

    const std::string& PropKey() const override { return propKey; }
    void RecvState(const ValueTable& content) override;

private:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;

    void HandleGrab();
    void HandleUngrab();
    bool IsHeldHere() const;
    std::vector<Ref<NetworkView>> AllViews() const;
    void TakeViews() const;
    void KeepViews();
    void DenyHold();
    void FreeIfHeldBy(const RoomPlayer& leaver);
    /// Takes the states of created things that have ended out of the room, which has space for some 3,000.
    static void ForgetEndedThings();

    int grabOwner = 0;
    Ref<Grabbable> io;
    NetworkReference nref;
    std::string propKey;
};
