#include "game/match/results/RatingPopUpController.h"

#include "game/foundation/settings/PreferenceKeys.h"
#include "game/foundation/settings/Saved.h"
#include "game/match/results/MatchUploads.h"
#include "game/match/results/RewardPopUp.h"
#include "game/world/WorldBuilder.h"

void RatingPopUpController::Send(int stars) {
    const std::string& mapId = WorldBuilder::instance->currentWorld.UID;
    MatchUploads::SendRating(mapId, stars);
    std::vector<std::string> rated;
    Saved::Read(PreferenceKeys::ratedLevelsPrefKey, rated);
    rated.push_back(mapId);
    Saved::Write(PreferenceKeys::ratedLevelsPrefKey, rated);
    object.Get<RewardPopUp>()->Dismiss();
}
