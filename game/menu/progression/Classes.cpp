/*
 * Hands the component classes of the progression menu to a class list in a single call, so that
 * the caller needs none of their headers.
 */
#include "game/menu/progression/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/menu/progression/AlertNotificationController.h"
#include "game/menu/progression/ExperiencePanelController.h"
#include "game/menu/progression/RankUIController.h"
#include "game/menu/progression/ResearchController.h"
#include "game/menu/progression/TechUpgrade.h"
#include "game/menu/progression/ThemesPanel.h"
#include "game/menu/progression/UIAvatarSelectorController.h"
#include "game/menu/progression/UnlockAlertController.h"
#include "game/menu/progression/UnlockAvatarController.h"
#include "game/menu/progression/UserProfilePanelController.h"

// Each class is given by its type alone, which is why its full header is included above. A further
// component of this menu needs both its header and a line here.
void AddProgressionMenuClasses(ClassList& classes) {
    classes.Add<AlertNotificationController>();
    classes.Add<ExperiencePanelController>();
    classes.Add<RankUIController>();
    classes.Add<ResearchController>();
    classes.Add<TechUpgrade>();
    classes.Add<ThemesPanel>();
    classes.Add<UIAvatarSelectorController>();
    classes.Add<UnlockAlertController>();
    classes.Add<UnlockAvatarController>();
    classes.Add<UserProfilePanelController>();
}
