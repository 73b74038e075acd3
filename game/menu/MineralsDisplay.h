#pragma once

#include "engine/panels/Text.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"

/// Keeps the text on its object at the number of the player's minerals.
class MineralsDisplay : public Component {
public:
    static void Describe(ClassOf<MineralsDisplay>&) {}

private:
    void OnFirstFrame() override {
        AppSettings::instance->OnMineralsUpdate.Add(*this, &MineralsDisplay::Refresh);
        LocalizationManager::OnLanguageChanged->Add(*this, &MineralsDisplay::Refresh);
        Refresh();
    }
    void Refresh() {
        object.Get<Text>()->SetText(LocalizationManager::GetNumber(AppSettings::instance->totalMinerals));
    }
};
