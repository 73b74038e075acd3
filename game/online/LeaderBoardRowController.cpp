/*
 * Fills one row of a leaderboard with place, short name and score, and colours all three texts if
 * the row is this player's own. Place 1 is shown as "#1".
 */
#include "game/online/LeaderBoardRowController.h"

#include "engine/panels/Text.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/user/CoreUser.h"
#include "game/foundation/user/ShortName.h"

void LeaderBoardRowController::Describe(ClassOf<LeaderBoardRowController>& it) {
    it.Field("ranking", &LeaderBoardRowController::ranking);
    it.Field("nickName", &LeaderBoardRowController::nickName);
    it.Field("score", &LeaderBoardRowController::score);
}

void LeaderBoardRowController::SetPlayerParams(int playerRanking, const std::string& playerName,
                                               int playerScore) {
    ranking->SetText("#" + LocalizationManager::GetNumber(playerRanking));
    nickName->SetPlainText(ShortName(playerName));
    score->SetText(LocalizationManager::GetNumber(playerScore));
    // The full name is compared, not the short one on show, since two long names could look the
    // same once shortened.
    if (playerName == CoreUser::instance->GetNickName())
        for (const Ref<Text>& text : {ranking, nickName, score})
            text->SetColour("own");
}
