#include "game/online/maps/MapBrowser.h"

#include <algorithm>

#include "engine/panels/Picture.h"
#include "engine/panels/Tooltip.h"
#include "game/command_ui/boards/ShortName.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/user/CoreUser.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/menu/MainMenuController.h"
#include "game/online/maps/MapDetails.h"

namespace {

constexpr const char* NoPicture = "map-nebula.jpg";
constexpr int LongestName = 13;

bool IsVersus(GameType mode) {
    const GameTypeDefinition* definition =
        FindIn(AppSettings::instance->gameTypeDefinitions, &GameTypeDefinition::gameType, mode);
    return definition && definition->isPVP;
}

}  // namespace

void MapBrowser::Sign::Describe(ClassOf<Sign>& it) {
    it.Field("tab", &Sign::tab);
    it.Field("button", &Sign::button);
}

void MapBrowser::Filter::Describe(ClassOf<Filter>& it) {
    it.Field("mode", &Filter::mode);
    it.Field("sign", &Filter::sign);
    it.Field("button", &Filter::button);
}

void MapBrowser::Describe(ClassOf<MapBrowser>& it) {
    it.Field("signs", &MapBrowser::signs);
    it.Field("together", &MapBrowser::together);
    it.Field("versus", &MapBrowser::versus);
    it.Field("modes", &MapBrowser::modes);
    it.Field("filters", &MapBrowser::filters);
    it.Field("author", &MapBrowser::author);
    it.Field("list", &MapBrowser::list);
    it.Field("loading", &MapBrowser::loading);
    it.Field("notice", &MapBrowser::notice);
    it.Field("trouble", &MapBrowser::trouble);
    it.Field("troubleText", &MapBrowser::troubleText);
    it.Field("chooseName", &MapBrowser::chooseName);
    it.Field("details", &MapBrowser::details);
    it.Method("Refresh", &MapBrowser::Refresh);
    it.Method("OpenFavourites", &MapBrowser::OpenFavourites);
}

void MapBrowser::OnCreated() {
    for (const Sign& each : signs)
        each.button->Pressed.Add(*this, [this, tab = each.tab] { Open(tab); });
    for (const Filter& each : modes)
        each.button->Pressed.Add(*this, [this, mode = each.mode] { SwitchFilter(mode); });
    together->Pressed.Add(*this, [this] { SetKind(MapList::Coop); });
    versus->Pressed.Add(*this, [this] { SetKind(MapList::Versus); });
    list->Pressed.Add(*this, &MapBrowser::Choose);
    chooseName->Pressed.Add(
        *this, [] { MainMenuController::instance->OpenSection(MainMenuController::Section::Home); });
    object.Get<MapPictures>()->Arrived.Add(*this, [this](const std::string& uid) {
        const auto map = std::ranges::find(shown, uid, &wsMapInfo::MapId);
        if (map == shown.end())
            return;
        list->Refresh(static_cast<int>(map - shown.begin()));
        if (*chosen == uid)
            details->ShowPicture();
    });
    LocalizationManager::OnLanguageChanged->Add(*this, &MapBrowser::ShowSigns);
}

// ---- What is asked for

void MapBrowser::Open(MapList::Tab to) {
    *tab = to;
    authorName.clear();
    AskAnew();
}

void MapBrowser::OpenAuthor(const std::string& name) {
    authorName = name;
    AskAnew();
}

void MapBrowser::SetKind(const MapList::Kind& to) {
    if (std::exchange(*kind, to) == to) {
        filters->SetActive(!filters->IsActive());
        return ShowSigns();
    }
    AskAnew();
}

void MapBrowser::AskAnew() {
    chosen->clear();
    list->Clear();
    Refresh();
}

void MapBrowser::SwitchFilter(GameType mode) {
    if (hidden.erase(mode) == 0)
        hidden.insert(mode);
    ShowSigns();
    ShowMaps();
}

void MapBrowser::Refresh() {
    ShowSigns();
    trouble->SetActive(false);
    notice->object.SetActive(false);
    loading->SetActive(list->Count() == 0);
    object.Get<MapPictures>()->Forget();
    // The request before ends with its routine, so its answer never takes the place of this one.
    asking.Stop();
    asking =
        Start(Load(authorName.empty() ? MapList::Of(*tab, *kind) : MapList::OfAuthor(authorName, *kind)));
}

Routine MapBrowser::Load(MapList wanted) {
    co_await wanted;
    loading->SetActive(false);
    const auto maps = wanted.Maps();
    if (maps) {
        found = *maps;
        if (const std::optional<ServiceProblem> problem = wanted.MissingAnswer()) {
            notice->SetText(WithoutTags(problem->Text()));
            notice->object.SetActive(true);
        }
        co_return ShowMaps();
    }
    list->Clear();
    details->ShowNothing();
    trouble->SetActive(true);
    chooseName->object.SetActive(ShowsOwnMaps() && !MainMenuController::IsInLobby() &&
                                 CoreUser::instance->GetNickName().empty());
    troubleText->SetText(WithoutTags(maps.Problem().Text()));
}

// ---- What is seen

void MapBrowser::ShowMaps() {
    shown = found;
    std::erase_if(shown,
                  [&](const wsMapInfo& map) { return hidden.contains(ValueOf<GameType>(map.MapType)); });
    list->Fill(shown, [this](SceneObject& row, const wsMapInfo& map) { ShowRow(row, map); });
    const auto before = std::ranges::find(shown, *chosen, &wsMapInfo::MapId);
    Choose(before != shown.end() ? static_cast<int>(before - shown.begin()) : shown.empty() ? -1 : 0);
}

void MapBrowser::ShowRow(SceneObject& row, const wsMapInfo& map) {
    row.SetName(map.MapName);
    row.Get<Text>()->SetPlainText(ShortName(map.MapName, LongestName));
    const std::shared_ptr<const Image> picture = object.Get<MapPictures>()->Find(map.MapId);
    if (picture)
        row.Get<Picture>()->SetImage(picture);
    else
        row.Get<Picture>()->SetPicture(NoPicture);
    row.FindChild("Mode")->Get<Text>()->SetIcon(SignOf(map.MapType));
    const Ref<SceneObject> award = row.FindChild("Award");
    award->SetActive(!MapDetails::SignOfAward(map).empty());
    award->Get<Text>()->SetIcon(MapDetails::SignOfAward(map));
}

void MapBrowser::ShowSigns() {
    for (const Sign& each : signs) {
        const bool isOpen = authorName.empty() && each.tab == *tab;
        each.button->SetSelected(isOpen);
        // Only the open one has room for its word.
        each.button->object.Get<Text>()->SetText(
            isOpen ? LocalizationManager::GetText(each.button->object.Name()) : "");
        if (const Ref<Tooltip> word = each.button->object.Get<Tooltip>())
            word->SetEnabled(!isOpen);
    }
    author->object.SetActive(!authorName.empty());
    author->object.Get<Text>()->SetPlainText(authorName);
    together->SetSelected(*kind == MapList::Coop);
    versus->SetSelected(*kind == MapList::Versus);
    for (const Filter& each : modes) {
        each.button->object.SetActive(IsVersus(each.mode) == (*kind == MapList::Versus));
        each.button->SetSelected(!hidden.contains(each.mode));
    }
}

void MapBrowser::Choose(int record) {
    list->Choose(record);
    if (record < 0)
        return details->ShowNothing();
    const wsMapInfo& map = shown.at(static_cast<std::size_t>(record));
    *chosen = map.MapId;
    details->Show(map);
}

const std::string& MapBrowser::SignOf(const std::string& mode) const {
    const auto found = std::ranges::find(modes, ValueOf<GameType>(mode), &Filter::mode);
    return modes.at(static_cast<std::size_t>(found - modes.begin())).sign.name;
}
