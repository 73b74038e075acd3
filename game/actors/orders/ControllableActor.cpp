/*
 * Lets a player's pointer pick out units and structures, and decides on which peer they take
 * orders. RefreshCommand derives acceptsOrders from the template's setting, the side and the
 * leading player, and has to run again when side or leader change. Hovering and selecting share
 * the health bar. Repairs go to all peers, each of which checks them against its own copy, while
 * recycling is left to the owner. Voice lines are drawn through a table that all units of a game
 * share, so that a group answers with one line.
 */
#include "game/actors/orders/ControllableActor.h"

#include <algorithm>
#include <map>

#include "engine/effects/Particles.h"
#include "engine/network/Network.h"
#include "engine/sound/SoundSource.h"
#include "game/actors/MayCaller.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/orders/ControllableAbility.h"
#include "game/actors/visuals/ActorVisualStatus.h"
#include "game/foundation/PlaceRules.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/sound/Speech.h"
#include "game/foundation/tables/StructuresConfiguration.h"
#include "game/foundation/utilities/CoreUtils.h"
#include "game/foundation/utilities/Dice.h"
#include "game/interaction/VRInteractor.h"
#include "game/match/GameControllerBase.h"
#include "game/units/TalvecAIEventsManager.h"
#include "game/weapons/AskPlayer.h"

namespace {

struct SharedLine {
    double time = 0;
    int index = 0;
};

/// What the units of each group have said last.
PerGame<std::map<std::string, SharedLine>> sharedLines;
/// Shows where the last order points; all units share it.
PerGame<Ref<SceneObject>> destinationMarker;

}  // namespace

void ControllableActor::Describe(ClassOf<ControllableActor>& it) {
    it.Field("acceptsOrders", &ControllableActor::acceptsOrders);
    it.Field("recyclable", &ControllableActor::recyclable);
    it.Field("reparable", &ControllableActor::reparable);
    it.Field("moveTimer", &ControllableActor::moveTimer);
    it.Field("controlledById", &ControllableActor::controlledById);
    it.Field("controlledBy", &ControllableActor::controlledBy);
    it.Field("speaks", &ControllableActor::speaks);
    it.Field("selectedAudioClips", &ControllableActor::selectedAudioClips);
    it.Field("confirmedAudioClips", &ControllableActor::confirmedAudioClips);
    it.Field("selectedAudio", &ControllableActor::selectedAudio);
    it.Field("confirmedAudio", &ControllableActor::confirmedAudio);
    it.Field("soundGroup", &ControllableActor::soundGroup);

    // A unit that has changed sides is commanded by another player than its owner: `ObeysCaller`.
    it.Remote("NetworkMove", &ControllableActor::NetworkMove, From::Anyone);
    it.Remote("NetworkSetDestination", &ControllableActor::NetworkSetDestination, From::Anyone);
    it.Remote("NetworkAttackEnemy", &ControllableActor::NetworkAttackEnemy, From::Anyone);
    it.Remote("NetworkDefendArea", &ControllableActor::NetworkDefendArea, From::Anyone);
    it.Remote("NetworkFollowMe", &ControllableActor::NetworkFollowMe, From::Anyone);
    it.Remote("NetworkSetWaypoints", &ControllableActor::NetworkSetWaypoints, From::Anyone);
    it.Remote("NetworkClearWaypoints", &ControllableActor::NetworkClearWaypoints, From::Anyone);
    it.Remote("NetworkBarrageMode", &ControllableActor::NetworkBarrageMode, From::Anyone);
    it.Remote("NetworkStopBarrageMode", &ControllableActor::NetworkStopBarrageMode, From::Anyone);
    it.Remote("NetworkUseSpecialAbility", &ControllableActor::NetworkUseSpecialAbility, From::Anyone);
    it.Remote("AddHP", &ControllableActor::AddHP, From::Anyone);
    it.Remote("NetworkRunningOrder", &ControllableActor::NetworkRunningOrder, From::Owner);
}

void ControllableActor::OnCreated() {
    talvecAI = object.Get<TalvecAISystem>();
    talvecEvents = object.Get<TalvecAIEventsManager>();
    visualStatus = object.Get<ActorVisualStatus>();
    specialAbility = object.Get<ControllableAbility>();
    movingTime = moveTimer;
}

// A named commander outranks the network owner: with controlledById 2, player 2's peer leads the
// unit even if player 1 owns it. A negative id, the state without a commander, leaves it to the
// owner.
bool ControllableActor::IsLedHere() const {
    return controlledById >= 0 ? controlledById == network->Room().Me().number : IsMine();
}

// An object without a TalvecAISystem counts as a player's, so only the other two conditions
// decide.
void ControllableActor::RefreshCommand() {
    // Those of a bot are the room's, and so the master's; they aren't for its player to command.
    const bool isPlayers =
        !talvecAI || (talvecAI->ownerBotId < 0 && talvecAI->teamId != TalvecAISystem::AlienTeam);
    acceptsOrders = isObedient && isPlayers && IsLedHere();
}

void ControllableActor::OnFirstFrame() {
    constexpr float SecondsUntilItGuards = 1;
    // Saves the template's setting before RefreshCommand overwrites acceptsOrders with the present
    // answer. Without it, a unit first led elsewhere could not be commanded here after a handover.
    isObedient = acceptsOrders && !isDeadCharacter;
    RefreshCommand();
    if (!isObedient || !talvecAI)
        return;
    talvecAI->ReachedDestinationEvent.Add(*this, &ControllableActor::ReachedDestination);
    talvecAI->NewcomerArrived.Add(*this, &ControllableActor::Welcome);

    if (IsLedHere() && !hasHadOrder && PlaceRules::Here().newUnitsGuard &&
        talvecAI->teamId != TalvecAISystem::AlienTeam)
        Delay(SecondsUntilItGuards, &ControllableActor::InitialDefendArea);
}

// Changes this peer only and sends nothing. On a unit that already takes orders, acceptsOrders
// stays as it was until RefreshCommand runs.
void ControllableActor::HandTo(ZelvorActor& unit, int player) {
    const Ref<ControllableActor> known = unit.object.Get<ControllableActor>();
    ControllableActor& orders = known ? *known : *unit.object.Add<ControllableActor>();
    orders.controlledById = player;
    orders.controlledBy = AskPlayer::CharacterOf(player);
}

// ---- The pointer

void ControllableActor::Hover(Ref<VRInteractor> interactor) {
    if (!visualStatus || !visualStatus->healthBarObject)
        return;
    BeginHover(interactor);
    ShowBar(true);
}

void ControllableActor::BeginHover(Ref<VRInteractor> interactor) {
    constexpr int PulseFrames = 15;
    // One pulse for each hover: further calls find isHover set until HoverOff clears it.
    if (!std::exchange(isHover, true) && interactor)
        interactor->TriggerHapticPulse(PulseFrames);
}

void ControllableActor::HoverOff() {
    isHover = false;
    ShowBar(selected);
}

void ControllableActor::Select() {
    if (std::exchange(selected, true))
        return;
    PlaySelected(speaks);
    ShowBar(true);
    if (visualStatus)
        visualStatus->HighLightSelected();
}

void ControllableActor::UnSelect() {
    selected = false;
    ShowBar(false);
}

void ControllableActor::ShowBar(bool show) {
    if (visualStatus)
        visualStatus->ShowHealthBar(show);
}

void ControllableActor::ShowClick(Vector3 point) {
    // Null until the first order is shown; then one marker is created, and afterwards moved with
    // its particles started again.
    Ref<SceneObject>& marker = *destinationMarker;
    if (!marker) {
        marker = network->Create("DestinationSFX", point, Quaternion::Identity);
        return;
    }
    marker->transform.SetPosition(point);
    for (const Ref<Particles>& particles : marker->GetAllBelow<Particles>())
        particles->Play();
}

// ---- Repair and recycling

void ControllableActor::ShowMaterializing() {
    network->Create("MaterializeSFX", transform.Position(), transform.Rotation());
}

// The number is the health to reach, not the amount to add.
void ControllableActor::AddHPBase(float health, bool showEffect) {
    if (showEffect)
        ShowMaterializing();
    Call(To::All, &ControllableActor::AddHP, health);
}

// Each peer judges for itself. With 300 of 500 left, 250 does nothing, 400 gives 400, and 700
// gives 500. The lower bound of 1 turns away zero and negative values.
void ControllableActor::AddHP(float health) {
    const Ref<ZelvorActor> actor = object.Get<ZelvorActor>();
    // A repair never takes away what somebody else has mended meanwhile.
    if (visualStatus && !actor->IsDead && health >= float(std::max(actor->CurrentHealth, 1)) &&
        MayCaller::Help(*actor))
        visualStatus->SetHealth(std::min(health, static_cast<float>(actor->StartingHealth)));
}

void ControllableActor::Recycle(bool showEffect) {
    // The recorded owner counts here, not the commander from controlledById, so a player who
    // merely leads the unit can't recycle it.
    if (object.Get<ZelvorActor>()->ownerId != network->Room().Me().number)
        return;
    if (showEffect)
        ShowMaterializing();
    network->Destroy(object);
}

float ControllableActor::CalculateRepairCost() const {
    const ZelvorActor& actor = *object.Get<ZelvorActor>();
    float cost =
        AppSettings::instance->repairCost * static_cast<float>(actor.StartingHealth - actor.CurrentHealth);
    // Capped at what the player has: 100 missing points at a repairCost of 0.5 cost 50, or 30 if
    // just 30 are available. Health above the maximum would give a negative price, hence the floor
    // of 0.
    if (GameControllerBase::instance)
        cost = std::min(cost, GameControllerBase::instance->availableResources());
    return std::max(cost, 0.0f);
}

float ControllableActor::CalculateRecycleValue() const {
    const std::string& name = object.Get<ZelvorActor>()->actorName;
    int cost = 0;
    // An unlisted name leaves the cost at 0; of several equal names the last row counts. Damage
    // doesn't lower the value.
    for (const StructureData& row : AppSettings::instance->structuresConfig.structures)
        if (row.name == name)
            cost = row.cost;
    return static_cast<float>(cost) * AppSettings::instance->recycleRatio;
}

// ---- Voices

void ControllableActor::PlaySound(const Sound& clip) {
    constexpr float LongestPause = 0.2f;
    // A random pause of up to 0.2 seconds keeps units that answer together from starting at the
    // same instant.
    if (const Ref<SoundSource> source = object.Get<SoundSource>())
        speech->Answer(*source, clip, dice->Float(0, LongestPause));
}

void ControllableActor::PlaySelected(bool isHeard) {
    // The index is drawn even if nobody hears it, so a silent unit may set the group's line too.
    const Sound& line = selectedAudioClips.empty()
                            ? selectedAudio
                            : selectedAudioClips.at(static_cast<std::size_t>(GetNewIndexSelected()));
    if (isHeard)
        PlaySound(line);
}

void ControllableActor::PlayConfirmed() {
    if (speaks)
        PlaySound(confirmedAudioClips.empty()
                      ? confirmedAudio
                      : confirmedAudioClips.at(static_cast<std::size_t>(GetNewIndexConfirmed())));
}

int ControllableActor::GetNewIndexSelected() {
    return lastSelected.Draw(soundGroup + " selected", selectedAudioClips.size());
}

int ControllableActor::GetNewIndexConfirmed() {
    return lastConfirmed.Draw(soundGroup + " confirmed", confirmedAudioClips.size());
}

int ControllableActor::LastLine::Draw(const std::string& rotation, std::size_t count) {
    constexpr double SecondsTogether = 1;
    const int lines = std::max(static_cast<int>(count), 1);
    const double now = Game::Current()->clock.Now();
    SharedLine& shared = sharedLines->try_emplace(rotation, SharedLine{now, 0}).first->second;
    // Whoever drew may have more clips than this unit: index 4 becomes 1 with three lines.
    if (now - shared.time < SecondsTogether)
        return shared.index % lines;

    int drawn = dice->Int(0, lines);
    // Counts this unit's equal draws in a row. After a 2, another 2 is kept with repeats at 1; a
    // third raises it to 2 and is swapped for a different line.
    repeats = drawn == index ? repeats + 1 : 0;
    if (repeats > 1) {
        drawn = CoreUtils::GetRandomExcluding(drawn, 0, lines);
        repeats = 0;
    }
    index = drawn;
    shared = {now, drawn};
    return drawn;
}
