/*
 * Fills the selectors for a new map with titles in the current language, and makes the map from
 * what is chosen. The titles stand in the order of ModesOfMaps and of biomes, so that Create can
 * use a selector's index to find the value. The file is written first; then the map is noted,
 * chosen and opened.
 */
#include "game/editor/EditorPage.h"

#include <algorithm>

#include "engine/panels/Selector.h"
#include "engine/panels/TextField.h"
#include "engine/panels/Typing.h"
#include "game/editor/EditorTravel.h"
#include "game/editor/NewMap.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/menu/MainMenuController.h"
#include "game/online/maps/EditCommunityMapsListController.h"
#include "game/world/map/MapFolder.h"

void EditorPage::Describe(ClassOf<EditorPage>& it) {
    it.Field("name", &EditorPage::name);
    it.Field("mode", &EditorPage::mode);
    it.Field("biome", &EditorPage::biome);
    it.Field("biomes", &EditorPage::biomes);
    it.Method("Create", &EditorPage::Create);
}

void EditorPage::OnCreated() {
    LocalizationManager::OnLanguageChanged->Add(*this, &EditorPage::ShowChoices);
}

void EditorPage::ShowChoices() {
    std::vector<std::string> titles;
    for (const GameType type : ModesOfMaps)
        titles.push_back(LocalizationManager::GetText(std::string(NameOf(type))));
    mode->SetTitles(titles);
    titles.clear();
    for (const std::string& one : biomes)
        titles.push_back(LocalizationManager::GetText(one));
    biome->SetTitles(titles);
}

void EditorPage::Create() {
    const std::string title = name->Get();
    // This holds for an empty title as well. Either way the field opens for typing, and no map is
    // made.
    if (std::ranges::all_of(title, [](char letter) { return letter == ' '; }))
        return Typing::Current().Edit(name);
    const MapRecords::World map =
        NewMap(ModesOfMaps[std::size_t(mode->Index())], title, biomes.at(std::size_t(biome->Index())));
    try {
        // When writing fails, the player gets a message and Create ends, so that no map is noted
        // that has no file.
        PlaceForOwnMap(map.UID)({{map.UID + ".txt", MapRecords::World::ToJSON(map)}});
    } catch (const std::exception&) {
        return MainMenuController::instance->ShowMessage(LocalizationManager::GetText("ERROR"),
                                                         LocalizationManager::GetText("MapNotSaved"));
    }
    NoteOwnMap(map.UID);
    EditCommunityMapsListController::Choose(map.UID);
    EditOwnMap(map.UID);
}
