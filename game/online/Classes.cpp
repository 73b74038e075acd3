#include "game/online/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/online/CommunityMapsUIController.h"
#include "game/online/LeaderBoardRowController.h"
#include "game/online/LeaderBoardUIController.h"
#include "game/online/MatchMakerController.h"
#include "game/online/WebApi.h"

void AddOnlineClasses(ClassList& classes) {
    classes.Add<WebApi>();
    classes.Add<CommunityMapsUIController>();
    classes.Add<LeaderBoardRowController>();
    classes.Add<LeaderBoardUIController>();
    classes.Add<MatchMakerController>();
}
