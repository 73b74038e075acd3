#include "game/vehicles_ai/bots/BotAIDestroyBase.h"

#include "engine/objects/Find.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/match/modes/GameControllerCTF.h"

void BotAIDestroyBase::CheckMission(BotController& bot) {
    const Ref<GameControllerCTF> mode = FindFirst<GameControllerCTF>();
    if (!mode || !mode->TeamABase || !mode->TeamBBase)
        return;
    const bool isFirstSide = bot.myCharacter->teamId == 0;
    const Vector3 own = (isFirstSide ? mode->TeamABase : mode->TeamBBase)->transform.Position();
    const Vector3 rivals = (isFirstSide ? mode->TeamBBase : mode->TeamABase)->transform.Position();
    SetDestination(bot, IntruderAt(bot, own).value_or(rivals));
}
