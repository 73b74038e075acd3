/*
 * Registers all multiplayer classes in one call by passing the same list to the function of each
 * subfolder in turn.
 */
#include "game/multiplayer/Classes.h"

#include "game/multiplayer/avatars/Classes.h"
#include "game/multiplayer/replication/Classes.h"
#include "game/multiplayer/sessions/Classes.h"
#include "game/multiplayer/voice/Classes.h"

void AddMultiplayerClasses(ClassList& classes) {
    AddAvatarClasses(classes);
    AddReplicationClasses(classes);
    AddSessionClasses(classes);
    AddVoiceControlClasses(classes);
}
