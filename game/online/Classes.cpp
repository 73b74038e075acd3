/*
 * Adds the components of the online features to the class list: the web service with its name
 * claims and refusals, the community maps with their dialogs, pictures and uploads, and the
 * leaderboards. Those of the opponents come in through a function of their own.
 */
#include "game/online/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/online/LeaderBoardRowController.h"
#include "game/online/LeaderBoardUIController.h"
#include "game/online/maps/CommunityMapsUIController.h"
#include "game/online/maps/EditCommunityMapsListController.h"
#include "game/online/maps/MapActions.h"
#include "game/online/maps/MapBrowser.h"
#include "game/online/maps/MapDetails.h"
#include "game/online/maps/MapDialogs.h"
#include "game/online/maps/MapPictures.h"
#include "game/online/maps/MapUploads.h"
#include "game/online/opponents/Classes.h"
#include "game/online/service/NameClaim.h"
#include "game/online/service/Refusals.h"
#include "game/online/service/WebApi.h"

void AddOnlineClasses(ClassList& classes) {
    classes.Add<WebApi>();
    classes.Add<NameClaim>();
    classes.Add<Refusals>();
    classes.Add<CommunityMapsUIController>();
    classes.Add<EditCommunityMapsListController>();
    classes.Add<MapActions>();
    classes.Add<MapBrowser>();
    classes.Add<MapDetails>();
    classes.Add<MapDialogs>();
    classes.Add<MapPictures>();
    classes.Add<MapUploads>();
    classes.Add<LeaderBoardRowController>();
    classes.Add<LeaderBoardUIController>();
    // The opponents keep their own list, so a new component of theirs belongs in that function and
    // not here.
    AddOpponentsClasses(classes);
}
