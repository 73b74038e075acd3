/*
 * Adds the components of this folder to a ClassList, one call for each class. The calls stand in
 * the order of the alphabet, and none uses what another has done.
 */
#include "game/online/opponents/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/online/opponents/AvatarPortrait.h"
#include "game/online/opponents/BelowAim.h"
#include "game/online/opponents/DuelRoom.h"
#include "game/online/opponents/LadderUIController.h"
#include "game/online/opponents/MatchMakerController.h"
#include "game/online/opponents/MatchMakerPopUpController.h"
#include "game/online/opponents/NewMessageNotificationController.h"
#include "game/online/opponents/NotificationsController.h"
#include "game/online/opponents/OnlinePlayerRowController.h"
#include "game/online/opponents/OnlinePresence.h"
#include "game/online/opponents/OnlineUsersPanelController.h"
#include "game/online/opponents/PVPUIController.h"
#include "game/online/opponents/RequestListManager.h"
#include "game/online/opponents/SalesController.h"

// Add is a template over the class itself, so a new component needs its header above as well as
// its line here. Records nested in a component, such as AvatarPortrait::Portrait, have a Describe
// of their own but are not added here.
void AddOpponentsClasses(ClassList& classes) {
    classes.Add<AvatarPortrait>();
    classes.Add<BelowAim>();
    classes.Add<DuelRoom>();
    classes.Add<LadderUIController>();
    classes.Add<MatchMakerController>();
    classes.Add<MatchMakerPopUpController>();
    classes.Add<NewMessageNotificationController>();
    classes.Add<NotificationsController>();
    classes.Add<OnlinePlayerRowController>();
    classes.Add<OnlinePresence>();
    classes.Add<OnlineUsersPanelController>();
    classes.Add<PVPUIController>();
    classes.Add<RequestListManager>();
    classes.Add<SalesController>();
}
