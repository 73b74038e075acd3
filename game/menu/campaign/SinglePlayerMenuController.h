#pragma once

#include <string>
#include <vector>

#include "engine/panels/Button.h"
#include "engine/panels/Switch.h"
#include "engine/panels/Text.h"

class CustomWavesButton;
class DifficultyChoice;
class MissionDescriptionPanelController;
class UILevelData;

/// The campaign's page: one planet at a time, with a card for each of its missions.
class SinglePlayerMenuController : public Component {
public:
    static void Describe(ClassOf<SinglePlayerMenuController>& it);

    // Set by the template.
    /// Their names, in the campaign's order.
    std::vector<std::string> planets;
    Ref<SceneObject> cardTemplate, cards;
    Ref<Text> episodeTitle;
    Ref<Button> prevArrow, nextArrow, btnStartLevel;
    Ref<Switch> allowOtherPlayers;
    Ref<MissionDescriptionPanelController> description;
    Ref<DifficultyChoice> difficulty;
    Ref<CustomWavesButton> customWaves;

    /// With the scene of the mission that is now the chosen one.
    Event<std::string> MissionChosen;
    /// The page is no longer seen.
    Event<> Left;

    /// Its first mission that is open and not won becomes the chosen one. Where none is open, the first tells
    /// what waits there.
    void SelectPlanet(int index);
    /// With its planet; the last one when all are won. The page chooses it by itself when it opens for the
    /// first time.
    void SelectMissionToWin();
    void SelectNextPlanet() { SelectPlanet(CurrentPlanet + 1); }
    void SelectPrevPlanet() { SelectPlanet(CurrentPlanet - 1); }
    void SetMapSelected(const Ref<UILevelData>& card);

private:
    void OnFirstFrame() override;
    void OnEnabled() override;
    void OnFrame() override;
    void OnDisabled() override { Left.Raise(); }

    void MakeCards();
    int NumberOfPlanet(const std::string& name) const;
    void StartMission() const;
    void Show() const;

    int CurrentPlanet = 0;
    std::vector<Ref<UILevelData>> spLevelList;
    Ref<UILevelData> lastMapSelected;
};
