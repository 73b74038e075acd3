#pragma once

#include <string>
#include <vector>

#include "engine/PerGame.h"
#include "engine/objects/Component.h"
#include "engine/panels/Text.h"
#include "game/foundation/settings/GameModes.h"

/// Writes the word for loading, what is being loaded, and a tip, on a panel of the loading screen.
class TipGeneratorController : public Component {
public:
    static void Describe(ClassOf<TipGeneratorController>& it);

    Ref<Text> loadingText;
    Ref<Text> tipText;
    /// How many the language files have: "Tip0", "Tip1" and so on.
    int tips = 0;

    /// A tip that is of no use in other modes, if it names some, or to who has nobody on their side.
    struct Limit {
        int tip = 0;
        std::vector<GameType> modes;
        bool needsFriends = false;

        static void Describe(ClassOf<Limit>& it);
    };
    std::vector<Limit> limits;

    /// Any of those for the mode that is played. The world editor gets none, nor who has never played.
    void GenerateTip();
    /// Once it is clear where the way leads.
    void NamePlace();
    /// As numbers.
    std::vector<int> TipsFor(GameType mode) const;

private:
    void OnCreated() override;
    void OnEnabled() override { GenerateTip(); }

    static inline PerGame<int> lastTip{-1};
};
