#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"
#include "engine/time/Routine.h"

class Grabbable;
class NetworkGrabManager;
class NetworkView;
class VRInteractableItem;

/// For an item that all players share: who takes it becomes the owner of its views, which have to be free,
/// and the room knows who holds it. It may be taken out of another player's hand, which then lets go. Over a
/// `SnapDropZone` it snaps in.
class VRNetworkGrab : public Component {
public:
    static void Describe(ClassOf<VRNetworkGrab>& it);

    /// Further views that go to the holder.
    std::vector<Ref<NetworkView>> ownAdditionalPhotonviews;

    /// The number of the player who holds it; 0 for nobody.
    int currentGrabOwner() const;

private:
    void OnCreated() override;

    void HandleGrab();
    void HandleUngrab();
    void LoseToOther();
    void PutInSight();
    /// It may be thrown or dropped into a zone.
    Routine Fall();

    Ref<VRInteractableItem> io;
    // The room hears of it as of any `Grabbable`.
    Ref<Grabbable> grabbable;
    Ref<NetworkGrabManager> manager;
};
