/*
 * Carries keyboard and mouse events from SDL's queue into Input. Read takes them in the order in
 * which they came and hands each to Take, which sets key states, adds strokes or moves the mouse;
 * the layout is followed at the first Read and whenever the keymap changes. Keys are found by
 * scancode, so by place, while shortcuts ask the layout where a letter is. After the events, Read
 * lets go of keys if the focus was lost and then applies the cursor that the game asked for.
 */
#include "engine/input/WindowInput.h"

#include <SDL.h>

#include <algorithm>
#include <optional>
#include <utility>

#include "engine/input/GameWindow.h"

namespace {

/// Keys that follow each other in the same order here and there.
struct Row {
    SDL_Scancode first;
    Key key;
    int count = 1;
};

// Each run relies on both enumerations having the same order, so a key put between two others in
// Key would shift the rest. The digits run from 1 to 0, with 0 last, as do those of the keypad.
constexpr Row rows[] = {
    {SDL_SCANCODE_A, Key::A, 26},
    {SDL_SCANCODE_1, Key::Digit1, 10},
    {SDL_SCANCODE_F1, Key::F1, 12},
    {SDL_SCANCODE_KP_1, Key::Keypad1, 10},
    {SDL_SCANCODE_LEFT, Key::Left},
    {SDL_SCANCODE_RIGHT, Key::Right},
    {SDL_SCANCODE_UP, Key::Up},
    {SDL_SCANCODE_DOWN, Key::Down},
    {SDL_SCANCODE_HOME, Key::Home},
    {SDL_SCANCODE_END, Key::End},
    {SDL_SCANCODE_PAGEUP, Key::PageUp},
    {SDL_SCANCODE_PAGEDOWN, Key::PageDown},
    {SDL_SCANCODE_INSERT, Key::Insert},
    {SDL_SCANCODE_DELETE, Key::Delete},
    {SDL_SCANCODE_ESCAPE, Key::Escape},
    {SDL_SCANCODE_TAB, Key::Tab},
    {SDL_SCANCODE_SPACE, Key::Space},
    {SDL_SCANCODE_RETURN, Key::Enter},
    {SDL_SCANCODE_KP_ENTER, Key::Enter},
    {SDL_SCANCODE_BACKSPACE, Key::Backspace},
    {SDL_SCANCODE_MINUS, Key::Minus, 5},
    {SDL_SCANCODE_SEMICOLON, Key::Semicolon, 2},
    {SDL_SCANCODE_COMMA, Key::Comma, 3},
    {SDL_SCANCODE_LSHIFT, Key::LeftShift},
    {SDL_SCANCODE_RSHIFT, Key::RightShift},
    {SDL_SCANCODE_LCTRL, Key::LeftControl},
    {SDL_SCANCODE_RCTRL, Key::RightControl},
    {SDL_SCANCODE_LALT, Key::LeftAlt},
    {SDL_SCANCODE_RALT, Key::RightAlt},
};

std::optional<Key> KeyOf(SDL_Scancode code) {
    // A scancode two past SDL_SCANCODE_A gives the key two past Key::A.
    for (const Row& row : rows)
        if (code >= row.first && code < row.first + row.count)
            return Key(int(row.key) + code - row.first);
    return {};
}

std::optional<Key> KeyOfButton(int button) {
    switch (button) {
        case SDL_BUTTON_LEFT:
            return Key::MouseLeft;
        case SDL_BUTTON_RIGHT:
            return Key::MouseRight;
        case SDL_BUTTON_MIDDLE:
            return Key::MouseMiddle;
    }
    return {};
}

/// Letters arrive once more as what they type.
bool Types(SDL_Keycode code) {
    // SDL gives keys that type a sign its Unicode number, and marks arrows, F keys and the like
    // with the mask. Backspace, Tab, Enter and Escape lie below the space; Delete, at 127, has to
    // be named.
    return code >= SDLK_SPACE && code != SDLK_DELETE && !(code & SDLK_SCANCODE_MASK);
}

/// AltGr also counts as Control on some keyboards, and types signs.
bool IsShortcut(const SDL_Keysym& key) {
    return (key.mod & KMOD_CTRL) && !(key.mod & (KMOD_RALT | KMOD_MODE));
}

bool AsksFor(Key letter, const SDL_Keysym& key, const Input& input) {
    // Compares places: where Y's place types Z, Control with that key asks for Z. A scancode
    // without a key is equal to none.
    return IsShortcut(key) && KeyOf(key.scancode) == input.layout.That(letter);
}

bool AsksToPaste(const SDL_Keysym& key, const Input& input) {
    return AsksFor(Key::V, key, input) || (key.sym == SDLK_INSERT && (key.mod & KMOD_SHIFT));
}

void Follow(KeyboardLayout& layout) {
    // Starts again from A to Z, so that no label of the former layout is left where the new one
    // types nothing.
    layout = {};
    for (const Row& row : rows)
        for (int i = 0; i < row.count; ++i) {
            const SDL_Keycode sign = SDL_GetKeyFromScancode(SDL_Scancode(row.first + i));
            if (Types(sign))
                layout.Set(Key(int(row.key) + i), char32_t(sign));
        }
}

void Take(const SDL_KeyboardEvent& event, Input& input) {
    const std::optional<Key> key = KeyOf(event.keysym.scancode);
    if (!key)
        return;
    const bool isDown = event.type == SDL_KEYDOWN;
    // Keys that type get no stroke here, since their text comes as an event of its own and would
    // count twice.
    if (isDown && !Types(event.keysym.sym))
        input.strokes.push_back({.key = *key});
    // A is such a key, so with Control it would leave no stroke at all.
    if (isDown && input.isTyping && AsksFor(Key::A, event.keysym, input))
        input.strokes.push_back({.key = Key::A});
    if (isDown && input.isTyping && AsksToPaste(event.keysym, input)) {
        // SDL hands over a copy of the clipboard, which has to go back through SDL_free.
        const std::unique_ptr<char, void (*)(void*)> pasted(SDL_GetClipboardText(), SDL_free);
        if (pasted && *pasted)
            input.strokes.push_back({.text = pasted.get()});
    }
    // Held keys repeat their strokes, but went down only once.
    if (!event.repeat)
        input.Set(*key, isDown ? 1 : 0);
}

void Take(const SDL_Event& event, int height, Input& input) {
    switch (event.type) {
        case SDL_KEYDOWN:
        case SDL_KEYUP:
            Take(event.key, input);
            break;
        case SDL_TEXTINPUT:
            input.strokes.push_back({.text = event.text.text});
            break;
        case SDL_KEYMAPCHANGED:
            Follow(input.layout);
            break;
        case SDL_MOUSEMOTION:
            // SDL counts from the top, the game from the bottom: in a window 480 high, 20 becomes
            // 459. Motion changes its sign for the same reason.
            input.mouse.place = {float(event.motion.x), float(height - 1 - event.motion.y)};
            input.mouse.motion += {float(event.motion.xrel), float(-event.motion.yrel)};
            break;
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
            if (const std::optional<Key> key = KeyOfButton(event.button.button))
                input.Set(*key, event.type == SDL_MOUSEBUTTONDOWN ? 1 : 0);
            break;
        case SDL_MOUSEWHEEL:
            input.mouse.wheel += event.wheel.preciseY;
            break;
    }
}

}  // namespace

WindowInput::WindowInput(std::shared_ptr<GameWindow> window) : window(std::move(window)) {}

void WindowInput::Read(Input& input) {
    const bool hasFocus = window->HasFocus();
    if (!std::exchange(knowsLayout, true))
        Follow(input.layout);
    SDL_Event event;
    // Takes only keyboard, text and mouse events. Those of windows and joysticks lie outside the
    // range and stay in the queue.
    while (SDL_PeepEvents(&event, 1, SDL_GETEVENT, SDL_KEYDOWN, SDL_JOYAXISMOTION - 1) == 1) {
        // A bound mouse is told of wherever on the screen it is used.
        const bool isElsewhere = cursor == Input::Cursor::Bound && !hasFocus;
        // Kept so that a motion can be undone below while the mouse settles; its place is still
        // taken.
        const Vector2 motion = input.mouse.motion;
        // Text follows the key that typed it, so the last key pressed tells whether the text
        // belongs to a shortcut.
        if (event.type == SDL_KEYDOWN)
            isShortcut = IsShortcut(event.key.keysym);
        // Letters that aren't Latin are typed even then.
        const bool isOfShortcut = event.type == SDL_TEXTINPUT && isShortcut;
        if ((event.type != SDL_MOUSEMOTION || !isElsewhere) && !isOfShortcut)
            Take(event, window->Height(), input);
        if (readsToSettle > 0)
            input.mouse.motion = motion;
    }
    readsToSettle = std::max(readsToSettle - 1, 0);

    // What is let go of elsewhere is never told.
    if (hadFocus && !hasFocus)
        for (int key = 0; key <= int(Key::MouseMiddle); ++key)
            input.Set(Key(key), 0);
    // Only the Read in which the focus goes releases the keys, not each one after it.
    hadFocus = hasFocus;

    // Comes after the events, so that the place remembered for a bound mouse is the latest.
    if (input.cursor != cursor)
        ChangeCursor(input);
}

void WindowInput::ChangeCursor(Input& input) {
    const bool wasBound = cursor == Input::Cursor::Bound;
    cursor = input.cursor;
    const bool isBound = cursor == Input::Cursor::Bound;
    SDL_SetRelativeMouseMode(isBound ? SDL_TRUE : SDL_FALSE);
    window->KeepMouse(cursor != Input::Cursor::Free);
    if (isBound) {
        boundAt = input.mouse.place;
    } else if (wasBound) {
        // This is told as a motion, perhaps only once the mouse turns a head again.
        constexpr int Enough = 4;
        // Read has already counted down for this frame, so the next four are the ones that ignore
        // motion.
        readsToSettle = Enough;
        // Set at once, as the event for the warp may come some frames later.
        input.mouse.place = boundAt;
        SDL_WarpMouseInWindow(nullptr, int(boundAt.x), window->Height() - 1 - int(boundAt.y));
    }
}
