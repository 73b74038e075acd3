#include "game/menu/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/menu/MainMenuController.h"
#include "game/menu/MenuEntry.h"
#include "game/menu/MenuPage.h"

void AddMenuClasses(ClassList& classes) {
    classes.Add<MainMenuController>();
    classes.Add<MenuEntry>();
    classes.Add<MenuPage>();
}
