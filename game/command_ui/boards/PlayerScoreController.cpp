/*
 * Puts one row onto one card: name, colour, icon and scores. The same class serves cards of
 * different make, so parts that a card may lack are tested before use, while the name is required.
 * The button for changing teams is left alone here; the menu that owns the card decides when it
 * shows and what it does.
 */
#include "game/command_ui/boards/PlayerScoreController.h"

#include "engine/panels/Button.h"
#include "engine/panels/Text.h"
#include "game/command_ui/boards/MuteButton.h"
#include "game/foundation/language/LocalizationManager.h"

void PlayerScoreController::Describe(ClassOf<PlayerScoreController>& it) {
    it.Field("nickName", &PlayerScoreController::nickName);
    it.Field("scoreCount", &PlayerScoreController::scoreCount);
    it.Field("combatScoreTxt", &PlayerScoreController::combatScoreTxt);
    it.Field("armyScoreTxt", &PlayerScoreController::armyScoreTxt);
    it.Field("mineralsCount", &PlayerScoreController::mineralsCount);
    it.Field("techScoreTxt", &PlayerScoreController::techScoreTxt);
    it.Field("joiningPanel", &PlayerScoreController::joiningPanel);
    it.Field("changeTeamBtn", &PlayerScoreController::changeTeamBtn);
    it.Field("mutePlayerToggle", &PlayerScoreController::mutePlayerToggle);
}

void PlayerScoreController::SetPlayerParams(const PlayerRowData& row) {
    // Kept for later, since InGameMenuUIController::ChangeTeam reads from the card whom to move.
    player = row;
    nickName->SetPlainText(row.name);
    nickName->SetColour(row.colour);
    nickName->SetIcon(row.RankIcon());
    if (joiningPanel)
        joiningPanel->SetActive(row.isJoining);
    // The mute button gets the whole row and decides itself whether to show.
    if (mutePlayerToggle)
        mutePlayerToggle->SetPlayer(row);

    // Skips a number for which the card has no text. The whole score passes through the same
    // double as the parts, without loss.
    const auto show = [](const Ref<Text>& text, double points) {
        if (text)
            text->SetText(LocalizationManager::GetNumber(points));
    };
    show(scoreCount, row.score);
    show(combatScoreTxt, row.sheet.combat);
    show(armyScoreTxt, row.sheet.Army());
    show(mineralsCount, row.sheet.minerals);
    show(techScoreTxt, row.sheet.Technology());
}
