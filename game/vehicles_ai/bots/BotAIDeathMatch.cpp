#include "game/vehicles_ai/bots/BotAIDeathMatch.h"

#include <vector>

#include "engine/maths/Vector.h"
#include "engine/objects/Find.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/utilities/Dice.h"

void BotAIDeathMatch::CheckMission(BotController& bot) {
    // Places drawn from the whole level lie on cliffs as often as not, and hardly ever near a fight. Each bot
    // keeps to another side, so that they don't come one after the other into the same gun.
    constexpr float Aside = 14, GoldenAngle = 137.5f, Vagueness = 6;
    if (IsUnderWay(bot))
        return;
    std::vector<Ref<ZelvorCharacter>> rivals = FindAll<ZelvorCharacter>();
    std::erase_if(rivals,
                  [&](const Ref<ZelvorCharacter>& one) { return one->teamId == bot.myCharacter->teamId; });
    const Vector3 around = (rivals.empty() ? transform : dice->Pick(rivals)->transform).Position();
    const Vector3 side =
        Quaternion::Euler(0, GoldenAngle * static_cast<float>(bot.myCharacter->BotID), 0) * Vector3::Forward;
    SetDestination(bot, around + side * Aside + dice->InSphere().Flat() * Vagueness);
}
