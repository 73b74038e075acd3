#pragma once

#include <vector>

#include "engine/maths/Vector.h"
#include "engine/objects/SceneObject.h"
#include "engine/time/Routine.h"
#include "game/bots/BotInfo.h"

class EnergyPulse;
class TalvecAISystem;
class ZelvorActor;
class ZelvorCharacter;

/// Plays a bot's character, as a rig does a player's: it lives, dies and comes back. The master decides. All
/// peers count its deaths and how long it has lain, so that any of them can go on.
class BotController : public Component {
public:
    static void Describe(ClassOf<BotController>& it);

    // ---- Set by the template

    /// The child that walks and chooses targets. It can't be seen or hit, and thinks only on the master.
    Ref<TalvecAISystem> botTalvec;
    Ref<EnergyPulse> energyShield;
    /// For Easy, Normal, Hard and Insane.
    std::vector<BotInfo::Skill> skills;
    /// On the side of a person, at any difficulty.
    BotInfo::Skill skillBesidePeople;

    // ---- In the match

    Ref<ZelvorCharacter> myCharacter;
    BotInfo::BotConfig thisBotConfig;
    /// Its deaths so far.
    int currentRespawnNumber = 0;

    /// As the difficulty says. Beside people it holds its own and leaves the feats to them: a harder match
    /// must not give them better comrades too.
    const BotInfo::Skill& Skill() const;
    /// Puts it there, or onto the nearest ground that it can walk on.
    void MoveBotToPosition(Vector3 position) const;

    /// On the side of a person.
    bool HelpsPeople() const;
    /// The body of one. Bots give people a chance, but not each other.
    static bool IsPerson(const ZelvorActor& actor);

private:
    void OnCreated() override;
    void OnFirstFrame() override;
    void OnFrame() override;

    void InitializeBotSettings();
    void OnGameStarted();
    Routine WearRivalsColour();
    void AddModeBehaviour();
    void OnDamageReceived();
    void BotDied();
    float Rest() const;
    /// Who still lives has nobody left to fight.
    bool IsMissed() const;
    bool MayRespawn() const;
    void ReSpawn();
    void TellNewcomer(int player);
    void SetBotDeaths(int deaths) { currentRespawnNumber = deaths; }

    float secondsDead = 0;
};
