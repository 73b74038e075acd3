/*
 * Twice a second, decides whether the line is shown at all and, only if it is, writes both scores
 * and both life counts. The two life counts go through one helper, which hides a text that has no
 * number to tell.
 */
#include "game/command_ui/hud/ScoreLine.h"

#include "engine/panels/Text.h"
#include "game/command_ui/boards/SideScores.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/match/GameControllerBase.h"
#include "game/match/Lives.h"
#include "game/match/modes/BasesMode.h"

void ScoreLine::Describe(ClassOf<ScoreLine>& it) {
    it.Field("content", &ScoreLine::content);
    it.Field("own", &ScoreLine::own);
    it.Field("rivals", &ScoreLine::rivals);
    it.Field("ownLives", &ScoreLine::ownLives);
    it.Field("rivalsLives", &ScoreLine::rivalsLives);
}

void ScoreLine::OnLateFrame() {
    constexpr float Interval = 0.5f;
    // Starts at 0, so the first frame already fills the line instead of waiting half a second.
    if ((untilNext -= FrameTime()) > 0)
        return;
    untilNext = Interval;
    content->SetActive(AppSettings::instance->IsPlayingInVersusMode() && GameControllerBase::IsRunning() &&
                       !MatchMode::Played<BasesMode>());
    if (!content->IsActiveSelf())
        return;
    const SideScores scores = SideScores::Now();
    own->SetText(SideScores::Text(scores.own));
    rivals->SetText(SideScores::Text(scores.rivals));
    const int side = GameControllerBase::MyTeam();
    ShowLives(*ownLives, side);
    // The rival of side 0 is side 1, and that of any other side is side 0.
    ShowLives(*rivalsLives, side == 0 ? 1 : 0);
}

bool ScoreLine::TellsLives() {
    return AppSettings::instance->IsPlayingInTeams() && !MatchMode::Played<BasesMode>();
}

void ScoreLine::ShowLives(Text& text, int side) {
    // A negative number hides the text, while 0 lives still show.
    const int lives = TellsLives() ? LivesOf(side) : -1;
    text.object.SetActive(lives >= 0);
    text.SetText(std::to_string(lives));
}
