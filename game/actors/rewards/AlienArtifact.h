#pragma once

#include "game/actors/rewards/ZelvorReward.h"

/// A find that a map has hidden. It brings research points to all when the match is over.
class AlienArtifact : public ZelvorReward {
public:
    static void Describe(ClassOf<AlienArtifact>& it);

    int artifactType = 0;
    int researchPoints = 10;

private:
    void OnNetworkCreated(const ValueList&) override {}
    void OnOpened() override;
    void Grant(ZelvorCharacter& opener) override;
};
