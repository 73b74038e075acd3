/*
 * Registers the components for crates, rewards and the ships around them in a single call. The
 * order is alphabetical, so a derived class such as `AlienArtifact` comes before its base
 * `ZelvorReward`.
 */
#include "game/actors/rewards/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/actors/rewards/AlienArtifact.h"
#include "game/actors/rewards/Dropship.h"
#include "game/actors/rewards/DropshipCaller.h"
#include "game/actors/rewards/DropshipLandFXController.h"
#include "game/actors/rewards/DropshipParachute.h"
#include "game/actors/rewards/LandedDropship.h"
#include "game/actors/rewards/ZelvorReward.h"

void AddRewardClasses(ClassList& classes) {
    classes.Add<AlienArtifact>();
    classes.Add<Dropship>();
    classes.Add<DropshipCaller>();
    classes.Add<DropshipLandFXController>();
    classes.Add<DropshipParachute>();
    classes.Add<LandedDropship>();
    classes.Add<ZelvorReward>();
}
