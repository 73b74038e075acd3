/*
 * Switches two groups of objects by whether the campaign is won, once, on the first frame; a later
 * win doesn't change them here.
 */
#include "game/menu/campaign/Homecoming.h"

#include "game/menu/campaign/LevelProgress.h"

void Homecoming::Describe(ClassOf<Homecoming>& it) {
    it.Field("winners", &Homecoming::winners);
    it.Field("others", &Homecoming::others);
}

void Homecoming::OnFirstFrame() {
    const bool hasWon = HasWonCampaign();
    for (const Ref<SceneObject>& sight : winners)
        sight->SetActive(hasWon);
    for (const Ref<SceneObject>& sight : others)
        sight->SetActive(!hasWon);
}
