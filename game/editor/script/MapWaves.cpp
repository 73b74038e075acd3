/*
 * Gives the page of waves its list for one stage at one difficulty and writes edits of it to the
 * `MapDraft`. A choice of stage or difficulty ends in `Show`, which first corrects both against
 * the map, then refills the controls and raises `Changed`. Reading goes from `Stage` through
 * `Written` to `Waves`, straight into the draft's record. Writing takes its path from `Part`, and
 * `Follow` listens to the draft to tell a removed wave from any other change.
 */
#include "game/editor/script/MapWaves.h"

#include <algorithm>

#include "engine/panels/List.h"
#include "engine/panels/Selector.h"
#include "game/editor/draft/MapDraft.h"
#include "game/editor/script/WaveDifficulties.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/foundation/utilities/FindIn.h"

namespace {

/// In the others, those of the first stage last for the whole match.
bool HasWavesForEachStage(const MapRecords::World& map) {
    const ModeTraits* mode = ModeCalled(map.mainGameMode);
    // A mode that `ModeCalled` does not know counts as one without stages.
    return mode && mode->isStaged;
}

const MapRecords::World& EditedMap() {
    return MapDraft::instance->Expected();
}

}  // namespace

void MapWaves::Describe(ClassOf<MapWaves>& it) {
    it.Inherits<WaveKeeper>();
    it.Field("stageLine", &MapWaves::stageLine);
    it.Field("stageButtons", &MapWaves::stageButtons);
    it.Field("difficultySelector", &MapWaves::difficultySelector);
}

void MapWaves::OnCreated() {
    stageButtons->Pressed.Add(*this, &MapWaves::ChangeCurrentStage);
    // The place is an index into `DifficultyNames`, so `Show` must give the titles in that same
    // order.
    difficultySelector->Changed.Add(
        *this, [this](int place) { ChangeDifficulty(MatchSettings::DifficultyNames[place]); });
}

void MapWaves::OnFirstFrame() {
    MapDraft::instance->Changed.Add(*this, &MapWaves::Follow);
    MapDraft::instance->Opened.Add(*this, &MapWaves::Show);
    LocalizationManager::OnLanguageChanged->Add(*this, &MapWaves::Show);
}

void MapWaves::OnEnabled() {
    Show();
}

// The part is a path in the record. With "stages/0/Waves/waves/2" and fewer waves than `count`,
// `Removed` is raised with 2. This has to come before `Show`, which sets `count` to the new size
// and so would hide the removal.
void MapWaves::Follow(const std::string& part) {
    const std::string own = Part() + "/";
    if (Waves().size() < count && part.starts_with(own))
        Removed.Raise(std::atoi(part.c_str() + own.size()));
    // Without its first letter the word is found in "mainDifficulty" as well as in a part that
    // begins with a small "d".
    if (part.starts_with("stages") || part.find("ifficult") != std::string::npos)
        Show();
}

void MapWaves::Show() {
    const MapRecords::World& map = EditedMap();
    const bool hasStages = HasWavesForEachStage(map), hasDifficulties = HasWrittenDifficulties(map);
    if (!hasStages)
        currentStage = 0;
    // A choice made earlier is dropped when the map has no written difficulties, so that `Written`
    // leads to the main waves again.
    if (!hasDifficulties || !Contains(MatchSettings::DifficultyNames, currentDifficulty))
        currentDifficulty = map.mainDifficulty;
    // Counted only now, since `Waves` depends on the stage and the difficulty settled above.
    count = Waves().size();

    stageLine->SetActive(hasStages || hasDifficulties);
    stageButtons->object.Parent()->SetActive(hasStages);
    stageButtons->Fill(int(map.stages.size()), [](SceneObject& button, int stage) {
        // Stages count from 0 in the record and from 1 for the player: place 0 is "Stage 1".
        button.SetName("Stage " + std::to_string(stage + 1));
        button.Get<Text>()->SetText(std::to_string(stage + 1));
    });
    stageButtons->Choose(currentStage);
    std::vector<std::string> titles;
    for (const std::string& name : MatchSettings::DifficultyNames)
        titles.push_back(LocalizationManager::GetText(name));
    difficultySelector->object.SetActive(hasDifficulties);
    difficultySelector->SetTitles(titles);
    difficultySelector->ShowIndex(int(std::ranges::find(MatchSettings::DifficultyNames, currentDifficulty) -
                                      MatchSettings::DifficultyNames.begin()));
    Changed.Raise();
}

void MapWaves::ChangeCurrentStage(int stage) {
    currentStage = stage;
    Show();
}

void MapWaves::ChangeDifficulty(const std::string& name) {
    currentDifficulty = name;
    Show();
}

// ---- In the record

const MapRecords::WorldStage* MapWaves::Stage() const {
    const std::vector<MapRecords::WorldStage>& stages = EditedMap().stages;
    // Null when the map has no such stage. The pointer leads into the draft's own vector, so take
    // it anew after a change instead of keeping it.
    return currentStage < std::ssize(stages) ? &stages[std::size_t(currentStage)] : nullptr;
}

const WaveManagerConfig* MapWaves::Written() const {
    // The main difficulty has its waves in the stage itself; each other one is an entry of
    // `OtherDifficulties`, found by its name.
    const MapRecords::WorldStage* stage = Stage();
    if (!stage || currentDifficulty == EditedMap().mainDifficulty)
        return stage ? &stage->Waves : nullptr;
    return FindIn(stage->OtherDifficulties, &WaveManagerConfig::Difficulty, currentDifficulty);
}

std::string MapWaves::Part() const {
    const std::string stage = "stages/" + std::to_string(currentStage);
    const WaveManagerConfig* written = Written();
    // With nothing written for the chosen difficulty, this is the path of the main waves. `Add`
    // and `Replace` therefore ask `Written` first, or they would change the wrong list.
    if (!written || written == &Stage()->Waves)
        return stage + "/Waves/waves";
    // Subtracting works because `Written` points into this same vector. The second entry of stage
    // 1 gives "stages/1/OtherDifficulties/1/waves".
    const auto place = written - Stage()->OtherDifficulties.data();
    return stage + "/OtherDifficulties/" + std::to_string(place) + "/waves";
}

const std::vector<Wave>& MapWaves::Waves() const {
    // Static, so that the returned reference outlives the call when there is no list.
    static const std::vector<Wave> none;
    const WaveManagerConfig* written = Written();
    return written ? written->waves : none;
}

std::vector<WaveManagerConfig> MapWaves::Others() const {
    std::vector<WaveManagerConfig> others;
    if (!Stage() || !HasWrittenDifficulties(EditedMap()))
        return others;
    // The main waves stand outside `OtherDifficulties`, so they are added by hand, under the name
    // of the main difficulty.
    if (currentDifficulty != EditedMap().mainDifficulty)
        others.push_back({Stage()->Waves.waves, EditedMap().mainDifficulty});
    for (const WaveManagerConfig& other : Stage()->OtherDifficulties)
        if (other.Difficulty != currentDifficulty)
            others.push_back(other);
    std::erase_if(others, [](const WaveManagerConfig& other) { return other.waves.empty(); });
    return others;
}

std::string MapWaves::PlayedInstead() const {
    // Names the main difficulty only if another one is chosen, that one has no waves and the stage
    // has some.
    const std::string& main = EditedMap().mainDifficulty;
    return Waves().empty() && currentDifficulty != main && Stage() && Stage()->HasWaves() ? main : "";
}

void MapWaves::Change(int place, const Wave& wave) {
    MapDraft::instance->Change(Part() + "/" + std::to_string(place), wave);
}

void MapWaves::Add(const Wave& wave) {
    // "/-" appends to a list, which must exist already. For a difficulty without an entry,
    // `Replace` makes one that holds just this wave.
    if (Written())
        MapDraft::instance->Change(Part() + "/-", wave);
    else
        Replace({wave});
}

void MapWaves::Remove(int place) {
    MapDraft::instance->Remove(Part() + "/" + std::to_string(place));
}

void MapWaves::Replace(const std::vector<Wave>& waves) {
    // A new entry carries the name of its difficulty, by which `Written` finds it from then on.
    if (Written())
        MapDraft::instance->Change(Part(), waves);
    else
        MapDraft::instance->Change("stages/" + std::to_string(currentStage) + "/OtherDifficulties/-",
                                   WaveManagerConfig{waves, currentDifficulty});
}
