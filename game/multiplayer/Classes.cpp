#include "game/multiplayer/Classes.h"

#include "game/multiplayer/avatars/Classes.h"
#include "game/multiplayer/replication/Classes.h"

void AddMultiplayerClasses(ClassList& classes) {
    AddAvatarClasses(classes);
    AddReplicationClasses(classes);
}
