#pragma once

#include "game/actors/orders/ControllableAbility.h"

/// Digs a tank in: it no longer moves, but sees and shoots twice as far.
class SiegeTankAbility : public ControllableAbility {
public:
    static void Describe(ClassOf<SiegeTankAbility>& it);

    /// Set by the template: shown while it is dug in, and while it is not. Either may be none.
    Ref<SceneObject> SiegePlatform, Tracks;

    void UseAbility() override;

private:
    void UseTankAbility(bool on);
};
