/*
 * Keeps an amount of minerals equal on all peers: the owner announces each withdrawal, and the
 * peers subtract it from their own copy. Newcomers get the amount and the maximum in one message.
 * Each change ends in ShowAmount, which picks one of three looks.
 */
#include "game/actors/minerals/MineralSource.h"

#include <algorithm>
#include <limits>

#include "engine/network/Network.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"

void MineralSource::Describe(ClassOf<MineralSource>& it) {
    it.Field("mineralsFull", &MineralSource::mineralsFull);
    it.Field("mineralsHalf", &MineralSource::mineralsHalf);
    it.Field("mineralsEmpty", &MineralSource::mineralsEmpty);
    it.Field("currentResources", &MineralSource::currentResources);
    it.Remote("NetworkExtractMinerals", &MineralSource::NetworkExtractMinerals, From::Owner);
    it.Remote("NetworkSetMinerals", &MineralSource::NetworkSetMinerals, From::Owner);
}

void MineralSource::OnFirstFrame() {
    maxResources = currentResources;
    network->PlayerInScene.Add(*this, &MineralSource::TellNewcomer);
    ShowAmount();
}

// The sphere finds colliders, but the distance counts from the deposit's own position, so a wide
// one may be chosen from beyond the radius. On a tie the first one found stays.
Ref<MineralSource> MineralSource::Near(Vector3 place, float radius) {
    Ref<MineralSource> nearest;
    float least = std::numeric_limits<float>::max();
    for (const Ref<Collider>& collider : physics->InSphere(place, radius, LayersNamed({"Minerals"})))
        if (const auto source = collider->object.GetAbove<MineralSource>();
            source && source->currentResources > 0)
            if (const float distance = Distance(source->transform.Position(), place); distance < least) {
                least = distance;
                nearest = source;
            }
    return nearest;
}

int MineralSource::ExtractResources(int wanted) {
    // With 2 left and 3 wanted this is 2; a negative wish gives 0.
    const int taken = std::max(std::min(wanted, currentResources), 0);
    if (taken > 0 && IsMine())
        Call(To::All, &MineralSource::NetworkExtractMinerals, taken);
    return taken;
}

void MineralSource::NetworkExtractMinerals(int extracted) {
    // Clamped again, as the amount here may differ from the sender's; it can't drop below zero.
    currentResources -= std::clamp(extracted, 0, std::max(currentResources, 0));
    ShowAmount();
}

void MineralSource::TellNewcomer(int player) {
    if (IsMine() && currentResources != maxResources)
        Call(Receivers::Player(player), &MineralSource::NetworkSetMinerals, currentResources, maxResources);
}

void MineralSource::NetworkSetMinerals(int left, int atFirst) {
    maxResources = std::max(atFirst, 0);
    currentResources = std::clamp(left, 0, maxResources);
    ShowAmount();
}

void MineralSource::ShowAmount() const {
    // Integer halves: of 8, an amount of 5 still looks full and 4 looks half.
    const bool isFull = currentResources > maxResources / 2;
    mineralsFull->SetActive(isFull);
    mineralsHalf->SetActive(!isFull && currentResources > 0);
    mineralsEmpty->SetActive(currentResources <= 0);
}
