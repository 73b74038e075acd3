#include "game/command_ui/hud/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/command_ui/hud/BannerStripes.h"
#include "game/command_ui/hud/HudBanners.h"
#include "game/command_ui/hud/HudFeed.h"
#include "game/command_ui/hud/InterComManager.h"
#include "game/command_ui/hud/PlayerHUDController.h"

void AddHudClasses(ClassList& classes) {
    classes.Add<BannerStripes>();
    classes.Add<HudBanners>();
    classes.Add<HudFeed>();
    classes.Add<InterComManager>();
    classes.Add<PlayerHUDController>();
}
