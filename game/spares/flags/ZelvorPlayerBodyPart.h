#pragma once

#include "game/spares/flags/ZelvorPlayer.h"

/// Marks a collider of a player's body. Kept for the older flag game.
class ZelvorPlayerBodyPart : public Component {
public:
    static void Describe(ClassOf<ZelvorPlayerBodyPart>&) {}

    /// None on a `ZelvorCharacter`.
    Ref<ZelvorPlayer> player;

private:
    void OnCreated() override { player = object.GetAbove<ZelvorPlayer>(); }
};
