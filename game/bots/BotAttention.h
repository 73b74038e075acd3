#pragma once

#include "engine/objects/SceneObject.h"

class BotController;
class ZelvorActor;

/// Turns a bot on whom a person would turn on: whoever shoots at it, or comes nearer than the one that it
/// fights, and is seen or heard. It takes bots before people. Its mind alone notices only who is close, and
/// would stay with the first until one of them is dead. The master decides.
class BotAttention : public Component {
public:
    static void Describe(ClassOf<BotAttention>&) {}

    /// A person who has just come into the match, or back into it, and still looks about.
    bool IsArriving(const ZelvorActor& rival) const;

private:
    void OnFirstFrame() override;

    void OnHit();
    void LookAround();
    /// It is before the bot's eyes, near enough to be heard, or has just shot at it.
    bool Notices(const ZelvorActor& rival) const;
    bool IsUnderFireOf(const ZelvorActor& rival) const;
    /// In metres, as if it were so far away: who shoots at the bot matters more, and buildings less.
    float Remoteness(const ZelvorActor& rival) const;

    Ref<BotController> bot;
    Ref<ZelvorActor> attacker;
    double attackedAt = -1000;
};
