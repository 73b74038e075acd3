#include "game/command_ui/hud/ScoreLine.h"

#include <cmath>

#include "engine/panels/Text.h"
#include "game/actors/ZelvorActor.h"
#include "game/command_ui/boards/PlayerRowData.h"
#include "game/command_ui/boards/SideScores.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/match/GameControllerBase.h"
#include "game/match/modes/BasesMode.h"
#include "game/match/modes/GameControllerCTF.h"

namespace {

std::string ShareOf(Ref<SceneObject> gate) {
    const Ref<ZelvorActor> actor = ZelvorActor::Of(gate);
    return actor ? std::to_string(static_cast<int>(std::ceil(actor->HealthShare() * 100))) + "%" : "";
}

}  // namespace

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
    AppSettings::instance->gameType == GameType::CaptureTheFlag ? ShowGates() : ShowScores();
}

void ScoreLine::ShowScores() const {
    const SideScores scores = SideScores::Of(PlayerRowData::OfRoom());
    own->SetText(LocalizationManager::GetNumber(scores.own));
    rivals->SetText(LocalizationManager::GetNumber(scores.rivals));
}

void ScoreLine::ShowGates() const {
    const Ref<GameControllerCTF> mode = GameControllerBase::instance->object.Get<GameControllerCTF>();
    if (!mode)
        return;
    const bool isFirstSide = GameControllerBase::MyTeam() == 0;
    own->SetText(ShareOf(isFirstSide ? mode->TeamABase : mode->TeamBBase));
    rivals->SetText(ShareOf(isFirstSide ? mode->TeamBBase : mode->TeamABase));
}
