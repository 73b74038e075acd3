/*
 * Runs one swarm and the later help on the master, for beginners only. OnFrame picks the base and
 * starts the routines: Storm lets aliens break out, SendSquad brings guards and Mend restores
 * health. What has happened so far goes to every peer through SetCourse, so that a new master
 * neither repeats the swarm nor gives help twice. The routines run only where they were started,
 * so a new master just clears the swarm away.
 */
#include "game/match/waves/Onslaught.h"

#include <algorithm>

#include "engine/content/Templates.h"
#include "engine/network/Network.h"
#include "engine/objects/Create.h"
#include "engine/paths/Agent.h"
#include "engine/paths/Paths.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/orders/ControllableActor.h"
#include "game/command_ui/hud/PlayerHUDController.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/foundation/utilities/Dice.h"
#include "game/match/GameControllerBase.h"
#include "game/match/modes/objects/ZelvorPayload.h"

namespace {

/// The share of its health at which a base is in need.
constexpr float InNeed = 0.45f;

bool IsPlayer(const ZelvorActor& actor) {
    return actor.actorType == ZelvorActor::ActorType::Player;
}

/// Where this kind can walk, so far from the base; none where there is no room.
std::optional<Vector3> GroundAround(const ZelvorActor& base, float distance, const std::string& agent) {
    constexpr int Tries = 10;
    constexpr float Unevenness = 2, Detour = 1.6f;
    const Vector3 middle = base.transform.Position();
    for (int attempt = 0; attempt < Tries; ++attempt) {
        const Vector3 way = Quaternion::AngleAxis(dice->Float(0, 360), Vector3::Up) * Vector3::Forward;
        const std::optional<Vector3> place =
            Paths::instance->NearestPoint(middle + way * distance, Unevenness, agent);
        // The way on foot must be less than 1.6 times the straight distance: at a distance of 10,
        // a path of 15 will do and one of 17 won't. This leaves out places behind long walls or on
        // ledges, from which nobody would arrive soon.
        if (place && Paths::instance->Find(*place, middle, agent).Length() < Detour * distance)
            return place;
    }
    return {};
}

}  // namespace

void Onslaught::Describe(ClassOf<Onslaught>& it) {
    it.Field("after", &Onslaught::after);
    it.Field("swarm", &Onslaught::swarm);
    it.Field("atOnce", &Onslaught::atOnce);
    it.Field("inAll", &Onslaught::inAll);
    it.Field("gap", &Onslaught::gap);
    it.Field("lasts", &Onslaught::lasts);
    it.Field("squad", &Onslaught::squad);
    it.Field("guards", &Onslaught::guards);
    it.Field("mending", &Onslaught::mending);
    it.Field("seconds", &Onslaught::seconds);
    it.Field("helps", &Onslaught::helps);
    // The announcements are for the moment and aren't kept. Of SetCourse the latest call is kept,
    // since whoever joins later may become master and needs the state.
    it.Remote("AnnounceSwarm", &Onslaught::AnnounceSwarm, From::Master);
    it.Remote("AnnounceHelp", &Onslaught::AnnounceHelp, From::Master);
    it.Remote("SetCourse", &Onslaught::SetCourse, From::Master, Kept::Latest);
}

Ref<ZelvorActor> Onslaught::Base() {
    const GameControllerBase& hub = *GameControllerBase::instance;
    // The target of the waves goes before the main objective. Players, landmarks, the dead and
    // aliens are passed over; only if neither object will do, and the mode preys on any player,
    // does the living player with the smallest share of health count. Otherwise there is none, and
    // OnFrame does nothing.
    for (const Ref<SceneObject>& object : {hub.waveManager->target, hub.MainObjective})
        if (const Ref<ZelvorActor> actor = ZelvorActor::Of(object); actor && !IsPlayer(*actor) &&
                                                                    !actor->isLandmark && !actor->IsDead &&
                                                                    actor->teamId != ZelvorActor::AlienTeam)
            return actor;
    Ref<ZelvorActor> weakest;
    if (ModeNow().prey == ModeTraits::Prey::EachAnyPlayer)
        for (const Ref<ZelvorCharacter>& player : hub.players)
            if (player && !player->IsDead && (!weakest || player->HealthShare() < weakest->HealthShare()))
                weakest = player;
    return weakest;
}

void Onslaught::OnFirstFrame() {
    network->MasterChanged.Add(*this, [this] {
        // Storm ended with the master that ran it, so nobody else would call SendBack for the
        // aliens it left.
        if (hasCome && network->Room().IsMaster())
            SendBack();
    });
}

bool Onslaught::IsForBeginners() {
    const AppSettings& settings = *AppSettings::instance;
    // Makers of maps decide for themselves what comes.
    return settings.difficulty == AppSettings::Difficulty::Easy && settings.currentLevel &&
           settings.currentLevel->campaignLevel && !settings.IsPlayingInVersusMode();
}

void Onslaught::OnFrame() {
    if (!network->Room().IsMaster() || !GameControllerBase::IsRunning() || !IsForBeginners())
        return;
    const Ref<ZelvorActor> base = Base();
    if (!base)
        return;
    // Once the help is used up no swarm comes, so a base that was in need early isn't attacked by
    // it afterwards.
    if (!hasCome && helps > 0 && IsTimeToCome(*base)) {
        Call(To::All, &Onslaught::AnnounceSwarm);
        Call(To::AllBuffered, &Onslaught::SetCourse, true, helps, helpsFrom);
        Start(Storm(base));
    }
    constexpr float Rest = 60;
    const float now = GameControllerBase::instance->gameDuration;
    // This is asked whether or not a swarm has come, so a base brought low by an ordinary wave
    // gets help too.
    if (helps <= 0 || now < helpsFrom || base->HealthShare() >= InNeed)
        return;
    Call(To::All, &Onslaught::AnnounceHelp);
    // One help is taken off and the next is held back for a minute: with 2 left at second 200, 1
    // remains and can't come before second 260.
    Call(To::AllBuffered, &Onslaught::SetCourse, hasCome, helps - 1, now + Rest);
    Start(SendSquad(base));
    Start(Mend(base));
}

void Onslaught::AnnounceSwarm() {
    if (const Ref<PlayerHUDController> hud = PlayerHUDController::Current())
        hud->ShowSwarmBreaksOut();
}

void Onslaught::AnnounceHelp() {
    if (const Ref<PlayerHUDController> hud = PlayerHUDController::Current())
        hud->ShowHelpArrived();
}

void Onslaught::SetCourse(bool isSwarmOut, int helpsLeft, float nextHelp) {
    hasCome = isSwarmOut;
    helps = helpsLeft;
    helpsFrom = nextHelp;
}

bool Onslaught::IsTimeToCome(const ZelvorActor& base) const {
    // A hive attacks whenever it likes.
    const bool isWaveOn =
        GameControllerBase::instance->waveManager->state == WaveManager::Spawnstate::Spawning ||
        ModeNow().isAgainstHive;
    // Whoever carries a bomb through the swarm has fright enough.
    return isWaveOn && GameControllerBase::instance->gameDuration >= after && !IsPlayer(base) &&
           !base.object.Get<ZelvorPayload>();
}

// The base is held by Ref and tested again after each wait, since it may be gone by then. The
// number of players or the like enters only through the multiplier: at 1.5, up to 135 are sent in
// all, and new ones wait while 33 or more are alive.
Routine Onslaught::Storm(Ref<ZelvorActor> base) {
    constexpr float ForStragglers = 25;
    WaveManager& director = *GameControllerBase::instance->waveManager;
    const float multiplier = director.GetEnemyMultiplier();
    float stays = ForStragglers;
    int sent = 0;
    for (float second = 0;
         second < lasts && float(sent) < float(inAll) * multiplier && GameControllerBase::IsRunning();
         second += gap) {
        // Whoever has gone on to the next base has left it behind.
        if (!base || base != Base() || base->HealthShare() < InNeed) {
            // Without the base, or once it is below 45% health, the swarm leaves at once instead
            // of after the 25 seconds that stragglers otherwise get.
            stays = 0;
            break;
        }
        // The list holds the wave's enemies as well, so a crowded wave holds the swarm back. A
        // turn without room sends nobody but still uses up its share of the time.
        if (float(director.aliveEnemies.size()) < float(atOnce) * multiplier) {
            BreakOut(dice->Pick(swarm), *base);
            // Counts attempts: one for which BreakOut finds no ground is counted too, which keeps
            // the loop bounded.
            ++sent;
        }
        co_await Seconds(gap);
    }
    // No base falls to it, and no wave waits for one of them who has lost its way.
    co_await Seconds(stays);
    SendBack();
}

// Removes living aliens whose names begin with a kind of the swarm; the beginning is enough, so a
// name with something added after the template's still matches. It works on a copy of the list,
// because destroying an alien may change the manager's own.
void Onslaught::SendBack() const {
    // The others' own, too: the master that sent them may have left.
    const std::vector<Ref<ZelvorActor>> aliens = GameControllerBase::instance->waveManager->aliveEnemies;
    for (const Ref<ZelvorActor>& alien : aliens)
        if (alien && !alien->IsDead && std::ranges::any_of(swarm, [&](const std::string& kind) {
                return alien->object.Name().starts_with(kind);
            })) {
            network->Create("MaterializeEnemySFX", alien->transform.Position(), {});
            network->Destroy(alien->object);
        }
}

void Onslaught::BreakOut(const std::string& kind, const ZelvorActor& base) {
    // Each kind walks on its own ground, so the agent kind is read from the template before
    // anything is created.
    const std::optional<Vector3> place =
        GroundAround(base, dice->Float(8, 12), Template(kind)->Get<Agent>()->kind);
    if (!place)
        return;
    // One empty object serves as the spawn point for all of them; it is created at the first need
    // and moved before each spawn.
    if (!hole)
        hole = CreateEmpty("Hole");
    hole->transform.SetPosition(*place);
    WaveManager& director = *GameControllerBase::instance->waveManager;
    // Whether an enemy has really appeared is seen from the length of the list. Only then may
    // pendingToKill grow, or the wave would wait for the death of an enemy that doesn't exist.
    const std::size_t before = director.aliveEnemies.size();
    director.SpawnEnemy(kind, hole, nullptr, false);
    if (director.aliveEnemies.size() > before)
        ++director.pendingToKill;
}

Routine Onslaught::SendSquad(Ref<ZelvorActor> base) {
    constexpr float Beside = 7;
    std::vector<Ref<ControllableActor>> sent;
    for (const std::string& kind : squad) {
        const std::optional<Vector3> place = GroundAround(*base, Beside, "");
        // Without ground, or when nothing was created, this unit is left out and the others still
        // come.
        const Ref<SceneObject> unit = place ? network->Create(kind, *place, {}) : nullptr;
        if (!unit)
            continue;
        // A gift takes no supply, and so brings none back.
        unit->Get<ZelvorActor>()->actorSupply = 0;
        network->Create("MaterializeSFX", *place, {});
        sent.push_back(unit->Get<ControllableActor>());
    }
    co_await Seconds(1);
    // The units follow only when the base is a player, who moves about; beside a building they
    // stay where they appeared. Units and base may have gone during the wait, so both are tested.
    for (const Ref<ControllableActor>& unit : sent)
        if (unit && base && IsPlayer(*base))
            unit->FollowUnit(base->id, false);
    co_await Seconds(guards);
    // Those who died on guard are left alone; only the living vanish.
    for (const Ref<ControllableActor>& unit : sent)
        if (unit && !ZelvorActor::Of(unit->object)->IsDead) {
            network->Create("MaterializeSFX", unit->transform.Position(), {});
            network->Destroy(unit->object);
        }
}

// Each second adds a share of the starting health, cut to a whole number: at 1000 and 0.02 that is
// 20, so 25 seconds bring back 500. It stops early if the base dies, and doesn't revive it.
Routine Onslaught::Mend(Ref<ZelvorActor> base) {
    for (int second = 0; second < seconds && base && !base->IsDead; ++second) {
        base->RestoreHealthToActor(int(mending * float(base->StartingHealth)));
        co_await Seconds(1);
    }
}
