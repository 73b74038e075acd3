/*
 * Runs a bot through its lives: it draws a temper and health, lets the child that walks and fights
 * think while the bot is alive, and brings it back after death. The events of the character drive
 * most of this, and OnFrame does the rest by counting the seconds since death. The choice of skill
 * runs through all of it, from health and accuracy to the rest before a return. Decisions are left
 * to the master, while deaths and the time lain dead are counted everywhere. AddModeBehaviour adds
 * the component that picks the bot's goals.
 */
#include "game/bots/BotController.h"

#include <algorithm>
#include <set>

#include "engine/network/Network.h"
#include "engine/paths/Agent.h"
#include "game/actors/ZelvorActor.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/bots/BotAIDeathMatch.h"
#include "game/bots/BotAIDestroyBase.h"
#include "game/bots/BotAISupremacy.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/foundation/utilities/Dice.h"
#include "game/match/GameControllerBase.h"
#include "game/player/avatar/AvatarModel.h"
#include "game/player/avatar/VisualStatus.h"
#include "game/units/TalvecAIBehaviors.h"
#include "game/units/TalvecAISystem.h"
#include "game/units/Targets.h"
#include "game/weapons/force/EnergyPulse.h"
#include "game/world/WorldBuilder.h"

void BotInfo::Skill::Describe(ClassOf<Skill>& it) {
    it.Field("reactionSeconds", &Skill::reactionSeconds);
    it.Field("pauseSeconds", &Skill::pauseSeconds);
    it.Field("leastAccuracy", &Skill::leastAccuracy);
    it.Field("mostAccuracy", &Skill::mostAccuracy);
    it.Field("lateness", &Skill::lateness);
    it.Field("damage", &Skill::damage);
    it.Field("spread", &Skill::spread);
    it.Field("restSeconds", &Skill::restSeconds);
    it.Field("peaceOfGates", &Skill::peaceOfGates);
    it.Field("health", &Skill::health);
    it.Field("income", &Skill::income);
    it.Field("leastWit", &Skill::leastWit);
}

void BotController::Describe(ClassOf<BotController>& it) {
    it.Field("botTalvec", &BotController::botTalvec);
    it.Field("energyShield", &BotController::energyShield);
    it.Field("skills", &BotController::skills);
    it.Field("skillBesidePeople", &BotController::skillBesidePeople);
    it.Remote("SetBotDeaths", &BotController::SetBotDeaths, From::Master);
}

void BotController::OnCreated() {
    myCharacter = object.Get<ZelvorCharacter>();
    myCharacter->DamageEvent.Add(*this, &BotController::OnDamageReceived);
    myCharacter->DeathEvent.Add(*this, &BotController::BotDied);
    // Each return draws a new temper and fills the health again, through the same method that the
    // first frame uses.
    myCharacter->RespawnEvent.Add(*this, &BotController::InitializeBotSettings);
    network->PlayerInScene.Add(*this, &BotController::TellNewcomer);
}

void BotController::OnFirstFrame() {
    InitializeBotSettings();
    AddModeBehaviour();
    if (GameControllerBase::instance)
        GameControllerBase::instance->GameStarted.Add(*this, &BotController::OnGameStarted);
}

// Only now are its side and the difficulty settled.
void BotController::OnGameStarted() {
    // The first frame has drawn settings already, and this replaces them. A bot that lies dead is
    // left out, since its health must not be filled before it returns.
    if (GameControllerBase::instance->gameDuration == 0 && !myCharacter->IsDead)
        InitializeBotSettings();
}

void BotController::InitializeBotSettings() {
    // Who has no comrades is shot at by all others.
    constexpr float WithoutSides = 0.75f;
    const BotInfo::Skill& skill = Skill();
    const auto* map = WorldBuilder::RulesOfMap(false);
    const float share = ModeNow().IsFreeForAll() ? WithoutSides : 1;
    // A health that the map sets goes before that of the skill. Otherwise a skill health of 100
    // becomes 75 where all fight all.
    if (AppSettings::instance->IsPlayingInVersusMode() && !(map && map->playerHealth > 0))
        myCharacter->StartingHealth = myCharacter->CurrentHealth = int(share * float(skill.health));
    // The values go in by the order of the fields in BotConfig, so moving a field there would
    // silently swap chances. The share lowers the accuracy too: a range from 0.5 to 1 becomes
    // 0.375 to 0.75.
    thisBotConfig = {dice->Float(skill.leastWit, 1), dice->Float(skill.leastWit, 1), dice->Float(),
                     share * dice->Float(skill.leastAccuracy, skill.mostAccuracy)};
}

// Where sides fight, all wear the colours of theirs anyway.
Routine BotController::WearRivalsColour() {
    // The avatar is looked up at each call and not kept, because it may not be there yet when the
    // routine starts.
    const auto body = [this] { return object.Get<VisualStatus>()->avatar; };
    co_await Until([body] { return bool(body()); });
    body()->Get<AvatarModel>()->ShowSide(AppSettings::instance->enemyColor);
}

// This is worked out at each call, so the bot's skill changes as soon as a person joins its side
// or leaves it. Empty places among the players are skipped.
bool BotController::HelpsPeople() const {
    return AppSettings::instance->IsPlayingInTeams() &&
           std::ranges::any_of(GameControllerBase::instance->players, [&](const Ref<ZelvorCharacter>& one) {
               return one && !one->isBot && one->teamId == myCharacter->teamId;
           });
}

bool BotController::IsPerson(const ZelvorActor& actor) {
    const Ref<ZelvorCharacter> character = actor.object.Get<ZelvorCharacter>();
    return character && !character->isBot;
}

const BotInfo::Skill& BotController::Skill() const {
    using enum AppSettings::Difficulty;
    if (HelpsPeople())
        return skillBesidePeople;
    const auto chosen = AppSettings::instance->difficulty;
    // The difficulty is the index into the list, so the template has to fill it in the order of
    // the enum. Custom has no entry and takes that of Normal. A list that is too short makes at()
    // throw.
    return skills.at(static_cast<std::size_t>(chosen == Custom ? Normal : chosen));
}

void BotController::AddModeBehaviour() {
    const ModeTraits& mode = ModeNow();
    if (mode.IsFreeForAll())
        Start(WearRivalsColour());
    // The first match wins, so a mode without gates gets the deathmatch behaviour whatever else it
    // is. One with gates that is neither for the rival gate nor versus gets none.
    if (!mode.hasGates)
        object.Add<BotAIDeathMatch>();
    else if (mode.isForRivalGate)
        object.Add<BotAIDestroyBase>();
    else if (mode.IsVersus())
        object.Add<BotAISupremacy>();
}

void BotController::MoveBotToPosition(Vector3 position) const {
    // Body, agent and StartingDestination change together, so that none of them still holds the
    // old place.
    botTalvec->transform.SetPosition(position);
    botTalvec->m_NavMeshAgent->Warp(position);
    botTalvec->StartingDestination = position;
}

void BotController::OnFrame() {
    const bool thinks =
        IsMine() && !myCharacter->IsDead && AppSettings::instance->gameState != GameState::GameEnded;
    // The child has a team of its own, which is copied in each frame, so a change of side reaches
    // it without an event.
    botTalvec->teamId = myCharacter->teamId;
    botTalvec->SetEnabled(thinks);
    botTalvec->m_NavMeshAgent->SetEnabled(thinks);

    // This runs on all peers, not just the master, so that a new master goes on from the same time
    // instead of starting the wait again.
    secondsDead = myCharacter->IsDead ? secondsDead + FrameTime() : 0;
    if (IsMine() && myCharacter->IsDead && GameControllerBase::IsRunning() && MayRespawn() &&
        secondsDead >= GameControllerBase::instance->GetPlayerRespawnTime(false) + Rest())
        ReSpawn();
}

void BotController::OnDamageReceived() {
    if (!IsMine() || myCharacter->IsDead)
        return;
    if (dice->Float() <= thisBotConfig.shieldProbabilty)
        energyShield->FirePulse();
}

// ---- Death and return

void BotController::BotDied() {
    // This line and the count are done on every peer. What follows is for the master alone, or a
    // death would be entered once for each peer.
    botTalvec->TalvecBehaviorsComponent->DefaultState();
    ++currentRespawnNumber;
    const Ref<GameControllerBase> hub = GameControllerBase::instance;
    if (!IsMine() || !hub)
        return;
    hub->AddBotDeath("Bot" + std::to_string(myCharacter->BotID));
    if (AppSettings::instance->IsPlayingInVersusMode())
        hub->AddPlayerAvatarKill(*myCharacter);
}

float BotController::Rest() const {
    // Gates are lost while nobody holds them, and without sides all others are one's rivals.
    constexpr float WithGates = 0.75f, WithoutSides = 1.8f;
    const ModeTraits& mode = ModeNow();
    const bool hasGates = mode.IsVersus() && mode.hasGates;
    const float share = hasGates ? WithGates : mode.IsFreeForAll() ? WithoutSides : 1;
    // A rest of 4 seconds becomes 3 with gates and 7.2 where all fight all. Without gates it falls
    // to 0 as soon as the living have nobody left to fight.
    return !hasGates && IsMissed() ? 0 : Skill().restSeconds * share;
}

bool BotController::IsMissed() const {
    std::set<int> sides;
    for (const Ref<ZelvorCharacter>& one : GameControllerBase::instance->players)
        if (one && !one->IsDead)
            sides.insert(one->teamId);
    // The set holds each living side once, however many of it live. If nobody lives it is empty,
    // and the answer is no.
    return sides.size() == 1 && !sides.contains(myCharacter->teamId);
}

bool BotController::MayRespawn() const {
    const std::optional<int> last = GameControllerBase::instance->LastDeath();
    // The count has gone up by the time this is asked. With a last death of 3, the bot returns
    // after its second and stays down after its third. Without a value there is no limit.
    return !last || currentRespawnNumber < *last;
}

void BotController::ReSpawn() {
    const Ref<SceneObject> start =
        GameControllerBase::instance->GetPlayerSpawnTransform(myCharacter->teamId, object);
    // OnFrame has kept the agent off while the bot lay dead, so it is switched on before the warp.
    // The bot is moved before it is revived, so that it doesn't come alive where it fell.
    botTalvec->m_NavMeshAgent->SetEnabled(true);
    MoveBotToPosition(start->transform.Position());
    myCharacter->ActorRespawn();
    if (object.Get<VisualStatus>()->avatar)
        myCharacter->TeleportCompleted();
}

void BotController::TellNewcomer(int player) {
    // A newcomer has missed the deaths so far and gets their number once. From then on it counts
    // along in BotDied.
    if (IsMine() && player != network->Room().Me().number)
        Call(Receivers::Player(player), &BotController::SetBotDeaths, currentRespawnNumber);
}
