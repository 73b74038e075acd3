/*
 * Registers the main menu's components with the ClassList that is handed in. The classes of this
 * folder are added by name, and those of its subfolders through one function for each group.
 */
#include "game/menu/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/menu/AlertManager.h"
#include "game/menu/BackupPanel.h"
#include "game/menu/BeforeThePlayer.h"
#include "game/menu/CustomWavesButton.h"
#include "game/menu/CustomWavesPage.h"
#include "game/menu/DefaultSettingsPanel.h"
#include "game/menu/DifficultyChoice.h"
#include "game/menu/HiddenCodes.h"
#include "game/menu/LanguageChoice.h"
#include "game/menu/MainMenuController.h"
#include "game/menu/MenuEntry.h"
#include "game/menu/MenuPage.h"
#include "game/menu/MenuTabs.h"
#include "game/menu/NameField.h"
#include "game/menu/NameNeeded.h"
#include "game/menu/PanelsAhead.h"
#include "game/menu/ShipConfigurationController.h"
#include "game/menu/WayBack.h"
#include "game/menu/campaign/Classes.h"
#include "game/menu/loadout/Classes.h"
#include "game/menu/multiplayer/Classes.h"
#include "game/menu/progression/Classes.h"
#include "game/menu/saving/Classes.h"

void AddMenuClasses(ClassList& classes) {
    // A new component of a subfolder belongs in that folder's own function; one of this folder
    // needs its include above and a line here.
    AddLoadoutClasses(classes);
    classes.Add<AlertManager>();
    classes.Add<BackupPanel>();
    // What a scene can set or call by name is told in the class's own Describe, which is empty for
    // some, such as CustomWavesButton.
    classes.Add<BeforeThePlayer>();
    classes.Add<CustomWavesButton>();
    classes.Add<CustomWavesPage>();
    classes.Add<DefaultSettingsPanel>();
    classes.Add<DifficultyChoice>();
    classes.Add<HiddenCodes>();
    classes.Add<LanguageChoice>();
    classes.Add<MainMenuController>();
    classes.Add<MenuEntry>();
    classes.Add<MenuPage>();
    classes.Add<MenuTabs>();
    classes.Add<NameField>();
    classes.Add<NameNeeded>();
    classes.Add<PanelsAhead>();
    classes.Add<ShipConfigurationController>();
    classes.Add<WayBack>();
    AddCampaignMenuClasses(classes);
    AddProgressionMenuClasses(classes);
    AddMultiplayerMenuClasses(classes);
    AddSavingClasses(classes);
}
