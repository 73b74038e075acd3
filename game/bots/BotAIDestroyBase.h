#pragma once

#include "engine/objects/SceneObject.h"
#include "game/bots/BotAI.h"
#include "game/bots/BotController.h"

class ZelvorActor;

/// Fights for the land between the bases at first. Then it makes for that of the other side, in turns
/// straight and by either flank. Before it is half way there, it turns on whoever shoots at its own. At
/// first, one of several bots stays at home, and walks about there.
class BotAIDestroyBase : public BotAI {
public:
    static void Describe(ClassOf<BotAIDestroyBase>&) {}

private:
    void CheckMission(BotController& bot) override;
    /// Who has hurt the gate a moment ago, from wherever.
    Ref<ZelvorActor> BesiegerOf(SceneObject& gate);
    static bool IsPastHalfway(const BotController& bot, Vector3 own, Vector3 rivals);
    static Vector3 NextOnTheWay(const BotController& bot, Vector3 own, Vector3 rivals);
    /// Anywhere between the gates, with room to meet the rivals.
    static Vector3 InTheMiddle(Vector3 own, Vector3 rivals);
    static bool StaysAtHome(const BotController& bot);

    int healthOfGate = 0;
    double besiegedAt = -1000;
};
