/*
 * Adds the bots' components to the class list, among them those derived from BotAI, which choose
 * where a bot goes in a mode. A new one needs its header above and its line below.
 */
#include "game/vehicles_ai/bots/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/vehicles_ai/bots/BotAIDeathMatch.h"
#include "game/vehicles_ai/bots/BotAIDestroyBase.h"
#include "game/vehicles_ai/bots/BotAISupremacy.h"
#include "game/vehicles_ai/bots/BotAttention.h"
#include "game/vehicles_ai/bots/BotController.h"
#include "game/vehicles_ai/bots/BotFootwork.h"
#include "game/vehicles_ai/bots/BotPurse.h"
#include "game/vehicles_ai/bots/BotWeapon.h"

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
