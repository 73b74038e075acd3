#include "game/multiplayer/Classes.h"

#include "game/multiplayer/replication/Classes.h"

void AddMultiplayerClasses(ClassList& classes) {
    AddReplicationClasses(classes);
}
