/*
 * Turns the choices on the menu's editor page into a new map. `ShowChoices` fills the biome cards
 * whenever the page is enabled or the language changes, and `Create` reads them together with
 * name, mode and switches. The map is then saved and opened, either alone or in a room for several
 * players.
 */
#include "game/editor/beginning/EditorPage.h"

#include <algorithm>

#include "engine/panels/List.h"
#include "engine/panels/Picture.h"
#include "engine/panels/Switch.h"
#include "engine/panels/TextField.h"
#include "game/editor/EditorTravel.h"
#include "game/editor/beginning/ModeChoice.h"
#include "game/editor/beginning/NewLand.h"
#include "game/editor/beginning/NewMap.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/utilities/Dice.h"
#include "game/menu/MainMenuController.h"
#include "game/online/maps/EditCommunityMapsListController.h"
#include "game/world/map/MapFolder.h"

namespace {

/// False if it can't be saved, which the player is told.
bool Write(MapRecords::World map) {
    try {
        PlaceForOwnMap(map.UID)(ShapeNewLand(map, unsigned(dice->Int(0, 1 << 30))));
    } catch (const std::exception&) {
        MainMenuController::instance->ShowMessage(LocalizationManager::GetText("ERROR"),
                                                  LocalizationManager::GetText("MapNotSaved"));
        return false;
    }
    // Reached only after saving has succeeded, so no missing map gets chosen.
    EditCommunityMapsListController::Choose(map.UID);
    return true;
}

}  // namespace

void EditorPage::Biome::Describe(ClassOf<Biome>& it) {
    it.Field("name", &Biome::name);
    it.Field("title", &Biome::title);
    it.Field("picture", &Biome::picture);
}

void EditorPage::Describe(ClassOf<EditorPage>& it) {
    it.Field("name", &EditorPage::name);
    it.Field("mode", &EditorPage::mode);
    it.Field("biomes", &EditorPage::biomes);
    it.Field("biomeCards", &EditorPage::biomeCards);
    it.Field("onlineEditSession", &EditorPage::onlineEditSession);
    it.Field("password", &EditorPage::password);
    it.Field("othersMayEdit", &EditorPage::othersMayEdit);
    it.Field("passwordToEdit", &EditorPage::passwordToEdit);
    it.Method("Create", &EditorPage::Create);
}

void EditorPage::OnCreated() {
    biomeCards->Pressed.Add(*this, [this](int biome) { biomeCards->Choose(biome); });
    onlineEditSession->Changed.Add(*this, [this](bool on) { password->object.SetActive(on); });
    LocalizationManager::OnLanguageChanged->Add(*this, &EditorPage::ShowChoices);
}

void EditorPage::OnFrame() {
    // Looked at in every frame, so the field also follows when the switch is set by code.
    passwordToEdit->object.SetActive(othersMayEdit->IsOn());
}

bool EditorPage::MayOthersEdit() const {
    // A switch that is on but hidden doesn't count.
    return othersMayEdit->object.IsActive() && othersMayEdit->IsOn();
}

void EditorPage::ShowChoices() {
    biomeCards->Fill(biomes, [](SceneObject& card, const Biome& biome) {
        card.SetName(biome.name);
        card.Get<Picture>()->SetPicture(biome.picture.name);
        card.Get<Text>()->SetText(LocalizationManager::GetText(biome.title));
    });
    // Keeps the choice when the cards are filled again. A negative index, with nothing chosen,
    // becomes 0, and `Create` relies on that when it indexes `biomes`.
    biomeCards->Choose(std::max(biomeCards->Chosen(), 0));
}

void EditorPage::Create() {
    const Biome& biome = biomes.at(std::size_t(biomeCards->Chosen()));
    // Who can't think of a name yet begins without, and changes it in the editor. Beside the tile "New map"
    // its own must read otherwise.
    std::string title = name->Get();
    // Also true for an empty name, as `all_of` holds when there is no letter to test.
    if (std::ranges::all_of(title, [](char letter) { return letter == ' '; }))
        title = FreeTitle(LocalizationManager::GetText(biome.title));
    const MapRecords::World map = NewMap(mode->Chosen(), title, biome.name);
    // Here saving is left to the callee, which learns from the result whether it worked. The
    // lambda holds its own copy of the map, so it may outlive this call.
    if (onlineEditSession->IsOn())
        EditNewMapTogether(map, password->Get(), [map] { return Write(map); });
    else if (Write(map))
        EditOwnMap(map.UID);
}
