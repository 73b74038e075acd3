/*
 * Writes the local player's figures and the state of the mineral deposits into the texts and bars
 * of the panel. `SetPlayerInfo` takes a single `ScoreSheet` and fills the texts from it, so the
 * sums on one page agree with their parts on the others. It then calls `ShowMineralSources`, which
 * gets its numbers from the deposits in the scene instead.
 */
#include "game/match/results/SinglePlayerScorePanel.h"

#include "engine/maths/Numbers.h"
#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "engine/panels/Bar.h"
#include "engine/panels/Text.h"
#include "game/actors/minerals/MineralSource.h"
#include "game/command_ui/boards/RowCopies.h"
#include "game/foundation/language/Filled.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/match/results/ScoreSheet.h"

void SinglePlayerScorePanel::Describe(ClassOf<SinglePlayerScorePanel>& it) {
    it.Field("combatTxt", &SinglePlayerScorePanel::combatTxt);
    it.Field("armyTxt", &SinglePlayerScorePanel::armyTxt);
    it.Field("resourcesTxt", &SinglePlayerScorePanel::resourcesTxt);
    it.Field("technologyTxt", &SinglePlayerScorePanel::technologyTxt);
    it.Field("totalScoreTxt", &SinglePlayerScorePanel::totalScoreTxt);
    it.Field("combatScoreTxt", &SinglePlayerScorePanel::combatScoreTxt);
    it.Field("combatKillsTxt", &SinglePlayerScorePanel::combatKillsTxt);
    it.Field("combatDeathsTxt", &SinglePlayerScorePanel::combatDeathsTxt);
    it.Field("builtStructuresTxt", &SinglePlayerScorePanel::builtStructuresTxt);
    it.Field("spawnedUnitsTxt", &SinglePlayerScorePanel::spawnedUnitsTxt);
    it.Field("gatheredMineralsTxt", &SinglePlayerScorePanel::gatheredMineralsTxt);
    it.Field("mineralsCollectionRatioTxt", &SinglePlayerScorePanel::mineralsCollectionRatioTxt);
    it.Field("mineralSourcesIndicator", &SinglePlayerScorePanel::mineralSourcesIndicator);
    it.Field("upgradesTxt", &SinglePlayerScorePanel::upgradesTxt);
    it.Field("repairedTxt", &SinglePlayerScorePanel::repairedTxt);
    it.Field("recycledTxt", &SinglePlayerScorePanel::recycledTxt);
}

void SinglePlayerScorePanel::SetPlayerInfo() {
    const ScoreSheet sheet = ScoreSheet::Of(network->Room().Me());
    // Combat and minerals come twice, once among the sums and once on the page with their details.
    const std::pair<Ref<Text>, double> figures[] = {
        {combatTxt, sheet.combat},
        {armyTxt, sheet.Army()},
        {resourcesTxt, sheet.minerals},
        {technologyTxt, sheet.Technology()},
        {totalScoreTxt, sheet.Total()},
        {combatScoreTxt, sheet.combat},
        {combatKillsTxt, sheet.kills},
        {combatDeathsTxt, sheet.deaths},
        {builtStructuresTxt, sheet.structures},
        {spawnedUnitsTxt, sheet.units},
        {gatheredMineralsTxt, sheet.minerals},
        {upgradesTxt, sheet.upgrades},
        {repairedTxt, sheet.repairs},
        {recycledTxt, sheet.recycling},
    };
    for (const auto& [text, value] : figures)
        text->SetText(LocalizationManager::GetNumber(value));
    ShowMineralSources();
}

// Goes through the deposits once, adding up the overall amounts while it makes the single bars.
void SinglePlayerScorePanel::ShowMineralSources() const {
    constexpr std::size_t MostBars = 9;
    // A whole of zero gives 0 instead of a division by zero, as when the scene has no deposits.
    // The parameters are `double`, so the integer amounts passed in aren't divided as integers.
    const auto share = [](double part, double whole) { return whole > 0 ? part / whole : 0; };
    const std::vector<Ref<MineralSource>> sources = FindAll<MineralSource>();
    RowCopies<Bar> bars;
    double extracted = 0, all = 0;
    for (const Ref<MineralSource>& source : sources) {
        // A deposit of 1000 with 250 left has given 750, and its bar stands at 0.75.
        const int taken = source->maxResources - source->currentResources;
        extracted += taken;
        all += source->maxResources;
        if (sources.size() <= MostBars)
            bars.Add(mineralSourcesIndicator)
                .SetValue(static_cast<float>(share(taken, source->maxResources)));
    }
    // Excludes the case in the loop, so there are either single bars or this one, never both. It
    // weighs deposits by size: 100 of 100 and 0 of 300 give 0.25, not one half. Without deposits
    // there is no bar at all.
    if (sources.size() > MostBars)
        bars.Add(mineralSourcesIndicator).SetValue(static_cast<float>(share(extracted, all)));
    // Cut off, not rounded, so that 100 percent appears only when everything has been extracted:
    // 999 of 1000 still reads 99.
    mineralsCollectionRatioTxt->SetText(
        Filled("Percent", std::to_string(Truncate(share(extracted * 100, all)))));
}
