#pragma once

#include "engine/classes/ClassOf.h"
#include "engine/objects/Component.h"
#include "engine/scenery/GameScreen.h"

/// Says how far from the player things throw shadows, from its creation until another one says otherwise.
class ShadowDistance : public Component {
public:
    static void Describe(ClassOf<ShadowDistance>& it) {
        it.Field("shadowDistance", &ShadowDistance::shadowDistance);
    }

    /// In metres.
    float shadowDistance = 2000;

private:
    void OnCreated() override { gameScreen->quality.shadowDistance = shadowDistance; }
};
