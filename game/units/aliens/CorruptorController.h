#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

class TalvecAISystem;
class ZelvorActor;

/// Lets an alien turn the players' units against them. They come back when their time is over, or when it
/// dies.
class CorruptorController : public Component {
public:
    static void Describe(ClassOf<CorruptorController>& it);

    std::vector<Ref<ZelvorActor>> corruptedUnits;

    /// As the master, for all. False for a unit that is on another side already.
    bool Corrupt(ZelvorActor& unit, float seconds);
    /// It backs away from its catch, on every peer.
    void UnitCaptured(const SceneObject& target);

private:
    void OnCreated() override;

    void NetworkCorrupt(int unitId, float seconds);
    void NetworkCorrupted(const std::vector<int>& unitIds, const std::vector<float>& secondsLeft);
    void TellNewcomer(int player);
    void OnTalvecDeath();

    Ref<TalvecAISystem> thisTalvec;
};
