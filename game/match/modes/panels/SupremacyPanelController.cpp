/*
 * Once a frame, first decides whether the panel is seen at all, then refreshes the gate icons and
 * the scores from the mode being played. It stores nothing between frames, so a change of mode or
 * holder shows in the next one.
 */
#include "game/match/modes/panels/SupremacyPanelController.h"

#include "engine/panels/Text.h"
#include "game/actors/ZelvorActor.h"
#include "game/match/GameControllerBase.h"
#include "game/match/modes/GameControllerSupremacy.h"
#include "game/match/modes/objects/GateTeamVisualizer.h"

void SupremacyPanelController::Describe(ClassOf<SupremacyPanelController>& it) {
    it.Field("content", &SupremacyPanelController::content);
    it.Field("warpGatesIcons", &SupremacyPanelController::warpGatesIcons);
    it.Field("scorePlayerTeam", &SupremacyPanelController::scorePlayerTeam);
    it.Field("scoreRivalTeam", &SupremacyPanelController::scoreRivalTeam);
}

void SupremacyPanelController::OnLateFrame() {
    content->SetActive(bool(MatchMode::Played<BasesMode>()));
    if (!content->IsActiveSelf())
        return;
    SetWarpgatesInfo();
    GetTimeScore();
}

void SupremacyPanelController::SetWarpgatesInfo() const {
    const auto gates = MatchMode::played ? std::ssize(MatchMode::played->stages) : 0;
    // Runs over the icons, not the gates: with 3 gates and 5 icons, icons 0 to 2 are shown and 3
    // and 4 hidden. Without a mode all are hidden.
    for (int gate = 0; gate < std::ssize(warpGatesIcons); ++gate) {
        warpGatesIcons[gate]->object.SetActive(gate < gates);
        warpGatesIcons[gate]->SetState(gate, GateTeamVisualizer::StatusOf(gate),
                                       GateTeamVisualizer::IsAttacked(gate));
    }
}

void SupremacyPanelController::GetTimeScore() const {
    const Ref<GameControllerSupremacy> mode = MatchMode::Played<GameControllerSupremacy>();
    scorePlayerTeam->object.SetActive(bool(mode));
    scoreRivalTeam->object.SetActive(bool(mode));
    if (!mode)
        return;
    // The comparison gives an index of 0 or 1: team 0 reads score 0 as its own and score 1 as the
    // rival's, and every other team the reverse.
    const int own = GameControllerBase::MyTeam() != 0;
    scorePlayerTeam->SetText(std::to_string(mode->ScoreOf(own)));
    scoreRivalTeam->SetText(std::to_string(mode->ScoreOf(1 - own)));
}
