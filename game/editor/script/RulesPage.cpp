/*
 * Fills the page of rules from the `MapDraft` and writes the choices made on it back there.
 * Changes of the draft, its opening, a new language and enabling all lead to `Show`, which fills
 * the whole page anew. `OnFrame` adds what no event here tells: the number of gates and the rule
 * pointed at. A change of difficulties that would cost written waves passes through `AskToDrop`
 * and ends in `DropWaves` or `KeepWaves`.
 */
#include "game/editor/script/RulesPage.h"

#include <algorithm>
#include <string_view>

#include "engine/network/Network.h"
#include "engine/panels/Control.h"
#include "engine/panels/Dialog.h"
#include "engine/panels/List.h"
#include "engine/panels/Selector.h"
#include "engine/panels/Switch.h"
#include "engine/panels/Tabs.h"
#include "engine/text/Utf8.h"
#include "game/command_ui/menu/ContextualUIController.h"
#include "game/editor/EditorTravel.h"
#include "game/editor/draft/MapDraft.h"
#include "game/editor/script/AllowedList.h"
#include "game/editor/script/GateCount.h"
#include "game/editor/script/RuleLine.h"
#include "game/editor/script/WaveDifficulties.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"

namespace {

// The order serves both ways: `ShowNames` makes the titles from it, and the chosen place picks the
// value to write, so place 1 is "Escort".
const std::vector<std::string> ProtectModes{"Protect", "Escort", "Payload"};

std::string WordOf(const std::string& key) {
    return LocalizationManager::GetText(key);
}

/// Any other name shows the first.
void ShowNames(Selector& selector, const std::vector<std::string>& names, const std::string& chosen) {
    std::vector<std::string> titles;
    for (const std::string& name : names)
        titles.push_back(WordOf(name));
    selector.SetTitles(titles);
    const auto found = std::ranges::find(names, chosen);
    selector.ShowIndex(found == names.end() ? 0 : int(found - names.begin()));
}

void ShowRules(List& list, const std::vector<MapRule>& rules) {
    list.Fill(rules, [](SceneObject& row, const MapRule& rule) { row.Get<RuleLine>()->Show(rule); });
}

std::vector<MapRule> RulesOfMatch() {
    // A copy, since `OfMatch` is shared and constant. The names below are compared as
    // `string_view`, by their letters; two bare `const char*` would be compared by address.
    std::vector<MapRule> rules = MapRule::OfMatch;
    // A hive attacks when it likes, so there are no waves to wait for.
    if (ModeNow().isAgainstHive)
        std::erase_if(rules, [](const MapRule& rule) { return rule.name == std::string_view("RulePause"); });
    return rules;
}

void ShowLimit(Button& button, AllowedList::Kind kind) {
    // A limited kind shows its count in the colour of the map's own values, with a button to lift
    // the limit. Otherwise the plain name stands there.
    const bool isLimited = AllowedList::IsLimited(kind);
    const Ref<Text> words = button.object.Get<Text>();
    const std::string name = kind == AllowedList::Kind::Weapons ? "Weapons" : "RuleUnits";
    words->SetText(isLimited ? AllowedList::Count(kind) : LocalizationManager::GetText(name));
    words->SetColour(isLimited ? "own" : "text");
    button.object.FindChild("Reset")->SetActive(isLimited);
}

}  // namespace

void RulesPage::Describe(ClassOf<RulesPage>& it) {
    it.Field("tabs", &RulesPage::tabs);
    it.Field("modeTab", &RulesPage::modeTab);
    it.Field("matchRules", &RulesPage::matchRules);
    it.Field("playerRules", &RulesPage::playerRules);
    it.Field("modeRules", &RulesPage::modeRules);
    it.Field("players", &RulesPage::players);
    it.Field("weapons", &RulesPage::weapons);
    it.Field("units", &RulesPage::units);
    it.Field("allowed", &RulesPage::allowed);
    it.Field("difficulty", &RulesPage::difficulty);
    it.Field("severalDifficulties", &RulesPage::severalDifficulties);
    it.Field("automaticDifficulties", &RulesPage::automaticDifficulties);
    it.Field("aboutDifficulties", &RulesPage::aboutDifficulties);
    it.Field("dropQuestion", &RulesPage::dropQuestion);
    it.Field("gates", &RulesPage::gates);
    it.Field("protectMode", &RulesPage::protectMode);
    it.Field("aboutMode", &RulesPage::aboutMode);
    it.Field("noRules", &RulesPage::noRules);
    it.Method("OpenWeapons", &RulesPage::OpenWeapons);
    it.Method("OpenUnits", &RulesPage::OpenUnits);
    it.Method("AllowAllWeapons", &RulesPage::AllowAllWeapons);
    it.Method("AllowAllUnits", &RulesPage::AllowAllUnits);
    it.Method("DropWaves", &RulesPage::DropWaves);
    it.Method("KeepWaves", &RulesPage::KeepWaves);
}

void RulesPage::OnCreated() {
    difficulty->Changed.Add(*this, [](int place) {
        ChangeMainDifficulty(MatchSettings::DifficultyNames.at(std::size_t(place)));
    });
    severalDifficulties->Changed.Add(*this, &RulesPage::SetSeveral);
    automaticDifficulties->Changed.Add(*this, &RulesPage::SetAutomatic);
    // Places count from 0 and gates from 1, so the first place asks for one gate. `ShowMode`
    // subtracts the one again.
    gates->Changed.Add(*this, [](int place) { ChangeGateCount(place + 1); });
    protectMode->Changed.Add(*this, [](int place) {
        MapDraft::instance->Change("gameplayParameters/protectMode", ProtectModes.at(std::size_t(place)));
    });
    // Which part changed does not matter here, as the whole page is filled again.
    MapDraft::instance->Changed.Add(*this, [this](const std::string&) { Show(); });
    MapDraft::instance->Opened.Add(*this, &RulesPage::Show);
    LocalizationManager::OnLanguageChanged->Add(*this, &RulesPage::Show);
}

void RulesPage::OnEnabled() {
    Show();
}

void RulesPage::OnFrame() {
    // They lie in the land, where anybody may add one.
    if (gates->object.IsActive() && CountGates() != gatesShown)
        ShowMode();
    ExplainPointedAt();
}

void RulesPage::OnDisabled() {
    // The end of the scene ends the menu, too.
    if (const Ref<ContextualUIController> menu = ContextualUIController::instance)
        menu->Explain("");
}

// ---- Showing

void RulesPage::Show() {
    // The events reach a page that is off, too. It skips them and catches up in `OnEnabled`.
    if (!IsOn() || !MapDraft::instance->IsOpen())
        return;
    // The game's own numbers are those of the match that "Play" begins. Guests have the master's choice.
    if (network->Room().IsMaster())
        AppSettings::instance->difficulty = DifficultyToTry(MapDraft::instance->Map());
    // The rules come after the difficulty is set, because a rule that the map leaves shows the
    // game's number for it.
    ShowRules(*matchRules, RulesOfMatch());
    ShowRules(*playerRules, MapRule::OfPlayers());
    players->Show(MapRule::OfCrowd());
    ShowLimit(*weapons, AllowedList::Kind::Weapons);
    ShowLimit(*units, AllowedList::Kind::Units);
    ShowDifficulties();
    ShowMode();
}

void RulesPage::ShowDifficulties() {
    const MapRecords::World& map = MapDraft::instance->Map();
    // Automatic waves mean something only with several difficulties. Without them that switch is
    // shown off and cannot be used, even if the map still has `autoDifficulties` set.
    const bool hasSeveral = map.supportsMultipleDifficulties;
    ShowNames(*difficulty, MatchSettings::DifficultyNames,
              map.mainDifficulty.empty() ? "Normal" : map.mainDifficulty);
    severalDifficulties->SetOn(hasSeveral);
    automaticDifficulties->SetOn(hasSeveral && map.autoDifficulties);
    automaticDifficulties->SetUsable(hasSeveral);
    aboutDifficulties->SetText(WordOf(!hasSeveral            ? "EditorDiffDef"
                                      : map.autoDifficulties ? "EditorDiffDefAuto"
                                                             : "EditorDiffDefMultiple"));
}

void RulesPage::ShowMode() {
    const MapRecords::World& map = MapDraft::instance->Map();
    const std::vector<MapRule> rules = MapRule::OfMode(map);
    const bool hasGates = map.mainGameMode == "Supremacy" || map.mainGameMode == "Conquer";
    const bool isProtect = map.mainGameMode == "Protect";
    const std::string mode = WordOf(map.gameplayParameters.NameOfMode(map.mainGameMode));
    modeTab->SetPlainText(mode);
    // The longest names need the room of the sign, and those of several words may take two lines.
    constexpr std::size_t Long = 12;
    constexpr float SizeForTwoLines = 46;
    // A single word of 12 characters or more loses the icon. A name with a space keeps it at any
    // length and gets the size for two lines instead.
    const bool isOneWord = mode.find(' ') == mode.npos;
    modeTab->SetIcon(isOneWord && CountCharacters(mode) >= Long ? "" : "defend");
    modeTab->SetSize(isOneWord ? 0 : SizeForTwoLines);
    ShowRules(*modeRules, rules);
    gates->object.SetActive(hasGates);
    protectMode->object.SetActive(isProtect);
    // Where there are many rules, they need its room.
    aboutMode->object.SetActive(isProtect || rules.empty());
    // The mission is asked for only if the mode is known. That of "EscortMission" gets a second
    // sentence behind it.
    const std::string task =
        ModeCalled(map.mainGameMode) ? map.gameplayParameters.MissionOfMode(map.mainGameMode) : "";
    aboutMode->SetText(WordOf(task) + (task == "EscortMission" ? " " + WordOf("WayOfCollector") : ""));
    // Shown only if the mode offers nothing at all: no rules, no choice of gates and no choice of
    // what to protect.
    noRules->SetActive(rules.empty() && !hasGates && !isProtect);
    ShowNames(*protectMode, ProtectModes, map.gameplayParameters.protectMode);

    // Remembered so that `OnFrame` calls this method again only when the number in the land
    // differs.
    gatesShown = CountGates();
    std::vector<std::string> titles;
    for (int count = 1; count <= MostGates; ++count)
        titles.push_back(WordOf(map.mainGameMode == "Conquer" ? "StartingGates" : "Gates") + ": " +
                         std::to_string(count));
    gates->SetTitles(titles);
    // Three gates are place 2. None at all shows the first place, and more than `MostGates` the
    // last, so the index stays within the titles.
    gates->ShowIndex(std::clamp(gatesShown, 1, MostGates) - 1);
    // Guests see the number, but only the master of the room may change it.
    gates->SetUsable(network->Room().IsMaster());
}

void RulesPage::ExplainPointedAt() const {
    // Stays empty when no rule is pointed at, which clears the sentence of the frame before.
    std::string words;
    for (const Ref<RuleLine>& line : object.GetAllBelow<RuleLine>())
        if (line->object.Get<Control>()->IsHovered())
            words = line->About();
    ContextualUIController::instance->Explain(words);
}

// ---- Changing

void RulesPage::OpenWeapons() {
    tabs->Open("Allowed");
    allowed->Open(AllowedList::Kind::Weapons);
}

void RulesPage::OpenUnits() {
    tabs->Open("Allowed");
    allowed->Open(AllowedList::Kind::Units);
}

void RulesPage::AllowAllWeapons() {
    AllowedList::AllowAll(AllowedList::Kind::Weapons);
}

void RulesPage::AllowAllUnits() {
    AllowedList::AllowAll(AllowedList::Kind::Units);
}

void RulesPage::SetSeveral(bool several) {
    // Allowing several difficulties costs no waves and is written at once. Going back to one would
    // leave the others without use, so that way goes through `AskToDrop`.
    if (several)
        MapDraft::instance->Change("supportsMultipleDifficulties", true);
    else
        AskToDrop("supportsMultipleDifficulties", false);
}

void RulesPage::SetAutomatic(bool automatic) {
    // The other way round than in `SetSeveral`: here switching on is what drops the waves written
    // by hand, and switching off is harmless.
    if (automatic)
        AskToDrop("autoDifficulties", true);
    else
        MapDraft::instance->Change("autoDifficulties", false);
}

void RulesPage::AskToDrop(const std::string& part, bool value) {
    // Kept before anything else, since `DropWaves` reads both, whether it is called from here or
    // after the question. For `SetSeveral(false)` they are "supportsMultipleDifficulties" and
    // false.
    partAfterQuestion = part;
    valueAfterQuestion = value;
    if (MapDraft::instance->Map().HasMultiDifficultiesDefined())
        dropQuestion->Open();
    else
        DropWaves();
}

void RulesPage::DropWaves() {
    // The dialog is closed already when `AskToDrop` found no waves to ask about and came here
    // directly.
    if (dropQuestion->IsOpen())
        dropQuestion->Close();
    DropOtherDifficulties(partAfterQuestion, valueAfterQuestion);
}

void RulesPage::KeepWaves() {
    dropQuestion->Close();
    // The draft was not changed, so no event brings the page up to date. The switch that the
    // player pressed is set back to what the map holds.
    ShowDifficulties();
}
