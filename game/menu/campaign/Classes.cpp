/*
 * Registers the component classes of the campaign menu in one place, so that whoever fills a
 * `ClassList` needs a single call and none of their headers.
 */
#include "game/menu/campaign/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/menu/campaign/AssistantController.h"
#include "game/menu/campaign/AssistantRotationController.h"
#include "game/menu/campaign/CampaignProgressController.h"
#include "game/menu/campaign/Homecoming.h"
#include "game/menu/campaign/LevelMapViewer.h"
#include "game/menu/campaign/MissionDescriptionPanelController.h"
#include "game/menu/campaign/NextMission.h"
#include "game/menu/campaign/OthersMayJoin.h"
#include "game/menu/campaign/SinglePlayerMenuController.h"
#include "game/menu/campaign/UILevelData.h"

// Adds to the caller's list and keeps nothing itself. `LandCut` is not among them, as it is a
// plain helper and no component.
void AddCampaignMenuClasses(ClassList& classes) {
    classes.Add<AssistantController>();
    classes.Add<AssistantRotationController>();
    classes.Add<CampaignProgressController>();
    classes.Add<Homecoming>();
    classes.Add<LevelMapViewer>();
    classes.Add<MissionDescriptionPanelController>();
    classes.Add<NextMission>();
    classes.Add<OthersMayJoin>();
    classes.Add<SinglePlayerMenuController>();
    classes.Add<UILevelData>();
}
