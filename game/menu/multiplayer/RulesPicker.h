#pragma once

#include <utility>
#include <vector>

#include "engine/panels/Button.h"
#include "engine/panels/List.h"
#include "engine/panels/Selector.h"
#include "engine/panels/Switch.h"
#include "engine/panels/Text.h"
#include "game/foundation/settings/GameModes.h"

class CustomWavesButton;

/// Chooses the mode of a match and its difficulty or length, in the settings. In the lobby all players see
/// what the master chooses.
class RulesPicker : public Component {
public:
    static void Describe(ClassOf<RulesPicker>& it);

    // These may be missing.
    /// A button for each mode that some level supports.
    Ref<List> modes;
    Ref<Text> description;
    /// Describes instead the mode that is pointed at.
    Ref<Text> tip;
    // Each is hidden, together with its parent, in modes that have no use for it.
    Ref<Selector> difficulty, length;
    /// What `length` offers.
    std::vector<int> minutes;
    // Where players fight each other.
    Ref<Switch> bots, aliens;
    /// Where they fight together: one purse, friendly fire, and a long wait for the dead. Stands with what
    /// only a game with others needs.
    Ref<Switch> squad;
    /// Where waves of the player's own can be chosen: then it takes the place of the description.
    /// `playButton` stands with the level.
    Ref<CustomWavesButton> customWaves;
    Ref<Button> playButton;

    /// By the player at this game.
    Event<> ModeChosen;

    void Show();
    void Choose(GameType mode);

    /// Bots, aliens and squad as this player last chose them, in the place of the rules of a duel or of
    /// somebody else's room.
    static void RestoreWishes();

private:
    void OnCreated() override;
    void OnEnabled() override;
    void OnFirstFrame() override;

    void Publish();
    void Follow();
    void ShowModes();
    void ShowCustomWaves();
    void ShowOptions();

    /// As `modes` has them.
    std::vector<GameType> offered;
    bool offersCustom = false;
};
