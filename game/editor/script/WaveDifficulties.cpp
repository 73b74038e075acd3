#include "game/editor/script/WaveDifficulties.h"

#include <algorithm>
#include <utility>

#include "game/editor/Deeds.h"
#include "game/editor/MapDraft.h"
#include "game/foundation/settings/AppSettings.h"

namespace {

/// What the game itself gives depends on it.
void PlayAt(AppSettings::Difficulty difficulty) {
    const AppSettings::Difficulty before = std::exchange(AppSettings::instance->difficulty, difficulty);
    if (Deeds::instance)
        Deeds::instance->Note({.takeBack = [before] {
            PlayAt(before);
            return true;
        }});
}

}  // namespace

void ChangeMainDifficulty(const std::string& name) {
    MapDraft& draft = *MapDraft::instance;
    const std::string before = draft.Map().mainDifficulty;
    if (name == before)
        return;
    std::vector<MapRecords::WorldStage> stages = draft.Map().stages;
    const bool areWritten = HasWrittenDifficulties(draft.Map());
    PlayAt(ValueOf<AppSettings::Difficulty>(name));
    draft.Change("mainDifficulty", name);
    for (std::size_t number = 0; areWritten && number < stages.size(); ++number) {
        MapRecords::WorldStage& stage = stages[number];
        std::vector<WaveManagerConfig>& others = stage.OtherDifficulties;
        const std::vector<Wave> main = stage.Waves.waves;
        if (const auto written = std::ranges::find(others, name, &WaveManagerConfig::Difficulty);
            written != others.end()) {
            stage.Waves.waves = written->waves;
            others.erase(written);
        }
        if (!main.empty())
            others.push_back({main, before});
        const std::string part = "stages/" + std::to_string(number);
        draft.Change(part + "/Waves", WaveManagerConfig{stage.Waves.waves, name});
        draft.Change(part + "/OtherDifficulties", others);
    }
}

void DropOtherDifficulties() {
    MapDraft& draft = *MapDraft::instance;
    for (std::size_t number = 0; number < draft.Map().stages.size(); ++number)
        draft.Change("stages/" + std::to_string(number) + "/OtherDifficulties",
                     std::vector<WaveManagerConfig>());
}
