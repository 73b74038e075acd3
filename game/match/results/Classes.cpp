/*
 * Adds the component classes that serve the time after a match to the class list that the caller
 * passes in. Only the types are named here; the fields and methods that can be reached by name
 * stand in the Describe of the class itself, as with EndButtons, so a new field needs no change
 * here, but a new component does.
 */
#include "game/match/results/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/match/results/EndButtons.h"
#include "game/match/results/MatchPayment.h"
#include "game/match/results/MatchUploads.h"
#include "game/match/results/MultiplayerScoreBoardController.h"
#include "game/match/results/RatingPopUpController.h"
#include "game/match/results/RewardPopUp.h"
#include "game/match/results/RewardQueue.h"
#include "game/match/results/RewardsInfoController.h"
#include "game/match/results/RewardsPanelController.h"
#include "game/match/results/SinglePlayerScorePanel.h"
#include "game/match/results/UnlockedUnits.h"
#include "game/match/results/WallInView.h"

void AddResultClasses(ClassList& classes) {
    classes.Add<EndButtons>();
    classes.Add<MatchPayment>();
    classes.Add<MatchUploads>();
    classes.Add<MultiplayerScoreBoardController>();
    classes.Add<RatingPopUpController>();
    classes.Add<RewardPopUp>();
    classes.Add<RewardQueue>();
    classes.Add<RewardsInfoController>();
    classes.Add<RewardsPanelController>();
    classes.Add<SinglePlayerScorePanel>();
    classes.Add<UnlockedUnits>();
    classes.Add<WallInView>();
}
