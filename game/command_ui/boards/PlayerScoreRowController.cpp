/*
 * Fills a row of the final ranking and makes it transparent at once, then shows it and plays its
 * sound after a wait that grows with its place.
 */
#include "game/command_ui/boards/PlayerScoreRowController.h"

#include "engine/panels/Group.h"
#include "engine/panels/Text.h"
#include "engine/sound/SoundSource.h"
#include "game/command_ui/boards/PlayerScoreController.h"

void PlayerScoreRowController::Describe(ClassOf<PlayerScoreRowController>& it) {
    it.Field("ranking", &PlayerScoreRowController::ranking);
}

void PlayerScoreRowController::SetPlayerParams(int playerRanking, const PlayerRowData& row) {
    ranking->SetText("#" + std::to_string(playerRanking));
    object.Get<PlayerScoreController>()->SetPlayerParams(row);
    object.Get<Group>()->SetAlpha(0);
    // Place 1 waits 0.4 s and place 2 waits 0.6 s, so the rows come up 0.2 s apart, from the best
    // down.
    Delay(0.2f * static_cast<float>(playerRanking + 1), &PlayerScoreRowController::Reveal);
}

void PlayerScoreRowController::Reveal() {
    object.Get<Group>()->SetAlpha(1);
    object.Get<SoundSource>()->Play();
}
