#pragma once

#include "game/multiplayer/replication/NetworkBehaviour.h"

class Grabbable;
class SnapDropZone;

/// Keeps the `Grabbable` beside it in the same drop zone for all in the room.
class NetworkSnapManager : public NetworkBehaviour {
public:
    static void Describe(ClassOf<NetworkSnapManager>&) {}

    static constexpr const char* PROP_KEY_ID = "nsm$";

    /// `INVALID` for none.
    const NetworkReference& currentDropZone() const { return dropZoneNetRef; }
    /// For this peer only; the object stays where it is until `ApplyState`.
    void InitState(const NetworkReference& zone) { dropZoneNetRef = zone; }
    void SendState();
    /// Moves the object into the zone of the state, or out of any.
    void ApplyState();

    const std::string& PropKey() const override { return propKey; }
    void RecvState(const ValueTable& content) override;

private:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;

    void HandleSnappedToDropZone() { FollowObject(); }
    void HandleUnsnappedFromDropZone() { FollowObject(); }
    void FollowObject();
    void NoteZone();
    void MoveTo(Ref<SnapDropZone> zone);

    Ref<Grabbable> io;
    /// Where it is on this peer.
    Ref<SnapDropZone> dropZone;
    NetworkReference dropZoneNetRef;
    NetworkReference nref;
    std::string propKey;
    /// What is done at the word of the room is not told to the room again.
    bool isApplying = false;
};
