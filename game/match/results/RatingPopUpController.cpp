/*
 * Gathers a rating star by star and hands it over at one point, when the panel is disabled. Send
 * and leaving the level both end there with the number still set, while Later clears it first, and
 * 0 sends nothing. The map's id is noted on enabling, because the world may no longer exist when
 * the rating goes out.
 */
#include "game/match/results/RatingPopUpController.h"

#include "engine/panels/Text.h"
#include "engine/text/Utf8.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"
#include "game/foundation/user/ShortName.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/match/results/MatchUploads.h"
#include "game/match/results/PlayedLevel.h"
#include "game/match/results/RewardPopUp.h"
#include "game/world/WorldBuilder.h"

void RatingPopUpController::OnCreated() {
    // The count goes on as each handler copies it, so the first star stands for 1.
    for (int number = 1; const Ref<Button>& star : stars)
        star->Pressed.Add(*this, [this, chosen = number++] { SetRating(chosen); });
}

void RatingPopUpController::SetRating(int number) {
    score = number;
    // After 4 and then 2, this also puts out the third and fourth star.
    for (int each = 1; const Ref<Button>& star : stars)
        star->SetSelected(each++ <= number);
    sendBtn->object.SetActive(true);
}

void RatingPopUpController::Send() {
    object.Get<RewardPopUp>()->Dismiss();
}

void RatingPopUpController::Later() {
    score = 0;
    object.Get<RewardPopUp>()->Dismiss();
}

void RatingPopUpController::OnEnabled() {
    // It may be gone before this when the level is left.
    mapId = WorldBuilder::instance ? WorldBuilder::instance->currentWorld.UID : "";
    ShowFavourite();
    if (mapId.empty())
        return;
    // The name that came with the map is shown at once; AskForAuthor replaces it if the list has
    // an answer.
    ShowMap(WorldBuilder::instance->currentWorld.createdBy);
    Start(AskForAuthor(MapList::Only(mapId)));
}

Routine RatingPopUpController::AskForAuthor(MapList asked) {
    co_await asked;
    // Who has another name by now is found under that one alone.
    if (const auto maps = asked.Maps(); maps && !maps->empty())
        ShowMap(maps->front().UserName);
}

void RatingPopUpController::ShowMap(const std::string& author) const {
    object.Get<RewardPopUp>()->SetRewardText(UpperCase(PlayedLevelTitle() + "\n" + ShortName(author)));
}

void RatingPopUpController::OnDisabled() {
    // Taking the number and clearing it in one step keeps a later disabling from sending it again.
    const int chosen = std::exchange(score, 0);
    if (chosen == 0)
        return;
    MatchUploads::SendRating(mapId, chosen);
    std::vector<std::string> rated;
    Saved::Read(AppSettings::ratedLevelsPrefKey, rated);
    rated.push_back(mapId);
    Saved::Write(AppSettings::ratedLevelsPrefKey, rated);
}

void RatingPopUpController::SetFavourite() {
    AppSettings::instance->SetFavourite(WorldBuilder::instance->currentWorld.UID);
    ShowFavourite();
}

void RatingPopUpController::ShowFavourite() const {
    const Ref<WorldBuilder> map = WorldBuilder::instance;
    const bool isOne = map && Contains(AppSettings::instance->favouriteMaps, map->currentWorld.UID);
    favourite->SetSelected(isOne);
    favourite->object.Get<Text>()->SetIcon(isOne ? "favourite-on" : "favourite");
}
