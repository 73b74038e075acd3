#include "game/menu/campaign/Homecoming.h"

#include "game/match/results/MatchRewards.h"

void Homecoming::Describe(ClassOf<Homecoming>& it) {
    it.Field("winners", &Homecoming::winners);
    it.Field("others", &Homecoming::others);
}

void Homecoming::OnFirstFrame() {
    const bool hasWon = IsCampaignCompleted();
    for (const Ref<SceneObject>& sight : winners)
        sight->SetActive(hasWon);
    for (const Ref<SceneObject>& sight : others)
        sight->SetActive(!hasWon);
}
