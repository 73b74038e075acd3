#include "game/vehicles_ai/bots/BotAIDeathMatch.h"

#include <vector>

#include "engine/maths/Vector.h"
#include "engine/objects/Find.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/utilities/Dice.h"

void BotAIDeathMatch::CheckMission(BotController& bot) {
    // Places drawn from the whole level lie on cliffs as often as not, and hardly ever near a fight.
    constexpr float Vagueness = 10;
    if (IsUnderWay(bot))
        return;
    std::vector<Ref<ZelvorCharacter>> rivals = FindAll<ZelvorCharacter>();
    std::erase_if(rivals,
                  [&](const Ref<ZelvorCharacter>& one) { return one->teamId == bot.myCharacter->teamId; });
    const Vector3 around = (rivals.empty() ? transform : dice->Pick(rivals)->transform).Position();
    SetDestination(bot, around + dice->InSphere().Flat() * Vagueness);
}
