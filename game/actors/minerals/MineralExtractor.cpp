/*
 * Once a second, while waves run, the master takes minerals from a nearby deposit and sends all
 * peers the amount and the new total. Each peer finds the deposit and keeps the tick for itself;
 * active gates the ticking and the display. An empty deposit is replaced by the next in reach,
 * until none is left.
 */
#include "game/actors/minerals/MineralExtractor.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/network/Network.h"
#include "engine/panels/Text.h"
#include "game/actors/AskMatch.h"
#include "game/actors/ZelvorStructure.h"
#include "game/actors/minerals/MineralSource.h"
#include "game/foundation/language/LocalizationManager.h"

void MineralExtractor::Describe(ClassOf<MineralExtractor>& it) {
    it.Field("extractionSpeed", &MineralExtractor::extractionSpeed);
    it.Field("extractionRadius", &MineralExtractor::extractionRadius);
    it.Field("miningIndicator", &MineralExtractor::miningIndicator);
    it.Field("txtMinerals", &MineralExtractor::txtMinerals);
    it.Remote("NetworkDeliverMinerals", &MineralExtractor::NetworkDeliverMinerals, From::Master);
}

void MineralExtractor::OnCreated() {
    structure = object.Get<ZelvorStructure>();
    structure->StructureActiveEvent.Add(*this, &MineralExtractor::ActivateExtractor);
    structure->DeathEvent.Add(*this, [this] { SetMiningState(false); });
    network->PlayerInScene.Add(*this, &MineralExtractor::TellNewcomer);
}

void MineralExtractor::OnFirstFrame() {
    // One that a scene has put there has never been switched on.
    if (structure->structureActive)
        ActivateExtractor();
}

void MineralExtractor::ActivateExtractor() {
    // With none in reach mining ends, and OnFrame no longer searches; it takes another call to
    // start again.
    source = MineralSource::Near(transform.Position(), extractionRadius);
    SetMiningState(source && !structure->IsDead);
}

void MineralExtractor::OnFrame() {
    if (!active || (counter -= FrameTime()) > 0)
        return;
    // Adding keeps the overshoot: a counter of -0.02 becomes 0.98, so long frames don't slow the
    // rate.
    counter += 1;
    // May switch active off, which is why it is asked again before ExtractMinerals uses source.
    if (!source || source->currentResources <= 0)
        ActivateExtractor();
    if (!AskMatch::HaveWavesBegun())
        ShowWork();
    else if (active && network->Room().IsMaster())
        ExtractMinerals();
}

void MineralExtractor::ExtractMinerals() {
    // A master that doesn't own the deposit takes nothing. The total goes along, so that peers
    // replace theirs and don't add up.
    const int taken = source->IsMine() ? source->ExtractResources(extractionSpeed) : 0;
    Call(To::All, &MineralExtractor::NetworkDeliverMinerals, taken, mineralsExtracted + taken);
}

void MineralExtractor::NetworkDeliverMinerals(int taken, int inAll) {
    constexpr int MostExtracted = 1'000'000'000;
    mineralsExtracted = std::clamp(inAll, 0, MostExtracted);
    // A newcomer's briefing comes with 0 taken, which sets the total without paying the owner
    // again.
    if (taken > 0)
        AskMatch::Deliver(std::min(taken, extractionSpeed), *structure);
    ShowWork();
}

void MineralExtractor::TellNewcomer(int player) {
    if (network->Room().IsMaster() && mineralsExtracted > 0)
        Call(Receivers::Player(player), &MineralExtractor::NetworkDeliverMinerals, 0, mineralsExtracted);
}

void MineralExtractor::SetMiningState(bool mining) {
    active = mining;
    miningIndicator->SetActive(mining);
    ShowWork();
}

void MineralExtractor::ShowWork() const {
    const bool rests = !AskMatch::HaveWavesBegun();
    if (const Ref<Animator> drill = object.GetBelow<Animator>())
        drill->speed = active && !rests ? 1 : 0;
    if (txtMinerals)
        txtMinerals->SetText(active ? LocalizationManager::GetText(rests ? "WorkPaused" : "Extracting...") +
                                          std::to_string(mineralsExtracted)
                                    : LocalizationManager::GetText("Depleted"));
}
