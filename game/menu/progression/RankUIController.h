#pragma once

#include "engine/panels/List.h"

/// Fills the list of all ranks, from the highest down, with the player's own lit.
class RankUIController : public Component {
public:
    static void Describe(ClassOf<RankUIController>& it) { it.Field("ranks", &RankUIController::ranks); }

    /// Its rows have the texts "Name" and "Points".
    Ref<List> ranks;

private:
    void OnEnabled() override;
};
