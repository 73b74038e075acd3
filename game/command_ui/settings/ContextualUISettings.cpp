#include "game/command_ui/settings/ContextualUISettings.h"

#include <algorithm>

#include "engine/panels/Selector.h"
#include "engine/panels/Switch.h"
#include "engine/panels/Text.h"
#include "game/command_ui/menu/ContextualUIController.h"
#include "game/foundation/language/LocalizationManager.h"

namespace {

void OfferChoices(Selector& selector, std::vector<std::string> keys, int chosen) {
    for (std::string& key : keys)
        key = LocalizationManager::GetText(key);
    selector.SetTitles(keys);
    selector.ShowIndex(chosen);
}

}  // namespace

void ContextualUISettings::Describe(ClassOf<ContextualUISettings>& it) {
    it.Field("sheetSelector", &ContextualUISettings::sheetSelector);
    it.Field("rows", &ContextualUISettings::rows);
}

void ContextualUISettings::OnCreated() {
    sheetSelector->Changed.Add(*this, &ContextualUISettings::SetParameters);
    for (std::size_t i = 0; i < rows.size(); ++i) {
        rows[i]->GetBelow<Switch>(Inactive::Include)->Changed.Add(*this, [this, i](bool isOn) {
            Choose(i, isOn);
        });
        rows[i]->GetBelow<Selector>(Inactive::Include)->Changed.Add(*this, [this, i](int index) {
            Choose(i, index);
        });
    }
}

void ContextualUISettings::SetParameters() {
    sheets = SettingsSheets();
    std::vector<std::string> titles;
    for (const SettingsSheet& sheet : sheets)
        titles.push_back(sheet.title);
    const int shown = std::clamp(sheetSelector->Index(), 0, int(sheets.size()) - 1);
    OfferChoices(*sheetSelector, titles, shown);

    const std::vector<Setting>& settings = sheets[shown].settings;
    for (std::size_t i = 0; i < rows.size(); ++i) {
        rows[i]->SetActive(i < settings.size());
        if (i < settings.size())
            ShowRow(*rows[i], settings[i]);
    }
}

void ContextualUISettings::ShowRow(SceneObject& row, const Setting& setting) {
    const bool isSwitch = setting.choices.empty();
    const Ref<SceneObject> toggle = row.FindChild("Switch"), label = row.FindChild("Label"),
                           choice = row.FindChild("Choice");
    toggle->SetActive(isSwitch);
    label->SetActive(!isSwitch);
    choice->SetActive(!isSwitch);
    (isSwitch ? toggle : label)->Get<Text>()->SetText(LocalizationManager::GetText(setting.title));
    if (isSwitch)
        toggle->Get<Switch>()->SetOn(setting.chosen());
    else
        OfferChoices(*choice->Get<Selector>(), setting.choices, setting.chosen());
}

void ContextualUISettings::Choose(std::size_t row, int choice) {
    sheets.at(sheetSelector->Index()).settings.at(row).choose(choice);
    // One setting may change others, or the language of all.
    SetParameters();
    ContextualUIController::instance->ShowPanel(object);
}
