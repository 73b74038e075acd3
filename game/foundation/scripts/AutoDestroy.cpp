/*
 * Destroys an unshared object locally; for a shared one only the owner's call does anything,
 * through the network.
 */
#include "game/foundation/scripts/AutoDestroy.h"

#include "engine/network/Network.h"
#include "engine/network/NetworkView.h"

void AutoDestroy::SelfDestruct() {
    const Ref<NetworkView> view = object.Get<NetworkView>();
    if (!view || !view->IsShared())
        object.Destroy();
    else if (view->IsMine())
        network->Destroy(object);
}
