/*
 * Carries players over a break in a match: it knows which person each number belonged to, what
 * those who left had, and who built which unit. Every peer gathers this from players coming and
 * going and from buffered calls. The master sends a newcomer what they have missed, and whoever
 * finds their own record in it takes up their purse, score and supply again in `Return`. After the
 * end `Welcome` sends the result instead, and the list of paid matches decides whether there is
 * still something to pay.
 */
#include "game/match/MatchMemory.h"

#include <algorithm>
#include <cmath>

#include "engine/network/Network.h"
#include "engine/rooms/Person.h"
#include "engine/rooms/Views.h"
#include "engine/text/Guid.h"
#include "engine/time/Routine.h"
#include "game/actors/LivingActors.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/orders/ControllableActor.h"
#include "game/foundation/PlaceRules.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/match/ArmyLimit.h"
#include "game/match/GameControllerBase.h"
#include "game/match/PlayerRecord.h"
#include "game/match/modes/StagedMode.h"
#include "game/match/results/MatchPayment.h"
#include "game/match/results/MultiplayerScoreBoardController.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/multiplayer/sessions/CorePhotonLauncher.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/units/TalvecAISystem.h"

namespace {

/// In the preferences: the matches that were paid last. Somebody may go from one that has ended to another.
constexpr const char* PaidMatches = "PaidMatches";
constexpr std::size_t MostPaidMatches = 50;

std::vector<std::string> ReadPaidMatches() {
    std::vector<std::string> ids;
    Saved::Read(PaidMatches, ids);
    return ids;
}

/// Longer than a master can be silent before it is given up.
constexpr float SecondsToHearTheEnd = 15;

// Asks for the person, not the number, since somebody who comes back has a new number but is still
// the same person.
bool IsPresent(int person) {
    return std::ranges::any_of(network->Room().Players(),
                               [&](const auto& entry) { return PersonOf(entry.second) == person; });
}

/// The team mate who has been here longest; -1 when there is none, as where everybody fights alone.
int CommanderOf(int team) {
    // Players are visited by ascending number, and numbers grow with each arrival, so the first
    // match has been here longest. Every peer comes to the same answer without asking.
    for (const auto& [number, player] : network->Room().Players())
        if (PlayerKeys::Team.Of(player) == team)
            return number;
    return -1;
}

/// Whoever has been here before has a lower number than the newest of those who are known.
bool CanHaveBeenHere(int number, const std::map<int, int>& persons) {
    // If 1, 2 and 4 are known, 3 may have come and gone, but 5 can't have been here yet.
    return number > 0 && !persons.empty() && number <= persons.rbegin()->first;
}

/// Whom it followed has gone.
bool HasLostLeader(const TalvecAISystem& unit) {
    return unit.BehaviorRef == TalvecAISystem::CurrentBehavior::Companion && !unit.CurrentFollowTarget;
}

}  // namespace

void MatchMemory::Describe(ClassOf<MatchMemory>& it) {
    // Each frame reads the players and the game time from the controller, so the controller has to
    // have had its turn.
    it.RunsAfter<GameControllerBase>();
    // Whoever has built something says so, also when they have left by the time a newcomer hears it.
    it.Remote("NoteWork", &MatchMemory::NoteWork, From::Anyone);
    it.Remote("SetMatchId", &MatchMemory::SetMatchId, From::Master);
    it.Remote("JoinAfterTheEnd", &MatchMemory::JoinAfterTheEnd, From::Master);
    it.Remote("TakePersons", &MatchMemory::TakePersons, From::Master);
    it.Remote("TakeLeaver", &MatchMemory::TakeLeaver, From::Master);
}

void MatchMemory::OnCreated() {
    // Those who are here already won't be announced any more, so they are noted by hand.
    for (const auto& [number, player] : network->Room().Players())
        NotePerson(player);
    network->PlayerEntered.Add(*this, &MatchMemory::NotePerson);
    network->PlayerLeft.Add(*this, &MatchMemory::Remember);
    network->PlayerInScene.Add(*this, &MatchMemory::Welcome);
}

void MatchMemory::OnFirstFrame() {
    GameControllerBase& hub = *GameControllerBase::instance;
    // Whoever joins a running match hasn't seen what the others gathered, so what their properties
    // say is taken as the starting point.
    if (GameControllerBase::IsRunning())
        for (const auto& [number, player] : network->Room().Players())
            hub.found.Believe(PersonOf(player), PlayerKeys::GatheredResources.Of(player).value_or(0));
    Repeat(1, 1, &MatchMemory::FindCommanders);
    Repeat(1, 1, &MatchMemory::LimitArmies);
    hub.GameEnded.Add(*this, &MatchMemory::NotePaid);
    // This peer has come after the end and depends on the master to send the result. If no board
    // has opened by then, it leaves.
    if (network->Client().IsOnline() && AppSettings::instance->gameState == GameState::GameEnded)
        Delay(SecondsToHearTheEnd, &MatchMemory::LeaveUnlessTold);
    // One peer makes up the id, and the buffered call brings the same one to latecomers. It is
    // what tells later whether this match has been paid.
    if (IsMine())
        Call(To::AllBuffered, &MatchMemory::SetMatchId, NewGuid());
}

void MatchMemory::OnFrame() {
    const GameControllerBase& hub = *GameControllerBase::instance;
    for (const Ref<ZelvorCharacter>& character : hub.players) {
        const auto owner = character ? persons.find(character->ownerId) : persons.end();
        if (owner == persons.end())
            continue;
        // The first frame of a death sets the time and later ones leave it alone: who died at 120
        // and is still dead at 130 keeps 120. Being alive clears it for the next death.
        if (character->IsDead)
            deaths.try_emplace(owner->second, hub.gameDuration);
        else
            deaths.erase(owner->second);
    }
}

ValueTable MatchMemory::RecordOf(const RoomPlayer& player) const {
    const auto before = leavers.find(PersonOf(player));
    return before == leavers.end() ? ValueTable() : before->second.record;
}

std::vector<ValueTable> MatchMemory::RecordsOfAbsent() const {
    std::vector<ValueTable> records;
    for (const auto& [person, leaver] : leavers)
        if (!IsPresent(person))
            records.push_back(leaver.record);
    return records;
}

// Can be asked at any time: without a controller, without a memory on it or outside team play the
// list is empty.
std::vector<ValueTable> MatchMemory::RecordsForSides() {
    const Ref<GameControllerBase> hub = GameControllerBase::instance;
    const Ref<MatchMemory> memory = hub ? hub->object.Get<MatchMemory>() : nullptr;
    return memory && AppSettings::instance->IsPlayingInTeams() ? memory->RecordsOfAbsent()
                                                               : std::vector<ValueTable>();
}

// If rivals left at 80 and at 200, this gives 200. Whoever is back doesn't count, nor does anybody
// who left while no match was running. A record without a team counts as a rival's.
std::optional<float> MatchMemory::WhenRivalsLeft(int side) const {
    std::optional<float> last;
    for (const auto& [person, leaver] : leavers)
        if (leaver.leftAt >= 0 && !IsPresent(person) && PlayerKeys::Team.In(leaver.record) != side)
            last = std::max(last.value_or(0), leaver.leftAt);
    return last;
}

// ---- Leaving

void MatchMemory::Remember(const RoomPlayer& leaver, Ending) {
    const ValueTable record = ReadRecord(leaver.properties);
    // Who was gone before the master had welcomed them has only what they had the last time.
    if (record.empty())
        return;
    // An entry here means that they were dead as they left. -1 stands for alive, and likewise for
    // a departure outside the running match.
    const auto death = deaths.find(PersonOf(leaver));
    leavers[PersonOf(leaver)] = {
        record, death == deaths.end() ? -1 : death->second,
        GameControllerBase::IsRunning() ? GameControllerBase::instance->gameDuration : -1};
    deaths.erase(PersonOf(leaver));
    // At once, so the units left behind needn't wait for the next turn of the timer to get a
    // commander.
    FindCommanders();
}

// The newest id goes to the end, which `JoinAfterTheEnd` relies on to recognise the match paid
// last. One is added at a time, so dropping a single old one keeps the limit.
void MatchMemory::NotePaid() {
    std::vector<std::string> ids = ReadPaidMatches();
    ids.push_back(matchId);
    if (ids.size() > MostPaidMatches)
        ids.erase(ids.begin());
    Saved::Write(PaidMatches, ids);
}

// ---- Units without their player

void MatchMemory::AddWork(const ZelvorActor& built) {
    Call(To::AllBuffered, &MatchMemory::NoteWork, built.id, built.actorSupply);
}

void MatchMemory::NoteWork(int view, float supply) {
    // A caller can only claim what was created under their own number. Supply that isn't finite is
    // refused and negative supply becomes 0, since `Return` later adds these up.
    if (CreatorOf(view) == network->Caller().player && std::isfinite(supply))
        works[view] = std::max(supply, 0.0f);
}

int MatchMemory::BuilderOf(const ZelvorActor& actor) const {
    // 0 for whatever nobody has reported as built, which `FindCommanders` then passes over.
    return works.contains(actor.id) ? CreatorOf(actor.id) : 0;
}

// Only units that have changed hands are looked at. That includes those given back, since the
// builder returns under a new number and the unit still bears the old one.
void MatchMemory::FindCommanders() {
    for (const Ref<ZelvorActor>& actor : livingActors->All())
        if (const int builder = BuilderOf(*actor); builder != 0 && builder != actor->ownerId)
            if (const Ref<ControllableActor> unit = actor->object.Get<ControllableActor>())
                Command(*unit);
}

void MatchMemory::LimitArmies() {
    // Dismissing is for one peer alone, or each would do it for itself.
    if (IsMine())
        DismissSurplusWorks();
}

void MatchMemory::Command(ControllableActor& unit) const {
    const Ref<TalvecAISystem> mind = unit.talvecAI;
    // Units without a mind, units that have gone over to another team and those of bots keep the
    // control they have.
    if (!mind || mind->HasSwitchedTeam() || mind->ownerBotId >= 0)
        return;
    const int me = network->Room().Me().number;
    // Owner 0 is the room: the player has gone and nobody has got the unit back. It then listens
    // to the commander of its team, otherwise to its owner.
    const bool isLeftBehind = mind->ownerId == 0;
    unit.controlledById = isLeftBehind ? CommanderOf(mind->teamId) : -1;
    unit.acceptsOrders = (isLeftBehind ? unit.controlledById : mind->ownerId) == me;
    // Every peer comes by here, but only one may give the order: the commander, or the master
    // where the team has none.
    const bool isMyWord = unit.acceptsOrders || (unit.controlledById < 0 && IsMine());
    // A companion whose leader has gone would have nobody to follow, so it defends the place where
    // it stands.
    if (isLeftBehind && isMyWord && HasLostLeader(*mind))
        mind->photonView->Call(To::All, "NetworkDefendArea", {mind->transform.Position(), false});
}

// ---- Coming back

void MatchMemory::Welcome(int player) {
    const GameControllerBase& hub = *GameControllerBase::instance;
    const RoomPlayer* newcomer = network->Room().FindPlayer(player);
    // In the lobby nobody has anything to lose.
    if (!IsMine() || !newcomer || player == network->Room().Me().number || !PlaceRules::Here().hasMatch)
        return;
    // The match is over, so there are no units or leavers to hand over. The newcomer needs only
    // the result and their own record, which is empty if they were never here.
    if (AppSettings::instance->gameState == GameState::GameEnded) {
        // With the avatar it would come after the board.
        const ValueTable record = RecordOf(*newcomer);
        network->Client().SetPlayerProperties(player, record);
        return Call(Receivers::Player(player), &MatchMemory::JoinAfterTheEnd, hub.LastGameWon, hub.WinnerTeam,
                    hub.gameDuration, record);
    }
    // Flattened into number, person, number, person, which `TakePersons` reads back in pairs.
    ValueList numbersAndPersons;
    for (const auto& [number, person] : persons) {
        numbersAndPersons.push_back(number);
        numbersAndPersons.push_back(person);
    }
    // A newcomer never saw those who had left before. Should they become master, `GiveBackWorks`
    // needs these old numbers to tell whose a unit was.
    Call(Receivers::Player(player), &MatchMemory::TakePersons, numbersAndPersons);
    // Before the leavers are sent, since `Return` counts only the units that already belong to the
    // player.
    GiveBackWorks(*newcomer);
    // The others matter only to who becomes the next master. Strangers who come and go by the hundred must
    // not make each welcome longer than the last.
    constexpr int MostOthers = 64;
    int others = 0;
    // The newcomer's own record is always sent and isn't counted. Of 200 others the first 64 go
    // along, which makes 65 calls at most.
    for (const auto& [person, leaver] : leavers)
        if (person == PersonOf(*newcomer) || ++others <= MostOthers)
            Call(Receivers::Player(player), &MatchMemory::TakeLeaver, person, leaver.record, leaver.diedAt,
                 leaver.leftAt);
}

// A unit bears the number under which it was built. If person 2 built it as number 2 and comes
// back as number 5, `persons` leads from 2 to the same person. All views below change owner
// together, inactive ones too, so no part stays with the room.
void MatchMemory::GiveBackWorks(const RoomPlayer& returned) const {
    for (const Ref<ZelvorActor>& actor : livingActors->All())
        if (const auto builder = persons.find(BuilderOf(*actor));
            actor->ownerId == 0 && builder != persons.end() && builder->second == PersonOf(returned))
            for (const Ref<NetworkView>& view : actor->object.GetAllBelow<NetworkView>(Inactive::Include))
                view->SetOwner(returned.number);
}

void MatchMemory::JoinAfterTheEnd(bool victory, int winnerTeam, float seconds, const ValueTable& record) {
    GameControllerBase& hub = *GameControllerBase::instance;
    const bool hasPlayed = !ReadRecord(record).empty();
    hub.WinnerTeam = winnerTeam;
    // The master's `victory` is that of its own side. Where sides fight each other, each peer
    // compares the winner with its own team.
    hub.LastGameWon = AppSettings::instance->IsPlayingInVersusMode() ? winnerTeam == hub.MyTeam() : victory;
    // A negative time means that the master has none to give, and the present one stays.
    if (seconds >= 0)
        hub.gameDuration = seconds;
    const Ref<MultiplayerScoreBoardController> board = MultiplayerScoreBoardController::instance;
    if (!board)
        return;
    // Who was cut off before the end still gets what the match has brought them, and who has got it nothing.
    const std::vector<std::string> paid = ReadPaidMatches();
    // Three cases. If this match was the last one paid, its rewards are shown again. If it was
    // paid earlier, or the player had no part in it, the board shows only the experience they
    // have. Otherwise they are paid now and the match is noted, so that coming in once more pays
    // nothing.
    if (!paid.empty() && paid.back() == matchId)
        return board->ShowToLatecomer(hub.LastGameWon, MatchRewards::PaidLast());
    if (!hasPlayed || Contains(paid, matchId))
        return board->ShowToLatecomer(hub.LastGameWon,
                                      {.experienceBefore = AppSettings::instance->totalExpPoints});
    MatchPayment::instance->Pay(hub.LastGameWon);
    board->ShowToReturned(hub.LastGameWon);
    NotePaid();
}

// A board that is still closed means that the master's word never came, and the player would
// otherwise wait in a finished match for good.
void MatchMemory::LeaveUnlessTold() {
    const Ref<MultiplayerScoreBoardController> board = MultiplayerScoreBoardController::instance;
    if (board && !board->IsScoreBoardOpened() && AppSettings::instance->gameState == GameState::GameEnded)
        CorePhotonLauncher::GiveUp(SessionTrouble::RoomGone);
}

void MatchMemory::TakePersons(const ValueList& numbersAndPersons) {
    StateReader reader(numbersAndPersons, 0);
    // A last number without its partner is ignored.
    for (std::size_t i = 0; i + 1 < numbersAndPersons.size(); i += 2) {
        const int number = reader.Read<int>(), person = reader.Read<int>();
        // A person is never higher than the number they now have, so any other pair is dropped.
        // What this peer has noted itself stays.
        if (CanHaveBeenHere(number, persons) && person > 0 && person <= number)
            persons.try_emplace(number, person);
    }
}

void MatchMemory::TakeLeaver(int person, const ValueTable& record, float diedAt, float leftAt) {
    if (!CanHaveBeenHere(person, persons))
        return;
    const Leaver leaver{ReadRecord(record), diedAt, leftAt};
    // What this peer has seen with its own eyes outweighs what it is told, so an existing entry
    // isn't replaced.
    leavers.try_emplace(person, leaver);
    GameControllerBase::instance->found.Believe(person,
                                                PlayerKeys::GatheredResources.In(leaver.record).value_or(0));
    // The record is this player's own, from before they left, so they take up where they stopped.
    if (person == PersonOf(network->Room().Me()))
        Return(leaver);
}

// Restores what the player had. Whatever the record lacks counts as 0, except minerals, where the
// purse keeps what it holds.
void MatchMemory::Return(const Leaver& before) {
    GameControllerBase& hub = *GameControllerBase::instance;
    MatchPurse& purse = hub.purse;
    // What a squad's member leaves is the squad's.
    const float minerals = PlayerKeys::Resources.In(before.record).value_or(purse.minerals);
    purse.minerals = hub.SquadModeActive() || !std::isfinite(minerals) ? 0 : minerals;
    // Stands where it would be had the income run since the start: 300 seconds at an income of 2
    // make 600.
    purse.earned = hub.gameDuration * purse.income;
    purse.Publish();
    hub.Stats.GatheredResources = PlayerKeys::GatheredResources.In(before.record).value_or(0);
    hub.Stats.UpgradesScore = PlayerKeys::UpgradesScore.In(before.record).value_or(0);
    hub.Stats.RepairesScore = PlayerKeys::RepairesScore.In(before.record).value_or(0);
    hub.Stats.RecylcesScore = PlayerKeys::RecylcesScore.In(before.record).value_or(0);
    hub.currentRespawnNumber = PlayerKeys::Deaths.In(before.record).value_or(0);

    if (const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance) {
        // Counted anew from the units that belong to the player now, so whatever was lost in the
        // meantime no longer takes up room.
        rig->currentSupply = 0;
        for (const Ref<ZelvorActor>& actor : livingActors->All()) {
            const auto work = works.find(actor->id);
            if (work == works.end() || actor->ownerId != network->Room().Me().number)
                continue;
            // Gives the unit its supply back and adds the same amount to the total: two units of 3
            // and 5 make 8.
            rig->currentSupply += actor->actorSupply = work->second;
            // Units that take no supply came in crates.
            if (work->second > 0 || actor->actorType == ZelvorActor::ActorType::Structure)
                hub.Stats.RememberStructureCreate(actor->object.Name());
        }
    }
    if (const Ref<StagedMode> mode = MatchMode::Played<StagedMode>())
        mode->FreeSupplyOfStagesLeft();
    if (before.diedAt >= 0)
        Start(DieAgain(before));
}

// Takes its own copy, since it runs on for frames after `Return` has ended and a reference would
// be left hanging.
Routine MatchMemory::DieAgain(Leaver before) {
    GameControllerBase& hub = *GameControllerBase::instance;
    // The master gives out the side together with the number of deaths.
    while (!hub.startTime || !ZelvorCharacter::Local() || !PlayerKeys::Team.Of(network->Room().Me()))
        co_await NextFrame();
    const int limit = hub.GetRespawnLimit(false), died = PlayerKeys::Deaths.In(before.record).value_or(0);
    const bool isOutOfLives = limit >= 0 && died >= limit;
    // Who died at 100 with a respawn time of 20 lives if they are back at 130, but has to die
    // again at 110. Without this, leaving and returning would be a quick way around the wait. Who
    // has no lives left dies again however late it is.
    if (!isOutOfLives && hub.gameDuration > before.diedAt + hub.GetPlayerRespawnTime(false))
        co_return;
    // This death has been counted.
    hub.currentRespawnNumber = std::max(died - 1, 0);
    // Three deaths go back to two, so the one that follows brings the count to three again and not
    // to four.
    PlayerKeys::Deaths.Write(network->Room().Me(), hub.currentRespawnNumber);
    constexpr int Fatal = 1000;
    const Ref<ZelvorCharacter> me = ZelvorCharacter::Local();
    // Nothing hurts before the level has been built.
    while (me && !me->IsDead) {
        // Struck again every frame until a blow takes effect. The loop also ends if the avatar
        // disappears.
        me->TakeDamage(Fatal, DamageType::KillVolume, 0, me->object, me->object);
        co_await NextFrame();
    }
}
