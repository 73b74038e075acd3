#include "game/command_ui/hud/MissionLine.h"

#include "engine/panels/Text.h"
#include "game/match/GameControllerBase.h"
#include "game/match/results/PlayedLevel.h"

void MissionLine::Describe(ClassOf<MissionLine>& it) {
    it.Field("line", &MissionLine::line);
}

void MissionLine::OnFrame() {
    constexpr float ReadingSeconds = 9;
    const bool isRunning = GameControllerBase::IsRunning();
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
