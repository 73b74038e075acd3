/*
 * Looks about once a second of game time for aliens near the local player and asks the music
 * manager for the fitting clip. The time of the last sighting is kept between looks, so short gaps
 * in a fight don't change the music.
 */
#include "game/match/BattleMusic.h"

#include <algorithm>

#include "game/actors/LivingActors.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/sound/LevelMusicManager.h"
#include "game/match/GameControllerBase.h"
#include "game/match/WaveManager.h"

namespace {

bool IsAlienNear(const ZelvorCharacter& player) {
    constexpr float Earshot = 40;
    const auto near = livingActors->OthersWithin(player.teamId, player.transform.Position(), Earshot);
    return std::ranges::any_of(near, [](const Ref<ZelvorActor>& actor) {
        // Larvae alone don't make a fight.
        return actor->actorType == ZelvorActor::ActorType::Alien &&
               actor->actorNameId != ZelvorActor::ActorNameId::Larva;
    });
}

}  // namespace

void BattleMusic::OnFrame() {
    constexpr double Interval = 1, SecondsToCalm = 12;
    const Ref<GameControllerBase> hub = GameControllerBase::instance;
    const Ref<ZelvorCharacter> player = ZelvorCharacter::Local();
    const Clock& clock = Game::Current()->clock;
    if (!GameControllerBase::IsRunning() || !hub->waveManager->externalSpawn || !player ||
        !LevelMusicManager::instance || !clock.HasReached(nextLook))
        return;
    // Moved on only after all the conditions hold, so a look that wasn't possible is made up for
    // on the first frame that allows it.
    nextLook = clock.Now() + Interval;
    if (IsAlienNear(*player))
        lastFight = clock.Now();
    // With the last sighting at 100, looks before 112 still ask for combat.
    const bool isCalm = clock.HasReached(lastFight + SecondsToCalm);
    LevelMusicManager::instance->PlayClip(isCalm ? "desert" : "combat");
}
