/*
 * Shows the sheets of settings on a fixed set of rows, and passes what the player does on a row to
 * the setting shown there. Controls are connected once, by row number, and Change looks up the
 * setting at the time of the event. After each change SetParameters builds the sheets anew and
 * redraws everything, so a row may appear, vanish or get another setting. The number in open is
 * thus valid only for the sheets of the last build.
 */
#include "game/command_ui/settings/ContextualUISettings.h"

#include <algorithm>

#include "engine/input/Input.h"
#include "engine/log/Log.h"
#include "engine/objects/Find.h"
#include "engine/panels/Button.h"
#include "engine/panels/Line.h"
#include "engine/panels/Selector.h"
#include "engine/panels/Switch.h"
#include "engine/panels/Text.h"
#include "engine/panels/TextField.h"
#include "engine/panels/Tooltip.h"
#include "game/command_ui/menu/ContextualUIController.h"
#include "game/foundation/language/Filled.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/menu/NameField.h"

namespace {

/// Rows change their settings, so what one has explained must not stay for the next.
void Explain(SceneObject& control, const std::string& words) {
    // A tooltip is added once there are words for it. One that exists is kept and switched off
    // while there are none.
    Ref<Tooltip> tip = control.Get<Tooltip>();
    if (!tip && !words.empty())
        tip = control.Add<Tooltip>();
    if (!tip)
        return;
    tip->SetEnabled(!words.empty());
    tip->SetText(words);
}

// The keys come by value and are translated in place, so the setting keeps its own untranslated
// ones.
void OfferChoices(Selector& selector, std::vector<std::string> keys, int chosen) {
    for (std::string& key : keys)
        key = LocalizationManager::GetText(key);
    selector.SetTitles(keys);
    selector.ShowIndex(chosen);
}

}  // namespace

void ContextualUISettings::Describe(ClassOf<ContextualUISettings>& it) {
    it.Field("tabs", &ContextualUISettings::tabs);
    it.Field("title", &ContextualUISettings::title);
    it.Field("back", &ContextualUISettings::back);
    it.Field("rows", &ContextualUISettings::rows);
    it.Field("notes", &ContextualUISettings::notes);
    it.Field("isFirstStart", &ContextualUISettings::isFirstStart);
}

void ContextualUISettings::OnCreated() {
    tabs->Pressed.Add(*this, &ContextualUISettings::Open);
    if (back) {
        // Starts with the tabs alone; without a way back the first sheet is open from the start.
        open = -1;
        back->Pressed.Add(*this, [this] { Open(-1); });
    }
    LocalizationManager::OnLanguageChanged->Add(*this, [this] {
        if (object.IsActive())
            SetParameters();
    });
    for (std::size_t i = 0; i < rows.size(); ++i) {
        // Switch and selector share this: a switch gives 0 or 1, which a Flag takes as the index
        // of its choice.
        const auto choose = [this, i](int choice) {
            Change(i, [=](const Setting& it) { it.choose(choice); });
        };
        rows[i]->FindChild("Switch")->Get<Switch>()->Changed.Add(*this, choose);
        rows[i]->FindChild("Choice")->Get<Selector>()->Changed.Add(*this, choose);
        rows[i]->FindChild("Button")->Get<Button>()->Pressed.Add(
            *this, [this, i] { Change(i, [](const Setting& it) { it.press(); }); });
        const Ref<TextField> field = rows[i]->FindChild("Field")->Get<TextField>();
        // Also when another control is pressed. Where the page closes or turns, the row is another's already.
        field->Ended.Add(*this, [this, i, field](const std::string& text) {
            if (field->object.IsActive())
                Change(i, [&](const Setting& it) {
                    // Leaving a field untouched stores nothing. The setting's text is asked again
                    // here, so it is compared with what holds now.
                    if (text != it.text())
                        it.enter(text);
                });
        });
    }
}

void ContextualUISettings::OnFirstFrame() {
    // A name may turn out to be taken.
    if (const Ref<NameField> name = FindFirst<NameField>())
        name->Checked.Add(*this, [this] {
            if (object.IsActive())
                SetParameters();
        });
}

// SetParameters may correct the number, so Turned comes last and its listeners find the sheet that
// is really open.
void ContextualUISettings::Open(int sheet) {
    open = sheet;
    SetParameters();
    Turned.Raise();
}

void ContextualUISettings::SetParameters() {
    sheets = isFirstStart ? FirstStartSheets() : SettingsSheets();
    // A rebuild can leave fewer sheets than before: with 7 of them, an open 9 becomes 6. The
    // lowest is -1 with a back button and 0 without.
    open = std::clamp(open, back ? -1 : 0, Count() - 1);
    ShowTabs();
    ShowTitle();
    // With the tabs alone there are no settings, so the loop below hides all rows.
    const std::vector<Setting> settings = open < 0 ? std::vector<Setting>() : sheets[open].settings;
    if (settings.size() > rows.size())
        LogError("The sheet \"" + sheets[open].title + "\" has " + std::to_string(settings.size()) +
                 " settings and shows only " + std::to_string(rows.size()) + ": move one to another sheet");
    for (std::size_t i = 0; i < rows.size(); ++i) {
        rows[i]->SetActive(i < settings.size());
        // Hidden for every row first; ShowRow brings back the note of a row that has words.
        if (i < notes.size())
            notes[i]->object.SetActive(false);
        if (i < settings.size())
            ShowRow(i, settings[i]);
    }
}

void ContextualUISettings::ShowTabs() {
    // Up to 12 sheets, four lines of three, have signs. With 13 or more the tabs show words only.
    constexpr int Beside = 3;
    // Those of the god mode leave no room for them.
    const bool hasSigns = Count() <= 4 * Beside;
    // With a back button the tabs give way to the open sheet. Without one they stay, unless there
    // is just one sheet to choose.
    tabs->object.SetActive(back ? open < 0 : Count() > 1);
    tabs->object.Get<Grid>()->columns = std::min(Count(), Beside);
    tabs->Fill(sheets, [=](SceneObject& tab, const SettingsSheet& sheet) {
        tab.SetName(sheet.title);
        tab.Get<Text>()->SetIcon(hasSigns ? sheet.sign : "");
        tab.Get<Text>()->SetText(LocalizationManager::GetText(sheet.title));
    });
    tabs->Choose(open);
}

void ContextualUISettings::ShowTitle() {
    const std::string name = LocalizationManager::GetText(open < 0 ? "Settings" : sheets[open].title);
    if (back) {
        back->object.SetActive(open >= 0);
        back->object.Get<Text>()->SetText(name);
    }
    const Ref<ContextualUIController> menu = object.GetAbove<ContextualUIController>();
    // With a back button this title stands above the tabs only, and only if no menu above has one.
    // Without it, it names a single sheet, which has no tab.
    title->object.SetActive(back ? open < 0 && !(menu && menu->title) : Count() < 2);
    title->SetText(name);
}

void ContextualUISettings::ShowRow(std::size_t number, const Setting& setting) {
    SceneObject& row = *rows[number];
    // The first match counts: a press makes a button, then a text a field. With neither, empty
    // choices mean a switch, which is how Flag asks for one.
    const std::string kind = setting.press             ? "Button"
                             : setting.text            ? "Field"
                             : setting.choices.empty() ? "Switch"
                                                       : "Choice";
    const bool hasLabel = kind == "Field" || kind == "Choice";
    // The row is used for other settings too, so every part that doesn't belong to this kind must
    // be hidden again.
    for (const Ref<SceneObject>& part : row.Children())
        part->SetActive(part->Name() == kind || (hasLabel && part->Name() == "Label"));
    // Fields and choices show their own value, so their title goes on the label. Buttons and
    // switches carry it themselves.
    row.FindChild(hasLabel ? "Label" : kind)
        ->Get<Text>()
        ->SetText(LocalizationManager::GetText(setting.title));

    SceneObject& control = *row.FindChild(kind);
    // Trouble takes the place of the explanation, and is shown without tags. Otherwise the labels
    // of the setting's key are filled in.
    const std::string words = setting.trouble.empty()
                                  ? Filled(setting.about, input->layout.LabelsIn(setting.key))
                                  : WithoutTags(setting.trouble);
    // Notes may be fewer than rows; a row beyond the last note explains itself by a tooltip.
    if (number < notes.size()) {
        notes[number]->object.SetActive(!words.empty());
        notes[number]->SetText(words);
        notes[number]->SetColour(setting.trouble.empty() ? "quiet" : "warning");
    } else {
        Explain(control, words);
    }
    if (const Ref<Switch> toggle = control.Get<Switch>())
        toggle->SetOn(setting.chosen());
    if (const Ref<Selector> selector = control.Get<Selector>()) {
        selector->turns = !setting.isScale;
        OfferChoices(*selector, setting.choices, setting.chosen());
    }
    if (const Ref<TextField> field = control.Get<TextField>()) {
        field->kind = setting.isNumber ? TextField::Kind::Number : TextField::Kind::Words;
        field->SetHint(LocalizationManager::GetText(setting.hint));
        field->SetText(setting.text());
    }
}

// Both lookups are checked: a row past the sheet's settings, or a change while only the tabs are
// open, throws instead of reaching another setting.
void ContextualUISettings::Change(std::size_t row, const std::function<void(const Setting&)>& change) {
    // A copy, since the change may close and open this page.
    change(Setting(sheets.at(open).settings.at(row)));
    // One setting may change others, or the language of all.
    SetParameters();
    // The change may have closed the page, and then the menu must not be told to show it.
    if (const Ref<ContextualUIController> menu = object.GetAbove<ContextualUIController>();
        menu && object.IsActive())
        menu->ShowPanel(object);
}
