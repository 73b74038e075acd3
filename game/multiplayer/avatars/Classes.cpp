/*
 * Registers this folder's three component classes with the engine's class list. A new class here
 * needs its own Add line.
 */
#include "game/multiplayer/avatars/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/multiplayer/avatars/SetupBotAvatar.h"
#include "game/multiplayer/avatars/SetupPlayerAvatar.h"
#include "game/multiplayer/avatars/VS_PlayerManager.h"

void AddAvatarClasses(ClassList& classes) {
    classes.Add<SetupBotAvatar>();
    classes.Add<SetupPlayerAvatar>();
    classes.Add<VS_PlayerManager>();
}
