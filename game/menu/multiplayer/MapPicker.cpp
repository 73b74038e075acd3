#include "game/menu/multiplayer/MapPicker.h"

#include <algorithm>

#include "engine/content/Scenes.h"
#include "engine/network/Network.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/menu/multiplayer/MultiplayerMenu.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/multiplayer/sessions/SessionProperties.h"

void MapPicker::Describe(ClassOf<MapPicker>& it) {
    it.Field("picture", &MapPicker::picture);
    it.Field("maps", &MapPicker::maps);
}

void MapPicker::OnFirstFrame() {
    const std::string& here = Game::Current()->scenes.Active().Name();
    for (const MultiplayerMenu::LevelAssets& level : MultiplayerMenu::instance->levelAssets)
        if (level.sceneName != here)
            levels.push_back(level.sceneName);
    maps->Changed.Add(*this, &MapPicker::Choose);
    LocalizationManager::OnLanguageChanged->Add(*this, &MapPicker::Show);
    Show();
    if (here == LobbyLevel) {
        network->PropertiesChanged.Add(*this, &MapPicker::Follow);
        Follow();
    }
}

void MapPicker::Choose(int index) {
    if (network->Client().IsOnline() && network->Room().IsMaster())
        RoomKeys::NextLevel.Write(levels.at(index));
    Show();
}

void MapPicker::Follow() {
    const auto chosen = std::ranges::find(levels, RoomKeys::NextLevel.Read());
    if (chosen == levels.end())
        return;
    maps->ShowIndex(static_cast<int>(chosen - levels.begin()));
    Show();
}

void MapPicker::Show() {
    std::vector<std::string> titles;
    for (const std::string& level : levels)
        titles.push_back(LocalizationManager::GetText(AppSettings::instance->GetMapName(level)));
    maps->SetTitles(titles);

    MultiplayerMenu& menu = *MultiplayerMenu::instance;
    menu.selectedLevel = levels.at(maps->Index());
    menu.mapTitle = AppSettings::instance->GetMapName(menu.selectedLevel);
    picture->SetPicture(menu.GetMapImage(menu.selectedLevel));
}
