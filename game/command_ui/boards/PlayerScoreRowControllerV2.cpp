#include "game/command_ui/boards/PlayerScoreRowControllerV2.h"

#include "engine/panels/Plate.h"
#include "engine/panels/Text.h"
#include "engine/text/NumberText.h"
#include "game/command_ui/boards/MuteButton.h"
#include "game/command_ui/boards/PlayerRowData.h"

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
    kills->SetText(Grouped(row.sheet.kills));
    deaths->SetText(Grouped(row.sheet.deaths));
    score->SetText(Grouped(row.score));
    object.Get<Plate>()->look = row.IsMe() ? Look::Emblem : Look::Well;
    if (thisToggle)
        thisToggle->SetPlayer(row);
}
