#include "game/match/results/SinglePlayerScorePanel.h"

#include "engine/network/Network.h"
#include "engine/panels/Text.h"
#include "engine/text/NumberText.h"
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
    it.Field("upgradesTxt", &SinglePlayerScorePanel::upgradesTxt);
    it.Field("repairedTxt", &SinglePlayerScorePanel::repairedTxt);
    it.Field("recycledTxt", &SinglePlayerScorePanel::recycledTxt);
}

void SinglePlayerScorePanel::SetPlayerInfo() {
    const ScoreSheet sheet = ScoreSheet::Of(network->Room().Me());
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
        text->SetText(Grouped(value));
}
