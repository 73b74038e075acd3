#include "game/menu/MenuEntry.h"

#include "engine/panels/Button.h"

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
}

void MenuEntry::Refresh() const {
    using enum MainMenuController::Section;
    const MainMenuController::Section open = MainMenuController::instance->currentSection;
    object.Get<Button>()->SetSelected(open == section || (open == Backup && section == Settings));
}
