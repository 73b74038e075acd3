#include "game/menu/MainMenuController.h"

#include "engine/objects/Find.h"
#include "game/menu/MenuPage.h"

void MainMenuController::Describe(ClassOf<MainMenuController>& it) {
    it.Field("currentSection", &MainMenuController::currentSection);
    it.Field("genericPanel", &MainMenuController::genericPanel);
    it.Event("SectionOpened", &MainMenuController::SectionOpened);
    it.Method("OpenSection", &MainMenuController::OpenSection);
}

void MainMenuController::OnFirstFrame() { OpenSection(currentSection); }

void MainMenuController::OpenSection(Section section) {
    currentSection = section;
    for (const Ref<MenuPage>& page : FindAll<MenuPage>(Inactive::Include))
        page->Show(page->section == section);
    SectionOpened.Raise();
}

void MainMenuController::ShowMessage(const std::string& title, const std::string& description) {
    genericPanel->SetTitle(title);
    genericPanel->SetText(description);
    genericPanel->Open();
}
