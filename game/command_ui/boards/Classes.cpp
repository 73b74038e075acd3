/*
 * Hands the nine component classes of the boards to the list it is given, so that they are known
 * to it by type. A new board component needs its include above and a line in this function.
 * PlayerRowData has no line, because it is a plain struct and not a Component.
 */
#include "game/command_ui/boards/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/command_ui/boards/ButtonHints.h"
#include "game/command_ui/boards/ContextualUIScoreboard.h"
#include "game/command_ui/boards/InGameMenuUIController.h"
#include "game/command_ui/boards/MuteButton.h"
#include "game/command_ui/boards/PlayerScoreController.h"
#include "game/command_ui/boards/PlayerScoreRowController.h"
#include "game/command_ui/boards/PlayerScoreRowControllerV2.h"
#include "game/command_ui/boards/QuickScoreController.h"
#include "game/command_ui/boards/TeamsScoreBoardController.h"

void AddBoardClasses(ClassList& classes) {
    classes.Add<ButtonHints>();
    classes.Add<ContextualUIScoreboard>();
    classes.Add<InGameMenuUIController>();
    classes.Add<MuteButton>();
    classes.Add<PlayerScoreController>();
    classes.Add<PlayerScoreRowController>();
    classes.Add<PlayerScoreRowControllerV2>();
    classes.Add<QuickScoreController>();
    classes.Add<TeamsScoreBoardController>();
}
