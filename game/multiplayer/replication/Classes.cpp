#include "game/multiplayer/replication/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/multiplayer/replication/NetworkAttachment.h"

void AddReplicationClasses(ClassList& classes) {
    classes.Add<NetworkAttachment>();
}
