#include "game/match/results/MultiplayerScoreBoardController.h"

// TODO
void MultiplayerScoreBoardController::Describe(ClassOf<MultiplayerScoreBoardController>&) {}
void MultiplayerScoreBoardController::ShowScoreBoard(bool) {}
bool MultiplayerScoreBoardController::IsScoreBoardOpened() const {
    return false;
}
