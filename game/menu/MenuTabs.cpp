/*
 * Turns the pages of one section into buttons as soon as its object is created. The section is
 * that of the `MenuPage` above it, and the pages come from the menu controller. A press goes back
 * to the controller with section and tab name, so the row itself keeps no state.
 */
#include "game/menu/MenuTabs.h"

#include "engine/objects/Create.h"
#include "engine/panels/Button.h"
#include "engine/panels/Line.h"
#include "engine/panels/Text.h"
#include "game/foundation/language/LocalizedTip.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/menu/MenuPage.h"
#include "game/menu/campaign/LevelProgress.h"

namespace {

// A page without `afterPlanet` is open from the start, and `UnlockAllLevels` opens the others
// regardless of missions won.
bool IsLocked(const MenuPage& page) {
    return !page.afterPlanet.empty() && !AppSettings::instance->UnlockAllLevels &&
           !HasWonMissionsOn(page.afterPlanet);
}

}  // namespace

void MenuTabs::Describe(ClassOf<MenuTabs>& it) {
    it.Field("wide", &MenuTabs::wide);
    it.Field("narrow", &MenuTabs::narrow);
    it.Field("title", &MenuTabs::title);
}

void MenuTabs::OnCreated() {
    // The page may itself be inactive when the row is created, so inactive objects are searched
    // too.
    const Ref<MenuPage> own = object.GetAbove<MenuPage>(Inactive::Include);
    const std::vector<Ref<MenuPage>> pages = MainMenuController::PagesOf(own->section);
    if (pages.size() < 2)
        return object.SetActive(false);
    if (title)
        title->SetActive(false);
    object.Get<Grid>()->columns = static_cast<int>(pages.size());
    for (const Ref<MenuPage>& page : pages) {
        const Ref<SceneObject> tab =
            Create(pages.size() > 2 ? *narrow : *wide, {.parent = object, .prepare = [&](SceneObject& made) {
                                                            made.SetName(page->tab);
                                                            made.Get<Text>()->SetText(page->tab);
                                                            made.Get<Text>()->SetIcon(page->sign.name);
                                                        }});
        tab->Get<Button>()->SetSelected(page == own);
        if (IsLocked(*page)) {
            tab->Get<Button>()->SetLocked(true);
            tab->Add<LocalizedTip>()->key = page->lockText;
        }
        // Section and name are captured as copies, since `page` ends with the loop, long before a
        // press.
        tab->Get<Button>()->Pressed.Add(*this, [section = page->section, name = page->tab] {
            MainMenuController::instance->OpenTab(section, name);
        });
    }
}
