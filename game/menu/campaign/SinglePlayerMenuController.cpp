/*
 * Makes a card for each mission that has one, shows those of the current planet, and starts the
 * chosen mission. A choice made by card, by arrow or on opening ends in SetMapSelected, which
 * keeps the card, redraws the page through Show and raises MissionChosen. The cards must be made
 * before the first selection, because selecting searches them. What depends on the chosen
 * difficulty is brought up to date in OnFrame, not in Show.
 */
#include "game/menu/campaign/SinglePlayerMenuController.h"

#include <algorithm>

#include "engine/objects/Create.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/menu/CustomMode.h"
#include "game/menu/CustomWavesButton.h"
#include "game/menu/DifficultyChoice.h"
#include "game/menu/MainMenuController.h"
#include "game/menu/campaign/LevelProgress.h"
#include "game/menu/campaign/MissionDescriptionPanelController.h"
#include "game/menu/campaign/UILevelData.h"
#include "game/menu/multiplayer/MultiplayerMenu.h"

void SinglePlayerMenuController::Describe(ClassOf<SinglePlayerMenuController>& it) {
    it.Field("planets", &SinglePlayerMenuController::planets);
    it.Field("cardTemplate", &SinglePlayerMenuController::cardTemplate);
    it.Field("cards", &SinglePlayerMenuController::cards);
    it.Field("episodeTitle", &SinglePlayerMenuController::episodeTitle);
    it.Field("prevArrow", &SinglePlayerMenuController::prevArrow);
    it.Field("nextArrow", &SinglePlayerMenuController::nextArrow);
    it.Field("btnStartLevel", &SinglePlayerMenuController::btnStartLevel);
    it.Field("allowOtherPlayers", &SinglePlayerMenuController::allowOtherPlayers);
    it.Field("description", &SinglePlayerMenuController::description);
    it.Field("difficulty", &SinglePlayerMenuController::difficulty);
    it.Field("customWaves", &SinglePlayerMenuController::customWaves);
    it.Event("MissionChosen", &SinglePlayerMenuController::MissionChosen);
    it.Event("Left", &SinglePlayerMenuController::Left);
}

void SinglePlayerMenuController::OnFirstFrame() {
    prevArrow->Pressed.Add(*this, &SinglePlayerMenuController::SelectPrevPlanet);
    nextArrow->Pressed.Add(*this, &SinglePlayerMenuController::SelectNextPlanet);
    btnStartLevel->Pressed.Add(*this, [this] { StartMission(); });
    // Show fetches the page's texts and those of the cards again, so they change language without
    // a new choice.
    LocalizationManager::OnLanguageChanged->Add(*this, [this] { Show(); });
    MakeCards();
    SelectMissionToWin();
}

void SinglePlayerMenuController::OnEnabled() {
    // Null until the first frame has chosen a card. Later on, choosing the same card again redraws
    // its lock and stars from the present progress.
    if (lastMapSelected)
        SetMapSelected(lastMapSelected);
}

void SinglePlayerMenuController::OnFrame() {
    if (!lastMapSelected)
        return;
    const MatchSettings::LevelsData& level = lastMapSelected->level;
    difficulty->offersCustom = IsCustomModeAllowed(level.sceneName, level.defaultGameMode);
    description->ShowReward(MissionDescriptionPanelController::RewardOf(level, difficulty->Chosen()));
    const bool isCustom = difficulty->Chosen() == MatchSettings::Difficulty::Custom;
    customWaves->ShowFor(isCustom ? level.sceneName : "");
    // StartMission doesn't ask again whether the card is open, so this is what holds a locked
    // mission back. An open mission with Custom chosen also needs its custom mode unlocked.
    btnStartLevel->SetUsable(lastMapSelected->IsUnlocked() &&
                             (!isCustom || IsCustomModeUnlocked(level.sceneName)));
}

void SinglePlayerMenuController::MakeCards() {
    for (const AppSettings::LevelsData& level : AppSettings::instance->levels) {
        if (!HasMissionCard(level))
            continue;
        const Ref<UILevelData> card = Create(*cardTemplate, {.parent = cards})->Get<UILevelData>();
        card->object.SetName(level.sceneName);
        card->level = level;
        // Kept as a number so that it can be compared with CurrentPlanet.
        card->planet = NumberOfPlanet(level.planet);
        card->object.Get<Button>()->Pressed.Add(*this, [this, card] { SetMapSelected(card); });
        spLevelList.push_back(card);
    }
}

// A name that isn't in the list gives planets.size(), one past the last planet.
int SinglePlayerMenuController::NumberOfPlanet(const std::string& name) const {
    return static_cast<int>(std::ranges::find(planets, name) - planets.begin());
}

void SinglePlayerMenuController::SelectMissionToWin() {
    if (spLevelList.empty())
        return;
    // Only the planet is taken from here; SelectPlanet picks the card by its own ranking.
    if (const MatchSettings::LevelsData* toWin = MissionToWin())
        return SelectPlanet(NumberOfPlanet(toWin->planet));
    // Must come before SetMapSelected, whose Show draws the planet that is current.
    CurrentPlanet = spLevelList.back()->planet;
    SetMapSelected(spLevelList.back());
}

void SinglePlayerMenuController::SelectPlanet(int index) {
    // The last card's planet is the upper bound, so the levels must be listed in the order of
    // their planets. If that planet is 3, an index of 4 gives 3, and -1 gives 0.
    CurrentPlanet = std::clamp(index, 0, spLevelList.at(spLevelList.size() - 1)->planet);
    // The order of the names is the ranking, and the lowest wins. Among equals min_element takes
    // the first: cards that are Won, ToWin, ToWin and Locked rank 1, 0, 0 and 2, so the second is
    // chosen. On a planet that is all won, it is the first card.
    const auto wait = [&](const Ref<UILevelData>& card) {
        enum { ToWin, Won, Locked, Elsewhere };
        return card->planet != CurrentPlanet ? Elsewhere
               : !card->IsUnlocked()         ? Locked
               : IsToWin(card->level)        ? ToWin
                                             : Won;
    };
    SetMapSelected(*std::ranges::min_element(spLevelList, {}, wait));
}

void SinglePlayerMenuController::SetMapSelected(const Ref<UILevelData>& card) {
    // Stored before Show, which marks this card as selected and describes its mission.
    lastMapSelected = card;
    Show();
    MissionChosen.Raise(card->level.sceneName);
}

void SinglePlayerMenuController::StartMission() const {
    // One learns alone.
    if (IsFirstBattle(lastMapSelected->level))
        return MainMenuController::instance->Visit(lastMapSelected->level.sceneName);
    MultiplayerMenu& menu = *MultiplayerMenu::instance;
    menu.SelectLevel(lastMapSelected->level.sceneName);
    menu.StartSinglePlayerGame(difficulty->Chosen(), allowOtherPlayers->IsOn());
}

void SinglePlayerMenuController::Show() const {
    episodeTitle->SetText(LocalizationManager::GetText("PLANET") + ": " +
                          LocalizationManager::GetText(planets.at(CurrentPlanet)));
    prevArrow->SetUsable(CurrentPlanet > 0);
    nextArrow->SetUsable(CurrentPlanet < spLevelList.back()->planet);
    for (const Ref<UILevelData>& card : spLevelList) {
        card->object.SetActive(card->planet == CurrentPlanet);
        card->object.Get<Button>()->SetSelected(card == lastMapSelected);
        card->SetStatus();
    }
    if (!lastMapSelected)
        return;
    description->SetMissionDesc(lastMapSelected->level);
    allowOtherPlayers->object.SetActive(lastMapSelected->level.maxPlayers > 1);
}
