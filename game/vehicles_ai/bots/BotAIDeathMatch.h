#pragma once

#include "engine/objects/SceneObject.h"
#include "game/vehicles_ai/bots/BotAI.h"
#include "game/vehicles_ai/bots/BotController.h"

/// Roams without rest, from one place beside a rival to the next.
class BotAIDeathMatch : public BotAI {
public:
    static void Describe(ClassOf<BotAIDeathMatch>&) {}

private:
    void CheckMission(BotController& bot) override;
};
