#include "game/vehicles_ai/bots/BotAIDestroyBase.h"

#include "engine/objects/Find.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/match/modes/GameControllerCTF.h"

void BotAIDestroyBase::CheckMission(BotController& bot) {
    const Ref<GameControllerCTF> mode = FindFirst<GameControllerCTF>();
    if (const Ref<SceneObject> base = !mode                          ? nullptr
                                      : bot.myCharacter->teamId == 0 ? mode->TeamBBase
                                                                     : mode->TeamABase)
        SetDestination(bot, base->transform.Position());
}
