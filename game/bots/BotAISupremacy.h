#pragma once

#include "engine/objects/SceneObject.h"
#include "game/bots/BotAI.h"
#include "game/bots/BotController.h"

class BaseActivator;

/// Goes from base to base, nobody's first and then the rivals', rather to those where no rival is about. It
/// captures each and buys a unit to hold it. On the way it helps its own that are under attack.
class BotAISupremacy : public BotAI {
public:
    static void Describe(ClassOf<BotAISupremacy>&) {}

private:
    void CheckMission(BotController& bot) override;
    Ref<BaseActivator> TargetBase(const BotController& bot) const;
    void SpawnNewUnitDelayed();

    /// The button of the base that it heads for.
    Ref<BaseActivator> lastObjective;
};
