#include "game/match/results/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/match/results/MultiplayerScoreBoardController.h"

void AddResultClasses(ClassList& classes) {
    classes.Add<MultiplayerScoreBoardController>();
}
