#include "game/command_ui/hud/MissionLine.h"

#include "engine/panels/Text.h"
#include "game/foundation/travel/LoadingCompositorManager.h"
#include "game/match/GameControllerBase.h"
#include "game/match/results/PlayedLevel.h"

void MissionLine::Describe(ClassOf<MissionLine>& it) {
    it.Field("line", &MissionLine::line);
}

void MissionLine::OnFrame() {
    constexpr float ReadingSeconds = 9;
    const Ref<LoadingCompositorManager> loading = LoadingCompositorManager::instance;
    // In a lobby, the match from which one has come is still running for a moment.
    const bool isRunning = GameControllerBase::IsRunning() && !(loading && loading->IsVisible());
    if (isRunning == std::exchange(wasRunning, isRunning))
        return;
    CancelDelays(&MissionLine::Hide);
    line->object.SetActive(isRunning);
    if (!isRunning)
        return;
    line->SetText(PlayedMission());
    Delay(ReadingSeconds, &MissionLine::Hide);
}

void MissionLine::Hide() {
    line->object.SetActive(false);
}
