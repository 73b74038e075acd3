#include "game/command_ui/hud/ScoreLine.h"

#include "engine/panels/Text.h"
#include "game/command_ui/boards/PlayerRowData.h"
#include "game/command_ui/boards/SideScores.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/match/GameControllerBase.h"
#include "game/match/modes/BasesMode.h"

void ScoreLine::Describe(ClassOf<ScoreLine>& it) {
    it.Field("content", &ScoreLine::content);
    it.Field("own", &ScoreLine::own);
    it.Field("rivals", &ScoreLine::rivals);
}

void ScoreLine::OnLateFrame() {
    constexpr float Interval = 0.5f;
    if ((untilNext -= FrameTime()) > 0)
        return;
    untilNext = Interval;
    content->SetActive(AppSettings::instance->IsPlayingInVersusMode() && GameControllerBase::IsRunning() &&
                       !MatchMode::Played<BasesMode>());
    if (!content->IsActiveSelf())
        return;
    const SideScores scores = SideScores::Of(PlayerRowData::OfRoom());
    own->SetText(LocalizationManager::GetNumber(scores.own));
    rivals->SetText(LocalizationManager::GetNumber(scores.rivals));
}
