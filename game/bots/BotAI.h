#pragma once

#include <optional>

#include "engine/maths/Vector.h"
#include "engine/objects/SceneObject.h"

class BotController;
class ZelvorCharacter;

/// What a bot goes for while it has nobody to fight. The master asks every second, so nothing has to be
/// handed to the next one.
class BotAI : public Component {
public:
    static void Describe(ClassOf<BotAI>&) {}

protected:
    /// While the match runs, and the bot lives and has no target.
    virtual void CheckMission(BotController& bot) = 0;
    static void SetDestination(BotController& bot, Vector3 place);
    /// A comrade is on the way there, and needs no second one.
    static bool IsTaken(const BotController& bot, Vector3 place);
    /// Somebody who is about that place.
    static Ref<ZelvorCharacter> RivalAt(const BotController& bot, Vector3 place);
    /// Where a rival is who is about that place, while the bot is near enough to help.
    static std::optional<Vector3> IntruderAt(const BotController& bot, Vector3 place);
    /// Its mind gives up for good where it finds no way at once, as it may not in the moment of a return.
    static bool IsUnderWay(const BotController& bot);
    /// It has stood for a moment where it went last.
    bool HasRested(const BotController& bot);

private:
    void OnFirstFrame() override { Repeat(0, 1, &BotAI::Think); }
    void Think();

    double leavesAt = 0;
};
