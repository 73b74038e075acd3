#pragma once

#include <optional>

#include "engine/PerGame.h"
#include "engine/objects/Component.h"
#include "game/foundation/settings/MatchSettings.h"

/// Lets the selector on its object set the difficulty of the next match, which is kept.
class DifficultyChoice : public Component {
public:
    static void Describe(ClassOf<DifficultyChoice>&) {}

    /// What is chosen can be played at this one alone.
    std::optional<MatchSettings::Difficulty> only;
    /// Also waves of the player's own can be chosen.
    bool offersCustom = false;
    MatchSettings::Difficulty Chosen() const;

private:
    void OnFirstFrame() override;
    void OnFrame() override;
    void Choose(MatchSettings::Difficulty difficulty);
    void ShowTitles();

    int TitleCount() const;

    /// Also for who comes back from such a match. After a restart it is the last of the others.
    static inline PerGame<bool> isCustom;
};
