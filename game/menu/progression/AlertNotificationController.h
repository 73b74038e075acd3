#pragma once

#include "engine/objects/Find.h"
#include "engine/panels/Text.h"
#include "game/menu/AlertManager.h"
#include "game/menu/MenuEntry.h"
#include "game/menu/progression/ResearchController.h"

/// A badge with the number of notices that wait behind a button; those on the open page are in view already.
/// Where none waits for research, it counts what can begin there now, as the stars on its page do.
class AlertNotificationController : public Component {
public:
    static void Describe(ClassOf<AlertNotificationController>& it) {
        it.Field("alertType", &AlertNotificationController::alertType);
    }

    AlertManager::AlertType alertType = AlertManager::AlertType::Avatars;

    void SearchAlerts() {
        const Ref<MenuEntry> entry = object.GetAbove<MenuEntry>();
        const bool isOpen = entry && entry->section == MainMenuController::instance->currentSection;
        std::size_t alerts = isOpen ? 0 : AlertManager::instance->Pending(alertType).size();
        if (alerts == 0 && alertType == AlertManager::AlertType::Research)
            alerts = ResearchToBegin();
        object.Get<Text>()->SetText(std::to_string(alerts));
        object.SetActive(alerts > 0);
    }

private:
    static std::size_t ResearchToBegin() {
        const Ref<ResearchController> page = FindFirst<ResearchController>(Inactive::Include);
        return page && page->Running() ? 0 : ResearchTree::CountWorthwhile();
    }

    void OnFirstFrame() override {
        AlertManager::instance->AlertsUpdated.Add(*this, &AlertNotificationController::SearchAlerts);
        if (MainMenuController::instance)
            MainMenuController::instance->SectionOpened.Add(*this,
                                                            &AlertNotificationController::SearchAlerts);
        SearchAlerts();
    }
};
