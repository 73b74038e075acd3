/*
 * Changes which waves a draft has written for its difficulties. Both functions read the map that
 * the draft expects, gather their edits and hand them over in a single Change, so that the setting
 * and the lists go together.
 */
#include "game/editor/script/WaveDifficulties.h"

#include <algorithm>

#include "engine/data/Records.h"
#include "game/editor/draft/MapDraft.h"

void ChangeMainDifficulty(const std::string& name) {
    MapDraft& draft = *MapDraft::instance;
    const std::string before = draft.Expected().mainDifficulty;
    if (name == before)
        return;
    std::vector<MapRecords::WorldStage> stages = draft.Expected().stages;
    PartChanges together{{"mainDifficulty", ToJson(name)}};
    // Without written lists there is nothing to exchange, so only the name changes.
    if (!HasWrittenDifficulties(draft.Expected()))
        stages.clear();
    for (std::size_t number = 0; number < stages.size(); ++number) {
        MapRecords::WorldStage& stage = stages[number];
        std::vector<WaveManagerConfig>& others = stage.OtherDifficulties;
        // A copy, since the main list may be overwritten below.
        const std::vector<Wave> main = stage.Waves.waves;
        if (const auto written = std::ranges::find(others, name, &WaveManagerConfig::Difficulty);
            written != others.end()) {
            stage.Waves.waves = written->waves;
            others.erase(written);
        }
        // From Normal to Hard, Hard's list becomes the main one and the former one is filed under
        // Normal. If Hard has none, the main list stays and Normal gets a copy. An empty list is
        // not filed.
        if (!main.empty())
            others.push_back({main, before});
        const std::string part = "stages/" + std::to_string(number);
        together.push_back({part + "/Waves", ToJson(WaveManagerConfig{stage.Waves.waves, name})});
        together.push_back({part + "/OtherDifficulties", ToJson(others)});
    }
    draft.Change(together);
}

void DropOtherDifficulties(const std::string& setting, bool value) {
    MapDraft& draft = *MapDraft::instance;
    PartChanges together{{setting, ToJson(value)}};
    for (std::size_t number = 0; number < draft.Expected().stages.size(); ++number)
        together.push_back({"stages/" + std::to_string(number) + "/OtherDifficulties", "[]"});
    draft.Change(together);
}
