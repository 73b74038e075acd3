#pragma once

#include <string>

#include "engine/panels/Text.h"
#include "game/foundation/settings/MatchSettings.h"

/// The card of a mission: its picture and mode, whether it is open, and how hard it was won.
class UILevelData : public Component {
public:
    static void Describe(ClassOf<UILevelData>& it);

    // Set by the template.
    Ref<Text> gameModeText, stars;
    /// Names the mission that opens this one.
    Ref<Text> lockText;

    // Set by whoever makes it.
    MatchSettings::LevelsData level;
    /// Counted from 0.
    int planet = 0;

    bool IsUnlocked() const;
    bool IsCompleted() const;
    void SetStatus() const;

    /// "MISSION 4" in the player's language.
    static std::string NumberOf(const MatchSettings::LevelsData& level);
};
