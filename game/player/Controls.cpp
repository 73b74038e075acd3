/*
 * Finds the control that does a deed, with the name or icon to show for it. At a flat screen the
 * answer comes straight from the table of jobs. With a headset, the table gives an action, the
 * bindings of the hands give the key for it, and the key becomes a part of the controller, which
 * is named after its make. Deeds that depend on sticks or on the way of reloading are decided in
 * `For` before that.
 */
#include "game/player/Controls.h"

#include <algorithm>
#include <string_view>

#include "engine/input/Input.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/interaction/VRInput.h"
#include "game/interaction/VRInteractor.h"
#include "game/player/ZelvorPlayerController.h"

namespace Controls {

namespace {

using Part = Control::Part;

// What is missing is an empty text and never null, since `For` reads the first character of key
// and mouse.
struct Job {
    Deed deed;
    /// Of a hand; none for what sticks and the menu's button do.
    const char* action;
    /// At a flat screen, as `content/input.json` has them.
    const char *key, *mouse;
};

// Each deed that is asked for needs a row, even an empty one, because `JobOf` uses what it finds
// without looking whether there was anything.
constexpr Job jobs[] = {
    {Deed::None, "", "", ""},
    {Deed::Fire, "ACTION", "", "mouse-left"},
    {Deed::Grip, "PICKUP_DROP", "G", ""},
    {Deed::Walk, "", "WASD", ""},
    {Deed::Turn, "", "", ""},
    {Deed::HandMenu, "TACTICAL", "E", ""},
    {Deed::Fly, "TELEPORT", "", "mouse-right"},
    {Deed::Reload, "TELEPORT", "R", ""},
    {Deed::Weapons, "OPEN_MENU", "1–6", ""},
    {Deed::Map, "PUSHTALK", "", ""},
    {Deed::GamePage, "", "Esc", ""},
    {Deed::FreeHand, "PICKUP_DROP", "", "mouse-middle"},
    {Deed::Distance, "PICKUP_DROP", "", "mouse-wheel"},
    {Deed::Scope, "", "", "mouse-middle"},
    {Deed::Lunge, "", "+ Shift", "mouse-left"},
    {Deed::Run, "", "Shift", ""},
    {Deed::Jump, "", "Space", ""},
    {Deed::Pulse, "", "Q", ""},
    {Deed::ViewFromAbove, "", "F", ""},
    {Deed::Adjust, "", "", "mouse-wheel"},
    {Deed::Order, "", "", "mouse-right"},
    {Deed::FireLeft, "", "", "mouse-right"},
    {Deed::Drive, "", "W S", ""},
    {Deed::Steer, "", "A D", ""},
    {Deed::Rise, "", "Space", ""},
    {Deed::Sink, "", "Ctrl", ""},
};

const Job& JobOf(Deed deed) {
    return *std::ranges::find(jobs, deed, &Job::deed);
}

// The same part has different keys on controllers with a pad and on others; the difference ends
// here.
Part PartOf(VRInput::Keys key) {
    using enum VRInput::Keys;
    switch (key) {
        case TRIGGER:
        case TRIGGER_OCULUS:
            return Part::Trigger;
        case GRIP:
        case GRIP_OCULUS:
            return Part::Grip;
        case AX_OCULUS:
            return Part::Lower;
        case MENU_OCULUS:
            return Part::Upper;
        case MENU:
            return Part::Menu;
        case PAD_TOP:
            return Part::PadTop;
        case PAD_BOTTOM:
            return Part::PadBottom;
        case PAD_CENTRE:
            return Part::PadMiddle;
        default:
            return Part::None;
    }
}

std::string_view MakeOf(Side hand) {
    // The value of `Side` is the index, so its order has to be that of the controllers. The view
    // points into the input's data and isn't meant to be kept.
    return input->headset.controllers[std::size_t(hand)];
}

bool Has(std::string_view make, Part part, Side hand) {
    // The simplest one stands in for all that nobody knows. The game's menu takes its second button.
    return make != "khr/simple_controller" || part == Part::Trigger ||
           (part == Part::Menu && hand == Side::Left);
}

/// With its name or its sign.
Control Named(Part part, Side hand) {
    const std::string_view make = MakeOf(hand);
    Control control{part, hand};
    // A grip on the simplest controller, for example, yields an empty control.
    if (!Has(make, part, hand))
        return {};
    const bool isLower = part == Part::Lower;
    // True unless it is taken back below, where a letter already tells the hand.
    control.isPaired = true;
    if (part == Part::Trigger) {
        control.icon = "trigger";
    } else if (part == Part::Grip) {
        control.icon = "grip";
    } else if (part == Part::Menu) {
        control.icon = make == "valve/index_controller" ? "pad-middle" : "menu-button";
    } else if (part == Part::Stick) {
        control.icon = "stick";
    } else if (part == Part::Pad) {
        control.icon = "pad";
    } else if (part == Part::PadMiddle) {
        control.icon = "pad-middle";
    } else if (part == Part::PadTop || part == Part::PadBottom) {
        control.icon = part == Part::PadTop ? "pad-top" : "pad-bottom";
    } else if (part == Part::Lower || part == Part::Upper) {
        if (make == "microsoft/motion_controller") {
            // Its pad has two halves that take the place of the buttons.
            control.icon = isLower ? "pad-bottom" : "pad-top";
        } else if (hand == Side::Right || make == "valve/index_controller") {
            // A and B belong to the right hand, except on the Index, which has them on both. There
            // the lower button of the left hand is a paired "A", while elsewhere it is an "X" that
            // needs no hand before it.
            control.name = isLower ? "A" : "B";
            control.isPaired = make == "valve/index_controller";
        } else {
            control.name = isLower ? "X" : "Y";
            control.isPaired = false;
        }
    }
    return control;
}

Control WithStick(const VRInteractor& hand) {
    // A Vive has a pad where the others have a stick.
    const bool isPad = hand.vrInput->hmdType() == VRInput::HMDType::VIVE;
    return Named(isPad ? Part::Pad : Part::Stick, hand.vrInput->controllerHand);
}

/// On the first of these hands that has it.
Control ByAction(std::string_view action, std::initializer_list<Ref<VRInteractor>> hands) {
    if (action.empty())
        return {};
    // The order of the hands decides: if both have the action, the first one is named.
    for (const Ref<VRInteractor>& hand : hands) {
        const VRInput& buttons = *hand->vrInput;
        const bool isPad = buttons.hmdType() == VRInput::HMDType::VIVE;
        // The bindings hold rows for both kinds of controllers. Keys that stand before
        // `TRIGGER_OCULUS` in the enum count for those with a pad, and that one and all after it
        // for the others, so a new key has to be put on the right side.
        for (const VRInput::Binding& row : buttons.VRActions)
            if (row.action == action && (row.key < VRInput::Keys::TRIGGER_OCULUS) == isPad)
                return Named(PartOf(row.key), buttons.controllerHand);
    }
    return {};
}

}  // namespace

Control For(Deed deed) {
    const AppSettings& settings = *AppSettings::instance;
    const Job& job = JobOf(deed);
    // This returns before the rig is touched, so none is needed at a flat screen.
    if (settings.FPSMode) {
        const bool hasKey = *job.key || *job.mouse;
        const std::string letters = input->layout.LabelsIn(job.key);
        // Keys are shown as the player's keyboard has them: WASD may come back as ZQSD and is then
        // used as it is. What comes back unchanged, such as "Space", is looked up in the player's
        // language.
        return {.part = hasKey ? Part::Key : Part::None,
                .name = letters == job.key ? LocalizationManager::GetText(job.key) : letters,
                .icon = job.mouse};
    }

    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    // The hand that doesn't turn walks, so both follow from this one answer.
    const bool leftTurns = rig.LeftStickTurns();
    const VRInteractor& turning = leftTurns ? *rig.LeftHand : *rig.RightHand;
    const VRInteractor& walking = leftTurns ? *rig.RightHand : *rig.LeftHand;
    // One button works the magazines of who reloads by hand, and the arc of all others.
    const bool worksMagazines = settings.preferredReloadMethod == AppSettings::PreferredReloadMethod::Manual;
    // The main hand comes first, as the one to name when both could do it.
    const auto byAction = [&] { return ByAction(job.action, {rig.MainHand(), rig.SecondaryHand()}); };
    switch (deed) {
        case Deed::Walk:
            return WithStick(walking);
        case Deed::Turn:
            return WithStick(turning);
        case Deed::Scope:
            return WithStick(*rig.MainHand());
        case Deed::GamePage:
            return Named(Part::Menu, Side::Left);
        case Deed::Reload: {
            // Only pads have a place of their own for it.
            const Control ownPlace = ByAction("MAGAZINE", {rig.RightHand});
            // Who doesn't reload by hand gets no control at all. Otherwise the place for magazines
            // wins, and without one it is the button that the table names.
            return !worksMagazines ? Control{} : ownPlace ? ownPlace : byAction();
        }
        case Deed::FreeHand:
            // The main hand is left out, since it would be found first for the same action.
            return ByAction(job.action, {rig.SecondaryHand()});
        case Deed::Fly:
            // `Fly` and `Reload` have the same action in the table. When the button is taken by
            // the magazines, the arc moves to the stick that turns.
            return worksMagazines ? WithStick(turning) : byAction();
        default:
            return byAction();
    }
}

}  // namespace Controls
