#pragma once

#include "game/player/rig/RigTacticalView.h"

/// Decides when the hand menu opens and closes, and what the main hand holds meanwhile. A part of
/// `ZelvorPlayerController`.
class RigMenu : public RigTacticalView {
public:
    static void Describe(ClassOf<RigMenu>& it);

    // Neither does anything in a pause.
    /// Opened by hand, it is placed anew and brings the multitool; with `saveWeapons` the item that this
    /// displaces is remembered.
    void OpenContextualUI(bool manual, bool saveWeapons);
    /// With `restoreWeapon` the main hand gets back what it held before.
    void CloseContextualUI(bool restoreWeapon);

    // ---- What the buttons do
    // The thumbs' lower buttons: the right one is the hand menu's and the left one the selector's, unless the
    // player has swapped them.
    void RightThumbClicked();
    void LeftThumbClicked();
    /// Opens or closes the hand menu, or gives up a building that is being placed.
    void ContextualButtonClicked();
    /// Opens or closes the weapon selector. In the editor it switches the fine hands on and off, for who
    /// edits in the advanced mode.
    void WeaponSelectorClicked();
    /// Goes on after a pause. In hangar and lobby it leads back before the panels, and elsewhere it opens the
    /// hand menu on the game's page, or closes it.
    void MenuButtonClicked();
    /// The map shows while its button is held; for players who have chosen so, a press makes them giants.
    void PushMap(bool show);
    /// Closes or opens the microphone of the player's character.
    void MutePushTalkMic(bool muted);

    /// For who has stopped the match: lets it go on, and says whether it stood.
    bool EndPause();
    /// Nobody else has to wait for who plays alone.
    void PauseIfAlone() const;

protected:
    /// For who falls: gives up a building that is being placed, and closes every menu before the eyes. From
    /// above the fallen go on commanding.
    void LayDownCommands();

private:
    void ToggleContextualUI();
    void SetContextualHand() const;
    void ShowMap(bool show);
    void ToggleGiant();
    void RememberHeldItem();
    void GiveBackHeldItem();
};
