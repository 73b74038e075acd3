/*
 * Builds the rows of the editor's settings from the tables below and keeps them in step with the
 * options, the map and the player. `OnCreated` makes the controls and ties each to what it
 * changes; only then does `OnFirstFrame` listen for changes from elsewhere and fill in the values.
 * Options flow back through `InitUI`, the map through `ShowMap`, and a new language through
 * `ShowTitles`. Precision mode stands apart: its state lies with the player's controller and is
 * read in each frame.
 */
#include "game/editor/pages/EditorSettingsUI.h"

#include <algorithm>
#include <cmath>

#include "engine/objects/Create.h"
#include "engine/panels/Selector.h"
#include "engine/panels/Switch.h"
#include "engine/panels/Text.h"
#include "engine/panels/Tooltip.h"
#include "engine/text/NumberText.h"
#include "game/editor/draft/MapDraft.h"
#include "game/editor/things/EditorOptions.h"
#include "game/editor/things/PlatformSizeController.h"
#include "game/foundation/language/Filled.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/player/Controls.h"
#include "game/player/ZelvorPlayerController.h"

namespace {

using Options = EditorOptions::Record;

struct SwitchRow {
    /// The key of its text.
    const char* title;
    // Points to a member of the record, so the same row serves to read the option and to set it.
    bool Options::* option;
    bool isAboutPlacing;
};
// `InitUI` pairs these with `switches` by position, so a new row needs nothing but its line here.
constexpr SwitchRow Switches[] = {{"Show the grid", &Options::gridVisible, true},
                                  {"Snap to the grid", &Options::snapToGrid, true},
                                  {"Turn in steps", &Options::snapRotate, true},
                                  {"Join pieces", &Options::snapObjects, true},
                                  {"Scale evenly", &Options::uniformScaling, true},
                                  {"Fast copies", &Options::fastClone, true},
                                  {"Things fall", &Options::usesGravity, true},
                                  {"Fix all things", &Options::actorsLocked, true},
                                  {"Fix hiding zones", &Options::occlusionsLocked, false},
                                  {"WalkableGround", &Options::showWalkable, false},
                                  {"Show the platform", &Options::showPlatform, false},
                                  {"Walk slowly", &Options::slowWalk, false},
                                  {"Save by itself", &Options::autoSave, false},
                                  {"Advanced mode", &Options::advancedMode, false}};

// A flag is written by its path and read by its function, so both must mean the same part of the
// map.
struct FlagRow {
    /// The key of its text, and the part of the record.
    const char *title, *part;
    bool (*isOn)(const MapRecords::World& map);
};
constexpr FlagRow Flags[] = {
    {"Generated land", "isProcedural", [](const auto& map) { return map.isProcedural; }},
    {"Generated rooms", "dungeonProcedural", [](const auto& map) { return map.dungeonProcedural; }},
    {"Draw things together", "environment/staticBatching",
     [](const auto& map) { return map.environment.staticBatching; }},
    {"Shade corners", "environment/ambientOcclusion",
     [](const auto& map) { return map.environment.ambientOcclusion; }}};

/// Metres on the table, degrees, and metres that are added to the player's own height.
constexpr float GridSizes[] = {0.001f, 0.025f, 0.05f, 0.1f}, Angles[] = {11.25f, 22.5f, 45, 90},
                PlayerSizes[] = {-1, -0.5f, 0, 0.25f, 0.5f, 1, 1.5f};

/// A value that isn't among them leaves the selector where it is.
template <std::size_t Count>
void ShowValue(Selector& selector, const float (&values)[Count], float value) {
    // Compares exactly, which works for values that were chosen here, as they come from the same
    // table. 0.05f is found at place 2 of the grid sizes, while 0.03f is not found.
    if (const auto found = std::ranges::find(values, value); found != std::end(values))
        selector.ShowIndex(int(found - values));
}

// Puts the translated name before each value, as in "name: value", in the order of the table, so
// that a title's place is also its value's place.
template <std::size_t Count>
std::vector<std::string> TitlesOf(const char* name, const float (&values)[Count],
                                  std::string (*write)(float)) {
    std::vector<std::string> titles;
    for (const float value : values)
        titles.push_back(LocalizationManager::GetText(name) + ": " + write(value));
    return titles;
}

}  // namespace

void EditorSettingsUI::Describe(ClassOf<EditorSettingsUI>& it) {
    it.Field("placing", &EditorSettingsUI::placing);
    it.Field("others", &EditorSettingsUI::others);
    it.Field("flagsOfMap", &EditorSettingsUI::flagsOfMap);
    it.Field("tabOfFlags", &EditorSettingsUI::tabOfFlags);
    it.Field("switchRow", &EditorSettingsUI::switchRow);
    it.Field("selectorRow", &EditorSettingsUI::selectorRow);
}

void EditorSettingsUI::OnCreated() {
    AddSwitches();
    AddFlags();
    AddSelectors();
}

// The controls exist by now, which `InitUI` and `ShowTitles` rely on. The call at the end fills in
// the present values, for which no change is reported.
void EditorSettingsUI::OnFirstFrame() {
    EditorOptions::instance->Changed.Add(*this, &EditorSettingsUI::InitUI);
    LocalizationManager::OnLanguageChanged->Add(*this, &EditorSettingsUI::ShowTitles);
    MapDraft::instance->Changed.Add(*this, &EditorSettingsUI::ShowMap);
    InitUI();
}

void EditorSettingsUI::OnFrame() {
    // A button of the hand switches it too.
    precisionMode->SetOn(ZelvorPlayerController::instance->climbingEnabled);
    // Repeated in each frame, so the rows follow when the player changes between screen and
    // headset.
    ShowRowsForHeadset();
}

void EditorSettingsUI::ExplainPrecisionMode() const {
    // The button is named only in advanced mode, and only if there is one for this deed. Its icon
    // is preferred; its name stands in where it has none.
    const Controls::Control button = Controls::For(Controls::Deed::Weapons);
    const std::string sign = button.icon.empty() ? button.name : "<icon=" + button.icon + ">";
    precisionTip->SetText(LocalizationManager::GetText("PrecisionTip") +
                          (EditorOptions::instance->Now().advancedMode && button ? " (" + sign + ")" : ""));
}

// At a screen the mouse from above is as precise, and nobody has a height.
void EditorSettingsUI::ShowRowsForHeadset() const {
    // The two are of different types, so the list has to name their common base.
    for (const Component* row :
         std::initializer_list<const Component*>{precisionMode.Get(), playerSize.Get()})
        row->object.SetActive(!AppSettings::instance->FPSMode);
}

Ref<Switch> EditorSettingsUI::AddSwitch(const char* title, SceneObject& list) const {
    const Ref<SceneObject> row = Create(*switchRow, {.parent = list, .prepare = [&](SceneObject& made) {
                                                         // The title serves both as the object's name and as
                                                         // its text.
                                                         made.SetName(title);
                                                         made.Get<Text>()->SetText(title);
                                                     }});
    return row->Get<Switch>();
}

void EditorSettingsUI::AddSwitches() {
    for (const SwitchRow& row : Switches) {
        const Ref<Switch> control = AddSwitch(row.title, row.isAboutPlacing ? *placing : *others);
        // The function keeps its own copy of the member pointer, since it runs long after the
        // loop's `row` has ended.
        control->Changed.Add(*this,
                             [option = row.option](bool on) { EditorOptions::instance->Set(option, on); });
        switches.push_back(control);
    }
    // Not added to `switches`: it has no row in the table, and `InitUI` would look for one beyond
    // its end.
    precisionMode = AddSwitch("Precision mode", *others);
    precisionMode->Changed.Add(*this,
                               [](bool isOn) { ZelvorPlayerController::instance->SetEditorClimber(isOn); });
    // Still empty here; `ExplainPrecisionMode` writes its text.
    precisionTip = precisionMode->object.Add<Tooltip>();
}

void EditorSettingsUI::AddFlags() {
    for (const FlagRow& row : Flags) {
        flags.push_back(AddSwitch(row.title, *flagsOfMap));
        // Goes to the draft of the map, not to the options, so it concerns the map itself and not
        // just this editor's user.
        flags.back()->Changed.Add(*this,
                                  [part = row.part](bool on) { MapDraft::instance->Change(part, on); });
    }
}

void EditorSettingsUI::AddSelectors() {
    // Makes a selector without titles. These come from `ShowTitles`, which can also replace them
    // later.
    const auto add = [&](SceneObject& list, const char* name) {
        const Ref<SceneObject> row = Create(*selectorRow, {.parent = list});
        row->SetName(name);
        return row->Get<Selector>();
    };
    gridSize = add(*placing, "Grid");
    // The selector reports a place, which leads to the value in the table: place 2 sets 0.05f.
    gridSize->Changed.Add(
        *this, [](int place) { EditorOptions::instance->Set(&Options::gridSize, GridSizes[place]); });
    snapDegreesAngle = add(*placing, "Steps");
    snapDegreesAngle->Changed.Add(
        *this, [](int place) { EditorOptions::instance->Set(&Options::snapDegrees, Angles[place]); });
    playerSize = add(*others, "Your height");
    playerSize->Changed.Add(*this, &EditorSettingsUI::SetPlayerSize);
    platform = add(*others, "Platform");
    // The places 0, 1 and 2 stand for the sides -1, 0 and 1. `ShowMap` adds the 1 again.
    platform->Changed.Add(*this, [](int place) { PlatformSizeController::instance->ChangeSide(place - 1); });
    // Has to come last, as it writes to all four selectors.
    ShowTitles();
}

// Titles are finished strings with translated words in them, so all are built anew when the
// language changes.
void EditorSettingsUI::ShowTitles() {
    gridSize->SetTitles(TitlesOf("Grid", GridSizes, [](float metres) {
        // The table is in metres: 0.025 is shown as 2.5.
        constexpr float Centimetres = 100;
        return Filled("Centimetres", Plain(metres * Centimetres));
    }));
    snapDegreesAngle->SetTitles(
        TitlesOf("Steps", Angles, [](float degrees) { return Plain(degrees) + "°"; }));
    std::vector<std::string> heights;
    // The sign is written by hand and the number without it, so -0.5 becomes "−" and 0.5. For 0
    // the name of the setting stands alone, and the other heights have an icon in its place.
    for (const float more : PlayerSizes)
        // There is no room for both.
        heights.push_back(more == 0 ? LocalizationManager::GetText("Your height")
                                    : "<icon=player> " +
                                          Filled("Metres", (more > 0 ? "+" : "−") + Plain(std::abs(more))));
    playerSize->SetTitles(heights);
    std::vector<std::string> sides;
    // In the order of the sides -1, 0 and 1, which the selector's places rely on.
    for (const char* side : {"PlatformSouth", "PlatformMiddle", "PlatformNorth"})
        sides.push_back(LocalizationManager::GetText(side));
    platform->SetTitles(sides);
}

void EditorSettingsUI::InitUI() {
    if (!EditorOptions::instance)
        return;
    const Options& options = EditorOptions::instance->Now();
    // Place n of `switches` was made from row n of the table, so that row tells which option to
    // read.
    for (std::size_t place = 0; place < switches.size(); ++place)
        switches[place]->SetOn(options.*Switches[place].option);
    ShowValue(*gridSize, GridSizes, options.gridSize);
    ShowValue(*snapDegreesAngle, Angles, options.snapDegrees);
    ShowValue(*playerSize, PlayerSizes, options.addedHeight);
    ShowRowsForHeadset();
    ExplainPrecisionMode();
    // The flags of the map are offered only in this mode, though `ShowMap` keeps them up to date
    // regardless.
    tabOfFlags->SetActive(AppSettings::instance->GodMode);
    ShowMap();
}

// Also called by itself when the draft changes, so that flags and platform follow the map without
// the options being read again.
void EditorSettingsUI::ShowMap() {
    platform->ShowIndex(PlatformSizeController::instance->Side() + 1);
    for (std::size_t place = 0; place < flags.size(); ++place)
        flags[place]->SetOn(Flags[place].isOn(MapDraft::instance->Map()));
}

// `size` is a place in the table, not a height: 4 means 0.5 metres more. The avatar is calibrated
// before the added height is stored.
void EditorSettingsUI::SetPlayerSize(int size) {
    ZelvorPlayerController::instance->CalibrateAvatar();
    EditorOptions::instance->Set(&Options::addedHeight, PlayerSizes[size]);
}
