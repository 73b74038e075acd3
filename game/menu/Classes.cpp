#include "game/menu/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/menu/AlertManager.h"
#include "game/menu/BackupPanel.h"
#include "game/menu/BeforeThePlayer.h"
#include "game/menu/DifficultyChoice.h"
#include "game/menu/LanguageChoice.h"
#include "game/menu/MainMenuController.h"
#include "game/menu/MenuEntry.h"
#include "game/menu/MenuPage.h"
#include "game/menu/MicrophoneSwitch.h"
#include "game/menu/MineralsDisplay.h"
#include "game/menu/RankDisplay.h"
#include "game/menu/ShipConfigurationController.h"
#include "game/menu/VolumeSlider.h"
#include "game/menu/campaign/Classes.h"
#include "game/menu/multiplayer/Classes.h"

void AddMenuClasses(ClassList& classes) {
    classes.Add<AlertManager>();
    classes.Add<BackupPanel>();
    classes.Add<BeforeThePlayer>();
    classes.Add<DifficultyChoice>();
    classes.Add<LanguageChoice>();
    classes.Add<MainMenuController>();
    classes.Add<MenuEntry>();
    classes.Add<MenuPage>();
    classes.Add<MicrophoneSwitch>();
    classes.Add<MineralsDisplay>();
    classes.Add<RankDisplay>();
    classes.Add<ShipConfigurationController>();
    classes.Add<VolumeSlider>();
    AddCampaignMenuClasses(classes);
    AddMultiplayerMenuClasses(classes);
}
