#pragma once

#include "engine/objects/Find.h"
#include "engine/panels/Text.h"
#include "game/menu/AlertManager.h"
#include "game/menu/MenuEntry.h"
#include "game/menu/progression/ResearchController.h"

/// A badge with the number of notices that wait behind a button; those on the open page are in view already.
/// Points that can be spent on research now are one, unless another waits there anyway.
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
        if (alerts == 0 && alertType == AlertManager::AlertType::Research && CanResearch())
            alerts = 1;
        object.Get<Text>()->SetText(std::to_string(alerts));
        object.SetActive(alerts > 0);
    }

private:
    static bool CanResearch() {
        const Ref<ResearchController> page = FindFirst<ResearchController>(Inactive::Include);
        return ResearchTree::IsAnyWorthwhile() && !(page && page->Running());
    }

    void OnFirstFrame() override {
        AlertManager::instance->AlertsUpdated.Add(*this, &AlertNotificationController::SearchAlerts);
        if (MainMenuController::instance)
            MainMenuController::instance->SectionOpened.Add(*this,
                                                            &AlertNotificationController::SearchAlerts);
        SearchAlerts();
    }
};
