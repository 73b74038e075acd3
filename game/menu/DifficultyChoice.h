#pragma once

#include <optional>

#include "engine/objects/Component.h"
#include "game/foundation/settings/MatchSettings.h"

/// Lets the selector on its object set the difficulty of the next match, which is kept.
class DifficultyChoice : public Component {
public:
    static void Describe(ClassOf<DifficultyChoice>&) {}

    /// What is chosen can be played at this one alone.
    std::optional<MatchSettings::Difficulty> only;
    MatchSettings::Difficulty Chosen() const;

private:
    void OnFirstFrame() override;
    void OnFrame() override;
    void ShowTitles();
};
