/*
 * Asks for the maps of a tab or of an author, filters them and keeps one of them chosen. `Open`,
 * `OpenAuthor` and `SetKind` change what is wanted and lead through `AskAnew` to `Refresh`, which
 * starts `Load`. The answer goes into `found`, and `ShowMaps` copies to `shown` what the filters
 * let through. The records of the list are places in `shown`, so the two have to be filled
 * together. `tab`, `kind` and `chosen` are static and outlive the page, while the author and the
 * filters end with it.
 */
#include "game/online/maps/MapBrowser.h"

#include <algorithm>

#include "engine/panels/Tooltip.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/language/LocalizedTip.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/online/maps/MapDetails.h"
#include "game/online/maps/MapTile.h"

void MapBrowser::Sign::Describe(ClassOf<Sign>& it) {
    it.Field("tab", &Sign::tab);
    it.Field("button", &Sign::button);
}

void MapBrowser::Describe(ClassOf<MapBrowser>& it) {
    it.Field("signs", &MapBrowser::signs);
    it.Field("together", &MapBrowser::together);
    it.Field("versus", &MapBrowser::versus);
    it.Field("filters", &MapBrowser::filters);
    it.Field("title", &MapBrowser::title);
    it.Field("list", &MapBrowser::list);
    it.Field("loading", &MapBrowser::loading);
    it.Field("nothing", &MapBrowser::nothing);
    it.Field("notice", &MapBrowser::notice);
    it.Field("trouble", &MapBrowser::trouble);
    it.Field("troubleText", &MapBrowser::troubleText);
    it.Field("details", &MapBrowser::details);
    it.Method("Refresh", &MapBrowser::Refresh);
    it.Method("OpenFavourites", &MapBrowser::OpenFavourites);
}

void MapBrowser::OnCreated() {
    // The tab is copied into the handler, as `each` does not outlive the loop.
    for (const Sign& each : signs)
        each.button->Pressed.Add(*this, [this, tab = each.tab] { Open(tab); });
    // `place` counts the buttons of the filters, which `ShowFilters` made from `modes` in the same
    // order.
    filters->Pressed.Add(*this, [this](int place) { SwitchFilter(modes.at(std::size_t(place))); });
    together->Pressed.Add(*this, [this] { SetKind(MapList::Coop); });
    versus->Pressed.Add(*this, [this] { SetKind(MapList::Versus); });
    list->Pressed.Add(*this, &MapBrowser::Choose);
    object.Get<MapPictures>()->Arrived.Add(*this, [this](const std::string& uid) {
        // Looked for in `shown` and not in `found`, as only the maps shown have a row.
        const auto map = std::ranges::find(shown, uid, &wsMapInfo::MapId);
        if (map == shown.end())
            return;
        list->Refresh(static_cast<int>(map - shown.begin()));
        if (chosen->MapId == uid)
            details->ShowPicture();
    });
    LocalizationManager::OnLanguageChanged->Add(*this, &MapBrowser::ShowSigns);
}

// ---- What is asked for

void MapBrowser::Open(MapList::Tab to) {
    *tab = to;
    // `Refresh` prefers an author to a tab, so the name has to go before the tab can be seen.
    authorName.clear();
    AskAnew();
}

void MapBrowser::OpenAuthor(const std::string& name) {
    // The tab is left as it was, though no sign is lit while there is an author.
    authorName = name;
    AskAnew();
}

// This only sets what is shared and asks for nothing; the request follows when the page is
// enabled. With nothing chosen, the first map of the list will be.
void MapBrowser::BeginWithNewest(GameType mode) {
    *tab = MapList::Tab::New;
    *kind = TraitsOf(mode).IsVersus() ? MapList::Versus : MapList::Coop;
    *chosen = {};
}

void MapBrowser::SetKind(const MapList::Kind& to) {
    // `exchange` gives the kind from before. If Coop is pressed while Coop is lit, nothing is
    // asked for, and the row of filters opens or closes instead.
    if (std::exchange(*kind, to) == to) {
        filters->object.SetActive(!filters->object.IsActive());
        return ShowSigns();
    }
    AskAnew();
}

void MapBrowser::AskAnew() {
    // An empty list makes `Refresh` show the sign of loading, so the maps of the last tab are not
    // taken for those of the new one. `LeaveChosen` alone keeps the rows until the answer.
    list->Clear();
    LeaveChosen();
}

void MapBrowser::LeaveChosen() {
    *chosen = {};
    Refresh();
}

void MapBrowser::SwitchFilter(GameType mode) {
    // `erase` returns how many it took out. With 0 the mode was not hidden, so now it will be.
    if (hidden.erase(mode) == 0)
        hidden.insert(mode);
    ShowSigns();
    // Else what was found belongs to another tab.
    if (!loading->IsActiveSelf() && !trouble->IsActiveSelf())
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
    // The kind counts for both: an author's maps, too, are either for playing together or against
    // each other.
    asking =
        Start(Load(authorName.empty() ? MapList::Of(*tab, *kind) : MapList::OfAuthor(authorName, *kind)));
}

Routine MapBrowser::Load(MapList wanted) {
    co_await wanted;
    loading->SetActive(false);
    const auto maps = wanted.Maps();
    if (maps) {
        // All of them are kept, so that a filter can be switched without asking the service again.
        found = *maps;
        if (const std::optional<ServiceProblem> problem = wanted.MissingAnswer()) {
            // What to do about it would take the room of a row of maps.
            notice->SetText(problem->Text());
            notice->object.SetActive(true);
        }
        co_return ShowMaps();
    }
    // The chosen map itself is not forgotten, so a later attempt that succeeds can show it again.
    list->Clear();
    details->ShowNothing();
    trouble->SetActive(true);
    troubleText->SetText(maps.Problem().TextForMenu());
}

// ---- What is seen

void MapBrowser::ShowMaps() {
    shown = found;
    std::erase_if(shown,
                  [&](const wsMapInfo& map) { return hidden.contains(ValueOf<GameType>(map.MapType)); });
    // It depends on `found` and not on `shown`: with five maps found and all five hidden, the
    // filters are the reason.
    nothing->SetText(LocalizationManager::GetText(found.empty() ? "NoMapsHere" : "FiltersHideMaps"));
    list->Fill(shown, [this](SceneObject& row, const wsMapInfo& map) {
        ShowMapTile(row, map, *object.Get<MapPictures>());
    });
    // The list may be a new one, so the chosen map is looked for by its id. If it is there,
    // `Choose` also takes over its newer record.
    const auto before = std::ranges::find(shown, chosen->MapId, &wsMapInfo::MapId);
    if (before != shown.end())
        return Choose(static_cast<int>(before - shown.begin()));
    if (chosen->MapId.empty())
        return Choose(shown.empty() ? -1 : 0);
    // It was chosen in another list, perhaps on the way to this lobby.
    list->Choose(-1);
    // The same happens to a map that a filter has just hidden: no row is lit, but its details
    // stay.
    details->Show(*chosen);
}

void MapBrowser::ShowSigns() {
    for (const Sign& each : signs) {
        const bool isOpen = authorName.empty() && each.tab == *tab;
        each.button->SetSelected(isOpen);
        // The title already names the open tab, so its tooltip would only repeat that.
        if (const Ref<Tooltip> word = each.button->object.Get<Tooltip>())
            word->SetEnabled(!isOpen);
        // The name of the button's object is also the key of its text.
        if (isOpen)
            title->SetText(LocalizationManager::GetText(each.button->object.Name()));
    }
    // A player's name is neither translated nor read for tags.
    if (!authorName.empty())
        title->SetPlainText(authorName);
    together->SetSelected(*kind == MapList::Coop);
    versus->SetSelected(*kind == MapList::Versus);
    ShowFilters();
}

void MapBrowser::ShowFilters() {
    // Both sides are truth values: for Versus the versus modes are kept, for Coop all the others.
    modes = ModesThat([](const ModeTraits& mode) { return mode.IsVersus() == (*kind == MapList::Versus); });
    filters->Fill(modes, [this](SceneObject& button, GameType each) {
        const ModeTraits& mode = TraitsOf(each);
        button.SetName(mode.Name());
        button.Get<Text>()->SetIcon(mode.icon);
        button.Get<LocalizedTip>()->Explain(mode.Name());
        // `hidden` holds modes of both kinds, so a filter is still set when one comes back from
        // the other kind.
        button.Get<Button>()->SetSelected(!hidden.contains(each));
    });
}

void MapBrowser::Choose(int record) {
    list->Choose(record);
    // This empties the details but leaves `chosen` untouched.
    if (record < 0)
        return details->ShowNothing();
    const wsMapInfo& map = shown.at(static_cast<std::size_t>(record));
    *chosen = map;
    details->Show(map);
}
