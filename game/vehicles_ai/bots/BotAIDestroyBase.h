#pragma once

#include "engine/objects/SceneObject.h"
#include "game/vehicles_ai/bots/BotAI.h"
#include "game/vehicles_ai/bots/BotController.h"

/// Makes for the base of the other side, unless a rival is at its own. At first, one of several bots stays at
/// home, and walks about there.
class BotAIDestroyBase : public BotAI {
public:
    static void Describe(ClassOf<BotAIDestroyBase>&) {}

private:
    void CheckMission(BotController& bot) override;
    static bool StaysAtHome(const BotController& bot);
};
