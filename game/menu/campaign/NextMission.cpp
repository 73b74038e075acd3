/*
 * Names the next mission on a button and opens it when that is pressed. The text is set on the
 * first frame and again when the language changes. Show and Open each ask for the mission anew, so
 * a press goes by the progress of that moment, even if the text is older.
 */
#include "game/menu/campaign/NextMission.h"

#include "engine/objects/Find.h"
#include "engine/panels/Button.h"
#include "engine/panels/Text.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/menu/MainMenuController.h"
#include "game/menu/campaign/LevelProgress.h"
#include "game/menu/campaign/SinglePlayerMenuController.h"
#include "game/menu/campaign/UILevelData.h"

void NextMission::OnFirstFrame() {
    object.Get<Button>()->Pressed.Add(*this, &NextMission::Open);
    LocalizationManager::OnLanguageChanged->Add(*this, &NextMission::Show);
    Show();
}

void NextMission::Show() {
    const MatchSettings::LevelsData* mission = MissionToWin();
    if (!mission)
        return object.Get<Text>()->SetText(LocalizationManager::GetText("FreeTheGalaxy"));
    const std::string number = UILevelData::NumberOf(*mission);
    // A mission without a number is named by its title alone, with no colon before it.
    object.Get<Text>()->SetText((number.empty() ? "" : number + ": ") +
                                LocalizationManager::GetText(mission->Title()));
}

void NextMission::Open() {
    const MatchSettings::LevelsData* mission = MissionToWin();
    // A newcomer has nothing to choose there.
    if (mission && IsFirstBattle(*mission))
        return MainMenuController::instance->Visit(mission->sceneName);
    // The page may still be hidden, so inactive objects are searched too, and the mission is
    // chosen before the tab opens.
    FindFirst<SinglePlayerMenuController>(Inactive::Include)->SelectMissionToWin();
    MainMenuController::instance->OpenTab(MainMenuController::Section::Campaign,
                                          mission ? "Missions" : "Galaxy");
}
