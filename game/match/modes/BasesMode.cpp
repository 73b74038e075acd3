/*
 * Keeps the table of which team holds which gate, and lets a side win by holding them all. A peer
 * asks through `BaseOn`; the master checks the request in `AskForBase`, writes it with `SetOwner`
 * and publishes. `Progress` and `TakeProgress` pack and unpack owners and countdown, and `Refresh`
 * brings the gates in line once the table differs from what it last showed. `Rule` runs the
 * countdown. One index serves both `stages` and `owners`, so `DropMissingGates` has to run before
 * they are used together.
 */
#include "game/match/modes/BasesMode.h"

#include <algorithm>

#include "engine/network/Network.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/ZelvorStructure.h"
#include "game/actors/structures/WarpExtractorController.h"
#include "game/actors/visuals/ActorVisualStatus.h"
#include "game/foundation/language/Filled.h"
#include "game/match/GameControllerBase.h"
#include "game/match/modes/objects/BaseActivator.h"
#include "game/match/modes/objects/GateTeamVisualizer.h"

namespace {

/// The team of that player, if they live and stand at the gate.
std::optional<int> TeamOfCapturer(int player, const ZelvorStructure& gate) {
    // The button is at the gate's foot, and the master sees the player a moment late.
    constexpr float Reach = 12;
    // Bots are passed over, so one with the same `ownerId` can't stand in for its player.
    for (const Ref<ZelvorCharacter>& character : GameControllerBase::instance->players)
        if (character && !character->isBot && character->ownerId == player && !character->IsDead &&
            Distance(character->transform.Position(), gate.transform.Position()) < Reach)
            return character->teamId;
    return {};
}

void SwitchOff(ZelvorStructure& gate) {
    gate.IsDead = true;
    gate.CurrentHealth = 0;
    gate.object.Get<ActorVisualStatus>()->SetVisualState(ActorVisualStatus::VisualState::Dead);
}

}  // namespace

void BasesMode::Describe(ClassOf<BasesMode>& it) {
    it.Inherits<MatchMode>();
    it.Event("basesUpdated", &BasesMode::basesUpdated);
    // Open to every peer, so `AskForBase` has to check sender, place and index itself.
    it.Remote("AskForBase", &BasesMode::AskForBase, From::Anyone);
    it.Remote("TakePrize", &BasesMode::TakePrize, From::Master);
}

int BasesMode::OwnerOf(int gate) const {
    return gate >= 0 && gate < std::ssize(owners) ? owners[gate] : ZelvorActor::NoTeam;
}

int BasesMode::CountOf(int team) const {
    return static_cast<int>(std::ranges::count(owners, team));
}

// Compares all with the first gate: owners 1, 1, 1 give true, and 1, 1, 0 give false, as 2 isn't
// 3. Without gates `OwnerOf(0)` is `NoTeam`, which keeps 0 == 0 from counting as a victory.
bool BasesMode::allBasesOn() const {
    return OwnerOf(0) != ZelvorActor::NoTeam && CountOf(OwnerOf(0)) == std::ssize(owners);
}

ZelvorStructure& BasesMode::GateAt(int index) const {
    return *stages.at(index)->mainBase->Get<ZelvorStructure>();
}

// Empty also while the match isn't running, as the loop then never begins. A contested gate
// doesn't lower `least`, so with own gates at 30 and 50 and the nearer one contested, the one at
// 50 is chosen.
Ref<SceneObject> BasesMode::GetRespawnTransform(int team, const SceneObject& character) const {
    Ref<SceneObject> nearest;
    float least = INFINITY;
    for (int index = 0; index < std::ssize(owners) && GameControllerBase::IsRunning(); ++index) {
        const Transform& gate = GateAt(index).transform;
        const float distance = Distance(gate.Position(), character.transform.Position());
        if (owners[index] == team && distance < least && !IsGateContested(gate, team)) {
            least = distance;
            nearest = PlaceBefore(*stages[index]->mainBase);
        }
    }
    return nearest;
}

// ---- On every peer

bool BasesMode::CanBePlayed() const {
    return std::ranges::any_of(stages, [](const Ref<StageConfig>& stage) {
        return stage && stage->mainBase && stage->mainBase->Get<ZelvorStructure>();
    });
}

// Stages behind a dropped one move down an index. Only entries added to `owners` start without a
// team, so a further call with nothing to drop changes nothing.
void BasesMode::DropMissingGates() {
    std::erase_if(stages, [](const Ref<StageConfig>& stage) {
        return !stage || !stage->mainBase || !stage->mainBase->Get<ZelvorStructure>();
    });
    owners.resize(stages.size(), ZelvorActor::NoTeam);
}

void BasesMode::Begin() {
    DropMissingGates();
    allBasesOnTimer = static_cast<float>(GetAllBasesTimer());
    for (const Ref<StageConfig>& stage : stages) {
        // The foot keeps players out while the gate is dark, when shots must reach the nest in it.
        for (const char* name : {"DominationPush", "TargetGateUI", "Foot"})
            if (const Ref<SceneObject> part = stage->mainBase->FindChild(name))
                part->SetActive(true);
        // The marker takes its place.
        if (const Ref<SceneObject> label = stage->mainBase->FindChild("Label"))
            label->FindChild("Panel")->SetActive(false);
    }
}

// `TakeProgress` reads in this same order: owners first, then seconds.
ValueList BasesMode::Progress() const {
    return {owners, WriteSeconds(allBasesOnTimer)};
}

// Stages are sorted out first, so that the size check counts the gates of this peer. Both checks
// come before the assignment: a table of 4 for 5 gates throws and leaves `owners` as it was.
void BasesMode::TakeProgress(StateReader& progress) {
    DropMissingGates();
    const auto theirs = progress.Read<std::vector<int>>();
    const auto isOwner = [this](int team) { return team == ZelvorActor::NoTeam || IsSide(team); };
    if (theirs.size() != owners.size() || !std::ranges::all_of(theirs, isOwner))
        throw std::runtime_error("The master's owners don't fit the gates of this level");
    owners = theirs;
    allBasesOnTimer = ReadSeconds(progress);
}

void BasesMode::Refresh() {
    if (shownOwners == owners)
        return;
    DropMissingGates();
    // Copied only after missing gates are dropped, since that may change the size of `owners`, and
    // the next comparison would differ again.
    shownOwners = owners;
    for (int gate = 0; gate < std::ssize(owners); ++gate)
        ShowOwner(gate);
    // Comes after the loop, so listeners find all gates with their new teams.
    basesUpdated.Raise();
}

// Only darkens a gate without an owner. A captured one isn't revived here but by the master in
// `AskForBase`.
void BasesMode::ShowOwner(int index) const {
    ZelvorStructure& gate = GateAt(index);
    gate.teamId = owners[index];
    if (gate.teamId == ZelvorActor::NoTeam)
        SwitchOff(gate);
    if (const Ref<WarpExtractorController> extractor = gate.object.Get<WarpExtractorController>())
        extractor->baseIndex = index;
    if (const auto marker = gate.object.GetBelow<GateTeamVisualizer>(Inactive::Include))
        marker->thisGateIndex = index;
}

void BasesMode::ShowBaseAlert(const std::string& text) {
    using Alert = GameControllerBase::Alert;
    std::vector<Alert>& alerts = GameControllerBase::instance->activeAlerts;
    std::erase_if(alerts, [](const Alert& alert) { return alert.type == Alert::AlertType::Base; });
    alerts.push_back({Alert::AlertType::Base, text});
}

std::optional<MatchMode::Errand> BasesMode::Elsewhere() const {
    for (int gate = 0; gate < std::ssize(stages); ++gate)
        // One that has just been taken out of the level is still among the stages.
        if (const Ref<SceneObject> base = stages[gate]->mainBase)
            if (const auto button = base->GetBelow<BaseActivator>(); button && button->IsAtHand())
                return Errand{button->transform.Position(),
                              Filled("PressToCapture", GateTeamVisualizer::LetterOf(gate)), true};
    return {};
}

// Sends the stage's index, found by the identity of the object. For a structure that is no stage's
// base, nothing is sent.
void BasesMode::BaseOn(const ZelvorStructure& base, int teamId) {
    for (int gate = 0; gate < std::ssize(stages); ++gate)
        if (stages[gate]->mainBase.Get() == &base.object)
            return Call(To::Master, &BasesMode::AskForBase, gate, teamId);
}

// ---- As the master

void BasesMode::AskForBase(int index, int team) {
    // A request may arrive when the match is over, or with an index that `GateAt` would answer
    // with an exception.
    if (!IsPlayed() || !Decides() || !GameControllerBase::IsRunning() || !IsStage(index))
        return;
    ZelvorStructure& gate = GateAt(index);
    const Sender asker = network->Caller();
    // A named team counts only from the master. If another peer sends 1, it is replaced by the
    // team of that player's character at the gate; the same happens when the master sends -1.
    const bool isForBot = team >= 0 && asker.isMaster;
    if (!isForBot)
        team = TeamOfCapturer(asker.player, gate).value_or(ZelvorActor::NoTeam);
    // A dead gate of one's own passes, to be revived; a living one has nothing to gain.
    if (!IsSide(team) || (owners[index] == team && !gate.IsDead))
        return;
    // Has to be noted before `SetOwner`, after which the owner always equals `team`.
    const bool changesHands = owners[index] != team;
    if (changesHands)
        SetOwner(index, team);
    gate.AddHPBase(static_cast<float>(gate.StartingHealth));
    gate.ReviveStructure();
    // Reviving one's own gate ends here: the countdown goes on, and there is neither an
    // announcement nor a prize.
    if (!changesHands)
        return;
    TellCapture(index, team);
    if (!isForBot)
        Call(Receivers::Player(asker.player), &BasesMode::TakePrize);
}

// Resets the countdown even if the capture doesn't break a full set, so it is at full length
// whenever the last gate falls to a side.
void BasesMode::SetOwner(int gate, int team) {
    owners[gate] = team;
    allBasesOnTimer = static_cast<float>(GetAllBasesTimer());
    Publish();
}

void BasesMode::Rule() {
    // Only its button captures a gate, not a repair.
    for (int index = 0; index < std::ssize(owners); ++index)
        if (ZelvorStructure& gate = GateAt(index); owners[index] == ZelvorActor::NoTeam && !gate.IsDead) {
            SwitchOff(gate);
            gate.ShareState();
        }
    // The timer is only reached while one side has all gates; otherwise it stands still.
    if (allBasesOn() && (allBasesOnTimer -= FrameTime()) <= 0)
        WinWithAllBases(OwnerOf(0));
}
