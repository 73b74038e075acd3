/*
 * Answers the opening of an artifact in two ways: the opener gets a sound and a rising text, and
 * the match gets the find itself.
 */
#include "game/actors/rewards/AlienArtifact.h"

#include "game/actors/AskMatch.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/visuals/UI_CombatText.h"
#include "game/foundation/sound/SoundManager.h"

void AlienArtifact::Describe(ClassOf<AlienArtifact>& it) {
    it.Inherits<ZelvorReward>();
    it.Field("artifactType", &AlienArtifact::artifactType);
    it.Field("researchPoints", &AlienArtifact::researchPoints);
}

void AlienArtifact::Grant(ZelvorCharacter& opener) {
    SoundManager::instance->PlayLootArtefact();
    RaiseText().ShowResearchReward(researchPoints, opener.GetPlayerColor());
}

void AlienArtifact::OnOpened() {
    // `Grant` only shows the points; this is the call that reports them.
    AskMatch::RecoverArtifact(artifactType, researchPoints);
}
