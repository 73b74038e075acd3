/*
 * Adds the two voice components to the list it is given, with one call each.
 */
#include "game/multiplayer/voice/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/multiplayer/voice/PlayerVoiceManager.h"
#include "game/multiplayer/voice/PushToTalk.h"

void AddVoiceControlClasses(ClassList& classes) {
    classes.Add<PlayerVoiceManager>();
    classes.Add<PushToTalk>();
}
