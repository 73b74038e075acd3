#include "game/menu/campaign/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/menu/campaign/CampaignProgressController.h"
#include "game/menu/campaign/MissionDescriptionPanelController.h"
#include "game/menu/campaign/SinglePlayerMenuController.h"
#include "game/menu/campaign/UILevelData.h"

void AddCampaignMenuClasses(ClassList& classes) {
    classes.Add<CampaignProgressController>();
    classes.Add<MissionDescriptionPanelController>();
    classes.Add<SinglePlayerMenuController>();
    classes.Add<UILevelData>();
}
