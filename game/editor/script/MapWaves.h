#pragma once

#include <string>

#include "game/editor/script/WaveKeeper.h"
#include "game/world/map/MapRecords.h"

class List;
class Selector;

/// The waves of the map that is edited: those of one stage at one difficulty. Both are chosen on its page.
class MapWaves : public WaveKeeper {
public:
    static void Describe(ClassOf<MapWaves>& it);

    // ---- Set by the template

    /// What they are chosen with; each is hidden where there is no choice.
    Ref<SceneObject> stageLine;
    Ref<List> stageButtons;
    Ref<Selector> difficultySelector;

    void ChangeCurrentStage(int stage);
    void ChangeDifficulty(const std::string& name);

    const std::vector<Wave>& Waves() const override;
    std::vector<WaveManagerConfig> Others() const override;
    std::string PlayedInstead() const override;
    void Change(int place, const Wave& wave) override;
    void Add(const Wave& wave) override;
    void Remove(int place) override;
    void Replace(const std::vector<Wave>& waves) override;

private:
    void OnCreated() override;
    void OnFirstFrame() override;
    void OnEnabled() override;

    void Follow(const std::string& part);
    void Show();

    const MapRecords::WorldStage* Stage() const;
    /// None until something is written for that difficulty.
    const WaveManagerConfig* Written() const;
    /// Where they are in the record.
    std::string Part() const;

    int currentStage = 0;
    /// That of the map, until the player chooses another.
    std::string currentDifficulty;
    /// Tells a change from a removal.
    std::size_t count = 0;
};
