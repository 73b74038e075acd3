#pragma once

#include <utility>
#include <vector>

#include "engine/panels/Button.h"
#include "engine/panels/Selector.h"
#include "engine/panels/Text.h"
#include "game/match/GameModes.h"

/// Chooses the mode of a match and its difficulty or length, in the settings. In the lobby all players see
/// what the master chooses.
class RulesPicker : public Component {
public:
    static void Describe(ClassOf<RulesPicker>& it);

    Ref<Button> coopBtn, pvpBtn;
    /// One for each mode; those of the other kind are hidden.
    struct ModeButton {
        GameType mode{};
        Ref<Button> button;

        static void Describe(ClassOf<ModeButton>& it);
    };
    std::vector<ModeButton> modes;
    Ref<Text> description;
    // Each is hidden, together with its parent, in modes that have no use for it.
    Ref<Selector> difficulty, length;
    /// What `length` offers.
    std::vector<int> minutes;

private:
    void OnCreated() override;
    void OnEnabled() override;
    void OnFirstFrame() override;

    void ChooseKind(bool isVersus);
    void Choose(GameType mode);
    void Publish();
    void Follow();
    void Show();
};
