/*
 * Writes a player's name, rank sign, kills, deaths and score into a row of the versus board. One
 * call sets the whole row, so a copy of the hidden pattern needs nothing else before it can be
 * read.
 */
#include "game/command_ui/boards/PlayerScoreRowControllerV2.h"

#include "engine/panels/Plate.h"
#include "engine/panels/Text.h"
#include "game/command_ui/boards/MuteButton.h"
#include "game/command_ui/boards/PlayerRowData.h"
#include "game/foundation/language/LocalizationManager.h"

void PlayerScoreRowControllerV2::Describe(ClassOf<PlayerScoreRowControllerV2>& it) {
    it.Field("nickName", &PlayerScoreRowControllerV2::nickName);
    it.Field("kills", &PlayerScoreRowControllerV2::kills);
    it.Field("deaths", &PlayerScoreRowControllerV2::deaths);
    it.Field("score", &PlayerScoreRowControllerV2::score);
    it.Field("thisToggle", &PlayerScoreRowControllerV2::thisToggle);
}

void PlayerScoreRowControllerV2::SetPlayerParams(const PlayerRowData& row) {
    nickName->SetPlainText(row.name);
    nickName->SetIcon(row.RankIcon());
    kills->SetText(LocalizationManager::GetNumber(row.sheet.kills));
    deaths->SetText(LocalizationManager::GetNumber(row.sheet.deaths));
    score->SetText(LocalizationManager::GetNumber(row.score));
    // Both looks are set outright, so a row that is filled again for another player does not keep
    // the emblem.
    object.Get<Plate>()->look = row.IsMe() ? Look::Emblem : Look::Well;
    // Templates may leave out the mute button.
    if (thisToggle)
        thisToggle->SetPlayer(row);
}
