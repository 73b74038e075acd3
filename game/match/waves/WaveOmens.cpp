#include "game/match/waves/WaveOmens.h"

#include "game/match/GameControllerBase.h"
#include "game/match/WaveManager.h"

void WaveOmens::Describe(ClassOf<WaveOmens>& it) {
    it.Field("omens", &WaveOmens::omens);
}

void WaveOmens::OnFrame() {
    const Ref<SceneObject> shown = Shown();
    for (const Ref<SceneObject>& omen : omens)
        if (omen && omen->IsActiveSelf() != (omen == shown))
            omen->SetActive(omen == shown);
}

Ref<SceneObject> WaveOmens::Shown() const {
    const WaveManager& director = *GameControllerBase::instance->waveManager;
    const bool isAwaited = director.state == WaveManager::Spawnstate::GameStarting ||
                           director.state == WaveManager::Spawnstate::CoolDown;
    const Wave& next = director.CurrentWave();
    const bool isFromOneSide =
        next.mainAttackOverride && next.mainAttackIndex >= 0 && next.mainAttackIndex < std::ssize(omens);
    return isAwaited && isFromOneSide && GameControllerBase::IsRunning() ? omens[next.mainAttackIndex]
                                                                         : nullptr;
}
