#include "game/menu/MenuEntry.h"

#include "engine/panels/Button.h"
#include "game/command_ui/settings/ContextualUISettings.h"
#include "game/menu/MenuPage.h"

void MenuEntry::Describe(ClassOf<MenuEntry>& it) {
    it.Field("section", &MenuEntry::section);
}

void MenuEntry::OnFirstFrame() {
    object.Get<Button>()->Pressed.Add(*this, [this] { Open(); });
    MainMenuController::instance->SectionOpened.Add(*this, [this] { Refresh(); });
    Refresh();
}

void MenuEntry::Open() const {
    // What it says is about the page that the player leaves.
    MainMenuController::instance->genericPanel->Close();
    MainMenuController::instance->OpenSection(section);
    // Who comes back from the backups finds the sheet that was open; who presses "Settings" finds them all.
    for (const Ref<MenuPage>& page : MainMenuController::PagesOf(section))
        if (const Ref<ContextualUISettings> settings = page->object.GetBelow<ContextualUISettings>())
            settings->Open(-1);
}

void MenuEntry::Refresh() const {
    using enum MainMenuController::Section;
    const MainMenuController::Section open = MainMenuController::instance->currentSection;
    object.Get<Button>()->SetSelected(open == section || (open == Backup && section == Settings));
}
