#pragma once

#include "engine/classes/Ref.h"

class VRInteractableItem;
class VRInteractor;

struct HoverCandidate {
    /// None when nothing is in reach.
    Ref<VRInteractableItem> item;
    /// A shared item of this player's that lies in the hand's cone.
    bool isDistanceGrab = false;
};

/// The nearest item that this hand could take; of two that are as near, the one that came on later.
HoverCandidate FindHoverCandidate(VRInteractor& hand);
