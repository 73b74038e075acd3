#pragma once

#include <vector>

#include "game/foundation/scripts/DifficultPositioner.h"

/// Puts its object where the match's difficulty wants it; without such a place it stays.
class MineralPositioner : public Component {
public:
    static void Describe(ClassOf<MineralPositioner>& it) {
        it.Field("difficultPositions", &MineralPositioner::difficultPositions);
    }

    std::vector<DifficultPositioner> difficultPositions;

private:
    void OnFirstFrame() override;
};
