/*
 * Fills the cards of the page from the catalogue and turns presses and pulls on them into things
 * of the map. ShowAllItems keeps pointers to the entries in `shown` and `shownAtHand`, in the
 * order of the cards, so that the number a list reports leads back to its entry. Presses and pulls
 * both end in SpawnItem, which checks the time and the room. The theme is kept in `editorMemory`,
 * and OnFrame follows the mouse and renews the counts of limited things.
 */
#include "game/editor/pages/InventoryEditorUI.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/Game.h"
#include "engine/input/Input.h"
#include "engine/panels/Box.h"
#include "engine/panels/Line.h"
#include "engine/panels/List.h"
#include "engine/panels/Selector.h"
#include "engine/text/NumberText.h"
#include "game/command_ui/menu/ContextualUIController.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/draft/EditorMemory.h"
#include "game/editor/draft/MapDraft.h"
#include "game/editor/ground/GroundTool.h"
#include "game/editor/things/EditorActor.h"
#include "game/editor/things/TableMouse.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/utilities/FindIn.h"

namespace {

std::string TitleOf(Catalogue::Theme theme) {
    return LocalizationManager::GetText("Theme" + std::string(NameOf(theme)));
}

/// "2/2" on the card of what a map may have only so often.
void ShowLimit(SceneObject& card, const Catalogue::Entry& entry) {
    // The limit is hidden for things without one and also while the map has none of them. With
    // most = 4, one thing shows "1/4" in the usual colour, and "4/4" has the warning colour.
    const Ref<SceneObject> limit = card.FindChild("Limit");
    const int count = entry.most > 0 ? Catalogue::instance->Count(entry) : 0;
    limit->SetActive(count > 0);
    limit->Get<Text>()->SetText(std::to_string(count) + "/" + std::to_string(entry.most));
    limit->Get<Text>()->SetColour(count < entry.most ? "text" : "warning");
}

/// Below the picture, in up to two lines.
void ShowName(SceneObject& card, const std::string& name, float height) {
    // An empty name takes back the foot and turns the text off, so the picture gets the whole
    // card.
    constexpr float Foot = 92, Size = 40;
    Box& box = *card.Get<Box>();
    box.foot = name.empty() ? 0 : Foot;
    box.SetSize({0, height});
    card.Get<Text>()->SetEnabled(!name.empty());
    card.Get<Text>()->SetSize(Size);
    card.Get<Text>()->SetText(name);
}

}  // namespace

void InventoryEditorUI::Describe(ClassOf<InventoryEditorUI>& it) {
    it.Field("things", &InventoryEditorUI::things);
    it.Field("atHand", &InventoryEditorUI::atHand);
    it.Field("themeSelector", &InventoryEditorUI::themeSelector);
    it.Field("themes", &InventoryEditorUI::themes);
    it.Field("thingsPanel", &InventoryEditorUI::thingsPanel);
    it.Field("themesPanel", &InventoryEditorUI::themesPanel);
    it.Field("about", &InventoryEditorUI::about);
}

void InventoryEditorUI::OnCreated() {
    // The handlers look into `shown` when they are called, so they are added once and still fit
    // after the lists were filled anew. The order of `shown` must stay that of the cards.
    things->Pressed.Add(*this, [this](int place) { SpawnItem(*shown.at(std::size_t(place))); });
    things->Pointed.Add(*this, [this](int place) { Explain(*shown.at(std::size_t(place))); });
    atHand->Pressed.Add(*this, [this](int place) { SpawnItem(*shownAtHand.at(std::size_t(place))); });
    atHand->Pointed.Add(*this, [this](int place) { Explain(*shownAtHand.at(std::size_t(place))); });
    for (const Ref<List>& list : {things, atHand})
        list->Left.Add(*this, [this](int) { ShowHint(); });
    // Both report an index into `offered`, since the titles and the theme cards are filled from it
    // in the same order.
    themes->Pressed.Add(*this, &InventoryEditorUI::ChangeItemsTheme);
    themeSelector->Changed.Add(*this, &InventoryEditorUI::ChangeItemsTheme);
    themeSelector->WordPressed.Add(*this, &InventoryEditorUI::ShowAllThemes);
    LocalizationManager::OnLanguageChanged->Add(*this, &InventoryEditorUI::ShowThemes);
}

// ShowThemes goes first: it may replace a remembered theme that is not offered here, and
// ShowAllItems filters by that theme.
void InventoryEditorUI::OnEnabled() {
    ShowThemes();
    ShowAllItems();
}

void InventoryEditorUI::OnFrame() {
    FollowPull();
    // `canPull` is empty while the name of a thing stands there, so the hint doesn't overwrite it.
    // Otherwise the hint is written anew when the mouse for the table comes or goes.
    if (canPull && *canPull != bool(TableMouse::instance))
        ShowHint();
    const int changes = MapDraft::instance->Changes();
    // The exchange stands first so that the new count is always remembered. Cards are renewed at
    // once after a change of the draft, and otherwise once a second in real time.
    if (std::exchange(changesShown, changes) == changes &&
        !Game::Current()->clock.HasReachedReal(nextRefresh))
        return;
    nextRefresh = Game::Current()->clock.RealNow() + 1;
    for (int place = 0; place < std::ssize(shown); ++place)
        if (shown[std::size_t(place)]->most > 0)
            things->Refresh(place);
}

// ---- Themes

void InventoryEditorUI::ShowThemes() {
    offered = Catalogue::instance->Themes();
    std::vector<std::string> titles;
    for (const Catalogue::Theme one : offered)
        titles.push_back(TitleOf(one));
    themeSelector->SetTitles(titles);
    // There are no rocks in space, but what stations are built of is there in every land.
    Catalogue::Theme& theme = editorMemory->theme;
    if (!Contains(offered, theme))
        theme = Catalogue::Theme::Space;
    themeSelector->ShowIndex(int(std::ranges::find(offered, theme) - offered.begin()));
}

// Also called for a press on a theme card, of which the selector knows nothing, so it is told
// here. ShowAllItems then brings back the panel of things.
void InventoryEditorUI::ChangeItemsTheme(int number) {
    editorMemory->theme = offered.at(std::size_t(number));
    themeSelector->ShowIndex(number);
    things->Clear();
    ShowAllItems();
}

void InventoryEditorUI::ShowAllThemes() {
    thingsPanel->SetActive(false);
    themesPanel->SetActive(true);
    themes->Fill(offered, [](SceneObject& card, Catalogue::Theme one) {
        const Catalogue& catalogue = *Catalogue::instance;
        // The picture is that of the first offered entry of the theme. The result of find_if is
        // used unchecked, so Themes must name only themes that have such an entry.
        const auto isFirst = [&](const Catalogue::Entry& entry) {
            return entry.theme == one && catalogue.IsOffered(entry);
        };
        catalogue.ShowPicture(*std::ranges::find_if(catalogue.entries, isFirst), *card.Get<Picture>());
        card.SetName(std::string(NameOf(one)));
        card.Get<Text>()->SetText(TitleOf(one));
    });
}

// ---- Things

void InventoryEditorUI::ShowAllItems() {
    constexpr int Rocks = 3, Plants = 5;
    thingsPanel->SetActive(true);
    themesPanel->SetActive(false);
    const Catalogue& catalogue = *Catalogue::instance;
    // The lists hold addresses within `catalogue.entries`, which must therefore stay where they
    // are while the page uses them.
    shown.clear();
    Entries rocks, plants;
    for (const Catalogue::Entry& entry : catalogue.entries) {
        if (!catalogue.IsOffered(entry))
            continue;
        if (entry.theme == editorMemory->theme)
            shown.push_back(&entry);
        // A common thing can be in both lists, as this doesn't depend on the theme. The first
        // three rocks and five plants in the order of the catalogue are taken, so at most 8 cards
        // are at hand.
        if (entry.isCommon && entry.kind == "Rocks" && std::ssize(rocks) < Rocks)
            rocks.push_back(&entry);
        if (entry.isCommon && entry.kind == "Plants" && std::ssize(plants) < Plants)
            plants.push_back(&entry);
    }
    shownAtHand = rocks;
    shownAtHand.insert(shownAtHand.end(), plants.begin(), plants.end());
    Show(*things, shown);
    Show(*atHand, shownAtHand);
    atHand->object.SetActive(!shownAtHand.empty());
    ShowHint();
}

void InventoryEditorUI::ShowHint() {
    canPull = bool(TableMouse::instance);
    about->SetText("<color=#B6C4CB>" +
                   LocalizationManager::GetText(*canPull ? "ChooseOrPullThing" : "ChooseThing") + "</color>");
}

// With 18 entries in 6 columns there are 3 rows of height 172; with 19 the height becomes 143 and
// a fourth row begins. Only zones give 3 wide columns with names, and so does an empty list, for
// which all_of is true.
void InventoryEditorUI::Show(List& list, const Entries& entries) const {
    // Where there are more than fit, the last row is cut in half, so that one sees it.
    constexpr std::size_t Fitting = 18;
    constexpr float High = 172, Lower = 143, Named = 160;
    // Their pictures are much the same.
    const bool areNamed = std::ranges::all_of(entries, &Catalogue::Entry::IsZone);
    const float height = areNamed ? Named : entries.size() > Fitting ? Lower : High;
    if (&list == things.Get())
        list.object.Get<Grid>()->columns = areNamed ? 3 : 6;
    // `height` and `areNamed` are copied, so the function doesn't depend on this call still
    // running.
    list.Fill(entries, [this, &list, height, areNamed](SceneObject& card, const Catalogue::Entry* entry) {
        // CardUnderMouse finds the entry by this name, so it has to be the id.
        card.SetName(entry->id);
        if (&list == things.Get())
            ShowName(card, areNamed ? entry->Name() : "", height);
        Catalogue::instance->ShowPicture(*entry, *card.Get<Picture>());
        ShowLimit(card, *entry);
    });
}

void InventoryEditorUI::Explain(const Catalogue::Entry& entry) {
    // Keeps OnFrame from putting the hint over the name while the pointer is at the card.
    canPull.reset();
    const std::string triangles =
        entry.triangles > 0 ? " <color=#B6C4CB>" + Grouped(entry.triangles) + "\u00A0<icon=triangles></color>"
                            : "";
    about->SetText("<b>" + entry.Name() + "</b>" + triangles);
}

// Gives nothing if the last try was less than 0.3 seconds ago, if the button has just pulled a
// card, or if the map has no room, which the player is then told. The time is noted before the
// room is checked, so a refusal also holds up the next try.
Ref<EditorActor> InventoryEditorUI::SpawnItem(const Catalogue::Entry& entry) {
    constexpr double BetweenTwo = 0.3;
    const Clock& clock = Game::Current()->clock;
    if (!clock.HasReachedReal(nextSpawn) || hasPulled)
        return {};
    nextSpawn = clock.RealNow() + BetweenTwo;
    const Catalogue::Room room = Catalogue::instance->RoomFor(entry);
    if (room != Catalogue::Room::Enough) {
        Catalogue::instance->Refuse(room);
        return {};
    }
    const Ref<EditorActor> added = WorldEditor::instance->Add(entry.id);
    // Whoever drags it next must not dig.
    GroundTool::instance->Rest();
    return added;
}

// ---- Pulling a card onto the land

void InventoryEditorUI::FollowPull() {
    // A pull begins with the button going down on a card, and is decided in the first frame in
    // which the mouse is no longer over the panels.
    const KeyState& left = input->Get(Key::MouseLeft);
    if (left.wentDown) {
        pulled = TableMouse::instance ? CardUnderMouse() : nullptr;
        pulledFrom = input->mouse.place;
    }
    // Stays true through the frame of the release, so that a press reported by that release adds
    // no second thing. It ends in the frame after, or with the next press.
    if (left.wentDown || !(left.isHeld || left.wentUp))
        hasPulled = false;
    if (!left.isHeld || !TableMouse::instance)
        pulled = nullptr;
    if (!pulled)
        return;
    const Vector2 way = input->mouse.place - pulledFrom;
    if (ContextualUIController::instance->Hides(input->mouse.place))
        return;
    // Taking the card out of `pulled` makes this happen once for each press. A way of (30, -80) is
    // scrolling and ends the pull for good, while (80, -30) goes on to add the thing.
    const Catalogue::Entry& entry = *std::exchange(pulled, nullptr);
    // Up and down one scrolls.
    if (std::abs(way.x) < std::abs(way.y))
        return;
    // However soon after a press, it is meant.
    nextSpawn = 0;
    if (const Ref<EditorActor> added = SpawnItem(entry))
        TableMouse::instance->PullOut(added);
    // Must come after SpawnItem, which refuses while this is set.
    hasPulled = true;
}

const Catalogue::Entry* InventoryEditorUI::CardUnderMouse() const {
    for (const Ref<List>& list : {things, atHand})
        for (const Ref<Button>& card : list->object.GetAllBelow<Button>())
            if (card->IsHovered())
                return Catalogue::instance->Find(card->object.Name());
    return nullptr;
}
