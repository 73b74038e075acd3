/*
 * Turns mouse, keyboard and game pad input into aiming, pressing, scrolling and typing on panels,
 * once a frame. OnFrame first settles who leads: a moved or clicked mouse takes over, while a key
 * that a panel used, or a headset in use beside a still mouse, makes the pointer rest. A pointer
 * that doesn't rest aims before it presses or scrolls, so that both reach what lies under it now.
 * Keys go to the current Typing in either state.
 */
#include "engine/pointing/DeskPointer.h"

#include <optional>

#include "engine/Game.h"
#include "engine/input/Input.h"
#include "engine/panels/Typing.h"
#include "engine/pointing/Feedback.h"
#include "engine/scenery/Camera.h"

namespace {

/// Units of a panel for a notch of the wheel.
constexpr float Notch = 100;
/// So long a mouse that lies still goes on pointing while somebody plays with their hands.
constexpr double SecondsBesideHands = 1;

struct Meaning {
    Key key;
    PanelKey means;
};

constexpr Meaning onKeyboard[] = {
    {Key::Left, PanelKey::Left},     {Key::Right, PanelKey::Right},   {Key::Up, PanelKey::Up},
    {Key::Down, PanelKey::Down},     {Key::Tab, PanelKey::Next},      {Key::Enter, PanelKey::Enter},
    {Key::Escape, PanelKey::Escape}, {Key::Delete, PanelKey::Delete}, {Key::Backspace, PanelKey::Backspace},
    {Key::Home, PanelKey::Home},     {Key::End, PanelKey::End},       {Key::A, PanelKey::All}};

constexpr Meaning onGamePad[] = {{Key::PadLeft, PanelKey::Left},     {Key::PadRight, PanelKey::Right},
                                 {Key::PadUp, PanelKey::Up},         {Key::PadDown, PanelKey::Down},
                                 {Key::RightLower, PanelKey::Enter}, {Key::RightUpper, PanelKey::Escape}};

std::optional<PanelKey> MeaningOf(Key key) {
    // This must come before the table, which knows Tab only as Next and would lose the step
    // backwards.
    if (key == Key::Tab && (input->Get(Key::LeftShift).isHeld || input->Get(Key::RightShift).isHeld))
        return PanelKey::Before;
    for (const Meaning& meaning : onKeyboard)
        if (meaning.key == key)
            return meaning.means;
    return {};
}

}  // namespace

void DeskPointer::OnCreated() {
    pointer.Felt.Add(*this, Hear);
}

void DeskPointer::OnFrame() {
    const KeyState& button = input->Get(Key::MouseLeft);
    const double now = Game::Current()->clock.RealNow();
    if (button.wentDown || input->mouse.motion != Vector2{}) {
        isResting = false;
        lastUse = now;
    } else if (input->InUse() == Input::Device::Headset && now - lastUse > SecondsBesideHands) {
        isResting = true;
    }
    // After the mouse has been looked at, so a key that a panel used wins even in a frame in which
    // the mouse moved.
    if (TakeKeys())
        isResting = true;
    // Read after the keys, since one of them may just have begun or ended the editing of a field.
    input->isTyping = bool(Typing::Current().Field());
    if (isResting) {
        Rest();
        return;
    }
    Aim();
    // A click can begin and end within one frame; one that began in another scene is none here.
    if (button.wentDown)
        pointer.SetPressed(true);
    if (!button.isHeld)
        pointer.SetPressed(false);
    // The sign turns round: two notches of +1 each scroll by -200 units.
    if (input->mouse.wheel != 0)
        pointer.Scroll(-input->mouse.wheel * Notch);
}

void DeskPointer::OnDisabled() {
    Rest();
    input->isTyping = false;
}

void DeskPointer::Aim() {
    const Vector2 window = Panels::Current().window;
    const Vector2 pixel = input->cursor == Input::Cursor::Bound ? window * 0.5f : input->mouse.place;
    if (pointer.AimAtPixel(pixel)) {
        distance = 0;
        return;
    }
    // Onlookers may have the window.
    const std::vector<Ref<Camera>> shown = Camera::AllFor(Camera::Output::Window);
    const Camera::Ray ray = (shown.empty() ? object.Get<Camera>() : shown.front())->RayThrough(pixel);
    distance = pointer.Aim(ray.origin, ray.direction);
}

void DeskPointer::Rest() {
    pointer.Rest();
    distance.reset();
}

bool DeskPointer::TakeKeys() {
    Typing& typing = Typing::Current();
    bool isUsed = false;
    for (const Input::Stroke& stroke : input->strokes) {
        // A stroke with text is typed and doesn't count as used, so typing alone leaves the mouse
        // pointing. It also means that A selects all only when its stroke carries no text.
        if (!stroke.text.empty())
            typing.Type(stroke.text);
        else if (const std::optional<PanelKey> key = MeaningOf(stroke.key))
            isUsed |= typing.Press(*key);
    }
    if (input->InUse() == Input::Device::GamePad)
        for (const Meaning& meaning : onGamePad)
            if (input->Get(meaning.key).wentDown)
                isUsed |= typing.Press(meaning.means);
    return isUsed;
}
