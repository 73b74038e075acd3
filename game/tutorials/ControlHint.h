#pragma once

#include <string>
#include <vector>

#include "engine/PerGame.h"
#include "engine/objects/SceneObject.h"
#include "game/player/Controls.h"

class ControllerButtonsController;

/// Shows a player one control and what it does, on the gear in use at every moment: in a headset its button
/// lights up on the controller in the hand, on a flat screen the one key stands below the crosshair.
///
///     ControlHint::Show(Controls::Deed::Fly, "Jump");
///
/// It is the only hint about controls while it is there. Every match has one; elsewhere nothing happens.
class ControlHint : public Component {
public:
    static void Describe(ClassOf<ControlHint>& it);

    static inline Instance<ControlHint> instance;

    /// In place of any before. The text is a key, and says what the control does, in a word or two. At a flat
    /// screen another deed may lead to the same: nobody there reaches for a belt.
    static void Show(Controls::Deed deed, const std::string& text,
                     Controls::Deed onScreen = Controls::Deed::None);
    static void Hide();
    /// The same, but before whatever `Show` shows, until `EndUrgent`.
    static void ShowUrgent(Controls::Deed deed, const std::string& text);
    static void EndUrgent() { ShowUrgent(Controls::Deed::None, ""); }
    /// None when nothing is shown.
    static Controls::Deed Shown();
    /// The player of a headset looks along a gun, and wants nothing else before the eyes.
    static bool IsPlayerAiming();

    // ---- Set by the template

    /// With a "Key" and a "Job".
    Ref<SceneObject> strip;
    /// The models of the two controllers.
    Ref<ControllerButtonsController> left, right;
    /// What else names controls, and gives way meanwhile.
    std::vector<Ref<SceneObject>> others;
    /// Comes and goes by itself at what can be boarded, but would say the same once more.
    Ref<SceneObject> boarding;

private:
    struct Hint {
        Controls::Deed deed = Controls::Deed::None, screenDeed = Controls::Deed::None;
        std::string text = {};
    };

    void OnCreated() override { instance = *this; }
    void OnLateFrame() override;

    const Hint& Now() const { return urgent.text.empty() ? usual : urgent; }
    /// On the gear in use; none while nothing is shown, or nobody could look.
    Controls::Deed DeedNow() const;
    void ShowKey(const Controls::Control& control) const;
    void LightButton(const Controls::Control& control, bool onBoth) const;

    Hint usual, urgent;
};
