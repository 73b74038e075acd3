/*
 * Adds the six component types of this folder to the list that the caller passes in; a new
 * component here needs a line of its own.
 */
#include "game/multiplayer/replication/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/multiplayer/replication/NetworkAttachment.h"
#include "game/multiplayer/replication/NetworkGrabManager.h"
#include "game/multiplayer/replication/NetworkInitializerAnimatedDoor.h"
#include "game/multiplayer/replication/NetworkInitializerEnergyWall.h"
#include "game/multiplayer/replication/NetworkSnapManager.h"
#include "game/multiplayer/replication/PhotonViewLink.h"

// NetworkBehaviour isn't added: it is abstract, so it exists only as part of the classes derived
// from it.
void AddReplicationClasses(ClassList& classes) {
    classes.Add<NetworkAttachment>();
    classes.Add<NetworkGrabManager>();
    classes.Add<NetworkInitializerAnimatedDoor>();
    classes.Add<NetworkInitializerEnergyWall>();
    classes.Add<NetworkSnapManager>();
    classes.Add<PhotonViewLink>();
}
