#pragma once

#include "engine/panels/Bar.h"
#include "engine/panels/Text.h"

/// Shows the player's rank, and the way to the next. Each of its parts may be left out.
class RankDisplay : public Component {
public:
    static void Describe(ClassOf<RankDisplay>& it);

    /// Sign and number.
    Ref<Text> emblem;
    /// Sign and name.
    Ref<Text> rankName;
    /// "1,200 / 2,400"
    Ref<Text> experience;
    Ref<Bar> progress;

private:
    void OnFirstFrame() override;
    void Refresh();
};
