/*
 * Adds the component classes of bots to the list it is given, so that one call brings them all in.
 * A new component for bots needs its own line here.
 */
#include "game/bots/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/bots/BotAIDeathMatch.h"
#include "game/bots/BotAIDestroyBase.h"
#include "game/bots/BotAISupremacy.h"
#include "game/bots/BotAttention.h"
#include "game/bots/BotController.h"
#include "game/bots/BotFootwork.h"
#include "game/bots/BotPurse.h"
#include "game/bots/BotWeapon.h"

void AddBotClasses(ClassList& classes) {
    classes.Add<BotAIDeathMatch>();
    classes.Add<BotAIDestroyBase>();
    classes.Add<BotAISupremacy>();
    classes.Add<BotAttention>();
    classes.Add<BotController>();
    classes.Add<BotFootwork>();
    classes.Add<BotPurse>();
    classes.Add<BotWeapon>();
}
