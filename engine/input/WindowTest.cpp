/*
 * Puts events into SDL's queue and checks what the game's input makes of them, in a window on an
 * X11 screen. The fixture opens the window and gives the game a WindowInput and a GamePadInput as
 * sources. A test pushes events, calls Step, and then looks at `input` inside game.Do; whatever is
 * pushed between two Steps belongs to one frame. The later tests go beyond the queue: to the
 * focus, the size and closing of the window, a lost connection to the screen, and virtual pads.
 */
#include <SDL.h>
#include <SDL_syswm.h>
#include <gmock/gmock.h>
#include <sys/socket.h>

#include <csignal>
#include <cstdlib>

#include "engine/input/GamePadInput.h"
#include "engine/input/GameWindow.h"
#include "engine/input/WindowInput.h"
#include "engine/testing/TestGame.h"

namespace {

class InWindow : public testing::Test {
protected:
    void SetUp() override {
        // Skipping in SetUp also keeps the body of the test from running, so none of them meets a
        // null window.
        if (!std::getenv("DISPLAY"))
            GTEST_SKIP() << "There is no screen on this machine; run this below xvfb-run.";
        window = std::make_shared<GameWindow>("Test", 640, 480);
        game.Do([&] {
            input->sources = {std::make_shared<WindowInput>(window), std::make_shared<GamePadInput>()};
        });
        // The first Read takes over the layout of the machine. Having that behind it, a test can
        // set a layout of its own without seeing it replaced.
        Step();
    }

    void Step() {
        window->Update();
        game.Step();
    }

    // `code` is the place of the key and `meaning` what it types; they can disagree. No modifiers
    // are set, so this is never a shortcut. SDL copies the event into its queue.
    static void Push(Uint32 type, SDL_Scancode code, SDL_Keycode meaning, bool repeats = false) {
        SDL_Event event{};
        event.key = {.type = type, .repeat = repeats, .keysym = {.scancode = code, .sym = meaning}};
        SDL_PushEvent(&event);
    }
    static void PushText(const std::string& text) {
        SDL_Event event{};
        event.text.type = SDL_TEXTINPUT;
        // copy adds no zero at the end; the event is zeroed and its last byte left alone, which
        // ends the text.
        text.copy(event.text.text, sizeof event.text.text - 1);
        SDL_PushEvent(&event);
    }

    TestGame game;
    std::shared_ptr<GameWindow> window;
};

TEST_F(InWindow, KeysAreKnownByTheirPlaces) {
    // Mostly the ends of the runs in WindowInput's table, where a wrong count or order would show,
    // and the second of the two keys that are Enter.
    const struct {
        SDL_Scancode code;
        Key key;
    } cases[] = {
        {SDL_SCANCODE_A, Key::A},
        {SDL_SCANCODE_Z, Key::Z},
        {SDL_SCANCODE_1, Key::Digit1},
        {SDL_SCANCODE_0, Key::Digit0},
        {SDL_SCANCODE_F12, Key::F12},
        {SDL_SCANCODE_KP_2, Key::Keypad2},
        {SDL_SCANCODE_KP_0, Key::Keypad0},
        {SDL_SCANCODE_ESCAPE, Key::Escape},
        {SDL_SCANCODE_KP_ENTER, Key::Enter},
    };
    for (const auto& [code, key] : cases) {
        // Each key claims to type "a", so that only its scancode can lead to the right answer.
        Push(SDL_KEYDOWN, code, SDLK_a);
        Step();
        game.Do([&] { EXPECT_TRUE(input->Get(key).wentDown) << int(key); });
        Push(SDL_KEYUP, code, SDLK_a);
        Step();
        game.Do([&] { EXPECT_TRUE(input->Get(key).wentUp) << int(key); });
    }
}

TEST_F(InWindow, QuickTapsAreNotLost) {
    // Both events fall into one frame. The key is up when the frame looks at it, yet both changes
    // have to be told.
    Push(SDL_KEYDOWN, SDL_SCANCODE_F, SDLK_f);
    Push(SDL_KEYUP, SDL_SCANCODE_F, SDLK_f);
    Step();
    game.Do([] {
        const KeyState& key = input->Get(Key::F);
        EXPECT_TRUE(key.wentDown && key.wentUp && !key.isHeld);
    });
}

TEST_F(InWindow, TypingKeepsItsOrder) {
    PushText("é");
    Push(SDL_KEYDOWN, SDL_SCANCODE_BACKSPACE, SDLK_BACKSPACE);
    // A repeat gives another stroke, though the key doesn't go down anew.
    Push(SDL_KEYDOWN, SDL_SCANCODE_BACKSPACE, SDLK_BACKSPACE, true);
    // This must not show up as "<E>": the key types, and its "e" follows as text.
    Push(SDL_KEYDOWN, SDL_SCANCODE_E, SDLK_e);
    PushText("e");
    Push(SDL_KEYDOWN, SDL_SCANCODE_RIGHT, SDLK_RIGHT);
    Step();
    game.Do([] {
        std::string all;
        for (const Input::Stroke& stroke : input->strokes)
            all += stroke.text.empty() ? "<" + std::string(NameOf(stroke.key)) + ">" : stroke.text;
        EXPECT_EQ(all, "é<Backspace><Backspace>e<Right>");
    });
}

TEST_F(InWindow, PastesOnlyWhileATextIsEdited) {
    SDL_SetClipboardText("example.org");
    for (const bool isTyping : {false, true}) {
        // Has to be set before the Step, since the events are read against it.
        game.Do([&] { input->isTyping = isTyping; });
        SDL_Event event{};
        event.key = {.type = SDL_KEYDOWN,
                     .keysym = {.scancode = SDL_SCANCODE_V, .sym = SDLK_v, .mod = KMOD_LCTRL}};
        SDL_PushEvent(&event);
        Step();
        game.Do([&] {
            EXPECT_EQ(input->strokes.empty() ? "" : input->strokes[0].text, isTyping ? "example.org" : "");
        });
    }
}

TEST_F(InWindow, ShortcutsGoByTheLetterAndTypeNothing) {
    // `atZ` and `atV` are the signs that the places of Z and V type, `undoes` and `pastes` the
    // places where z and v are to be found, and `label` what is printed on the place of Z.
    const struct {
        const char* layout;
        char32_t atZ, atV;
        Key undoes, pastes;
        const char* label;
    } keyboards[] = {{"English", 'z', 'v', Key::Z, Key::V, "Z"},
                     {"German", 'y', 'v', Key::Y, Key::V, "Y"},
                     {"Dvorak", ';', 'k', Key::Slash, Key::Period, ";"},
                     {"Russian", U'я', U'м', Key::Z, Key::V, "Я"}};
    SDL_SetClipboardText("example.org");
    game.Do([] { input->isTyping = true; });
    for (const auto& [name, atZ, atV, undoes, pastes, label] : keyboards) {
        game.Do([&] {
            input->layout = {};
            input->layout.Set(Key::Z, atZ);
            input->layout.Set(Key::V, atV);
            // A sign below 'z' means that z has moved elsewhere: on the German keyboard to the
            // place of Y, in Dvorak to that of Slash. The Russian letters are above it and leave
            // no Latin z at all, so That has to fall back on the usual place.
            if (atZ < 'z')
                input->layout.Set(undoes, 'z');
            if (atV < 'v')
                input->layout.Set(pastes, 'v');
            EXPECT_EQ(input->layout.That(Key::Z), undoes) << name;
            EXPECT_EQ(input->layout.LabelsIn("Z"), label);
            // Small letters make this a word, so its capital C isn't looked up.
            EXPECT_EQ(input->layout.LabelsIn("Ctrl"), "Ctrl");
        });
        SDL_Event event{};
        event.key = {.type = SDL_KEYDOWN,
                     .keysym = {.scancode = pastes == Key::V ? SDL_SCANCODE_V : SDL_SCANCODE_PERIOD,
                                .sym = atV > 'z' ? SDL_Keycode(atV) : SDLK_v,
                                .mod = KMOD_LCTRL}};
        SDL_PushEvent(&event);
        // Keyboards without Latin letters may send text even with Control held. It has to be
        // dropped, being that of a shortcut.
        if (atV > 'z')
            PushText("м");
        Step();
        game.Do([&] {
            // One stroke and no more: the pasted text, with neither the key nor its letter beside
            // it.
            ASSERT_EQ(input->strokes.size(), 1) << name;
            EXPECT_EQ(input->strokes[0].text, "example.org");
        });
    }
}

TEST_F(InWindow, TheMouseCountsFromTheBottomLeft) {
    SDL_Event event{};
    // 20 from the top is the height less 21 from the bottom, and 5 downwards is a motion of -5.
    event.motion = {.type = SDL_MOUSEMOTION, .x = 10, .y = 20, .xrel = 3, .yrel = 5};
    SDL_PushEvent(&event);
    event.wheel = {.type = SDL_MOUSEWHEEL, .preciseY = 1.5f};
    SDL_PushEvent(&event);
    event.button = {.type = SDL_MOUSEBUTTONDOWN, .button = SDL_BUTTON_RIGHT};
    SDL_PushEvent(&event);
    Step();
    game.Do([&] {
        EXPECT_EQ(input->mouse.place, (Vector2{10, float(window->Height() - 21)}));
        EXPECT_EQ(input->mouse.motion, (Vector2{3, -5}));
        EXPECT_EQ(input->mouse.wheel, 1.5f);
        EXPECT_TRUE(input->Get(Key::MouseRight).wentDown);
    });
    // A frame without events: motion and wheel start again from nothing, while the button stays
    // held until it is let go.
    Step();
    game.Do([] {
        EXPECT_EQ(input->mouse.motion, Vector2());
        EXPECT_EQ(input->mouse.wheel, 0);
        EXPECT_TRUE(input->Get(Key::MouseRight).isHeld);
    });
}

TEST_F(InWindow, TheMouseComesBackWhereItWasBound) {
    const auto move = [this](int x, int y) {
        SDL_Event event{};
        event.motion = {.type = SDL_MOUSEMOTION, .x = x, .y = y};
        SDL_PushEvent(&event);
        Step();
    };
    move(10, 20);
    game.Do([] { input->cursor = Input::Cursor::Bound; });
    // The mouse is bound at the end of this frame, which remembers (10, 20) as the place to return
    // to.
    Step();
    move(300, 200);
    game.Do([] { input->cursor = Input::Cursor::Free; });
    Step();
    game.Do([&] {
        EXPECT_EQ(input->mouse.place, (Vector2{10, float(window->Height() - 21)}));
        input->cursor = Input::Cursor::Bound;
    });
    // To bring it back is no motion of the player's, even if a panel was open for one frame only.
    SDL_Event event{};
    // The way from (300, 200) back to (10, 20), as the warp would tell it. It arrives while the
    // motions are still being ignored, so the place is taken and the motion isn't.
    event.motion = {.type = SDL_MOUSEMOTION, .x = 10, .y = 20, .xrel = -290, .yrel = -180};
    SDL_PushEvent(&event);
    Step();
    game.Do([] { EXPECT_EQ(input->mouse.motion, Vector2()); });
}

TEST_F(InWindow, ABoundMouseTurnsNobodyWhileItIsUsedInAnotherWindow) {
    game.Do([] { input->cursor = Input::Cursor::Bound; });
    // Moves the mouse by 3 pixels and returns what the game was told of it.
    const auto motion = [this] {
        SDL_Event event{};
        event.motion = {.type = SDL_MOUSEMOTION, .xrel = 3};
        SDL_PushEvent(&event);
        Step();
        Vector2 told;
        game.Do([&] { told = input->mouse.motion; });
        return told;
    };
    // Tests that run beside this one have windows, too, and take the focus at any time.
    const auto motionWhile = [&](bool hasFocus) {
        SDL_Window* own = nullptr;
        // SDL numbers its windows from 1 upwards, and the fixture's is older than the other one
        // below, so the first number that leads to a window is the right one.
        for (Uint32 number = 1; !own; ++number)
            own = SDL_GetWindowFromID(number);
        // With 2 milliseconds a try, this waits a second at least before it gives up.
        for (int tries = 0; tries < 500; ++tries) {
            if (hasFocus)
                SDL_SetWindowInputFocus(own);
            SDL_Delay(2);
            Step();
            // The focus is looked at before and after the motion, and the answer counts only if it
            // was as wanted both times. Otherwise it may have changed in between, and the motion
            // proves nothing.
            const bool wasSo = window->HasFocus() == hasFocus;
            if (const Vector2 told = motion(); wasSo && window->HasFocus() == hasFocus)
                return told;
        }
        ADD_FAILURE() << "The focus never came or went: " << hasFocus;
        return Vector2();
    };
    EXPECT_EQ(motionWhile(true), (Vector2{3, 0}));
    // Opened to draw the focus away from the first window. It has to live until the last check is
    // done.
    const GameWindow other("Other", 320, 240);
    EXPECT_EQ(motionWhile(false), Vector2());
}

TEST_F(InWindow, ItCanBeResizedAndClosed) {
    EXPECT_EQ(window->Width(), 640);
    EXPECT_EQ(window->Height(), 480);
    EXPECT_NE(window->Handle(), nullptr);
    window->Resize(800, 500);
    // A window manager may take its time to resize, so this steps for up to about a second and
    // goes on as soon as the width is right.
    for (int wait = 0; wait < 100 && window->Width() != 800; ++wait) {
        SDL_Delay(10);
        Step();
    }
    EXPECT_EQ(window->Width(), 800);
    EXPECT_EQ(window->Height(), 500);

    EXPECT_FALSE(window->IsClosed());
    // The terminal is closed.
    std::raise(SIGHUP);
    // By default this signal ends the process. Here the test has to go on, and the window to count
    // as closed after a frame.
    Step();
    EXPECT_TRUE(window->IsClosed());
}

TEST_F(InWindow, TheGameOutlivesTheScreen) {
    // In a process with a connection of its own.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const auto losesScreen = [&] {
        SDL_SysWMinfo system;
        // SDL fills in the system's data only for a caller that has told its version.
        SDL_VERSION(&system.version);
        for (unsigned id = 1; !SDL_GetWindowWMInfo(SDL_GetWindowFromID(id), &system) && id < 100;)
            ++id;
        // Asked beforehand, so that a screen that was never there doesn't pass for one that was
        // lost.
        const bool hadScreen = !window->HasLostScreen();
        // Cuts the connection itself, whoever else holds the same socket, which is why the process
        // needs its own.
        shutdown(ConnectionNumber(system.info.x11.display), SHUT_RDWR);
        Step();
        // Leaves without destructors, which would still talk to the lost screen. 42 can't be
        // mistaken for the 1 with which Xlib ends a process by itself.
        std::_Exit(hadScreen && window->HasLostScreen() ? 42 : 0);
    };
    EXPECT_EXIT(losesScreen(), testing::ExitedWithCode(42), "");
}

// Returns the device index of the new pad, or a negative number when it fails.
int PlugInPad() {
    return SDL_JoystickAttachVirtual(SDL_JOYSTICK_TYPE_GAMECONTROLLER, SDL_CONTROLLER_AXIS_MAX,
                                     SDL_CONTROLLER_BUTTON_MAX, 0);
}

TEST_F(InWindow, WhoPullsOutAPadLeavesTheOtherOnesButtons) {
    // SDL otherwise drops what pads do while no window of the process has the focus.
    SDL_SetHint(SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS, "1");
    for (int pad = 0; pad < 2; ++pad)
        ASSERT_GE(PlugInPad(), 0) << SDL_GetError();
    // Lets the game open the pads first: SDL finds a joystick by its instance only once it is
    // open.
    Step();
    const auto press = [](int pad, SDL_GameControllerButton button) {
        SDL_JoystickSetVirtualButton(SDL_JoystickFromInstanceID(SDL_JoystickGetDeviceInstanceID(pad)), button,
                                     1);
    };
    press(0, SDL_CONTROLLER_BUTTON_A);
    press(1, SDL_CONTROLLER_BUTTON_B);
    Step();
    // Pulls out the pad that holds B while the other still holds A. Only B's key may be let go of.
    SDL_JoystickDetachVirtual(1);
    Step();
    game.Do([] {
        EXPECT_TRUE(input->Get(Key::RightLower).isHeld);
        EXPECT_FALSE(input->Get(Key::RightUpper).isHeld);
    });
    SDL_JoystickDetachVirtual(0);
    Step();
    game.Do([] { EXPECT_FALSE(input->Get(Key::RightLower).isHeld); });
}

TEST_F(InWindow, GamePadsAreTwoHands) {
    const int pad = PlugInPad();
    ASSERT_GE(pad, 0) << SDL_GetError();
    SDL_SetHint(SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS, "1");
    Step();
    SDL_Joystick* const stick = SDL_JoystickFromInstanceID(SDL_JoystickGetDeviceInstanceID(pad));
    ASSERT_TRUE(stick) << "the pad was not taken";

    // About 0.06 of the full way, little enough to count as rest.
    SDL_JoystickSetVirtualAxis(stick, SDL_CONTROLLER_AXIS_LEFTX, 2000);
    // SDL's sticks count downwards, so its least value is all the way up and has to arrive as 1.
    SDL_JoystickSetVirtualAxis(stick, SDL_CONTROLLER_AXIS_RIGHTY, SDL_JOYSTICK_AXIS_MIN);
    SDL_JoystickSetVirtualAxis(stick, SDL_CONTROLLER_AXIS_TRIGGERRIGHT, SDL_JOYSTICK_AXIS_MAX);
    SDL_JoystickSetVirtualButton(stick, SDL_CONTROLLER_BUTTON_LEFTSHOULDER, 1);
    Step();
    game.Do([] {
        EXPECT_EQ(input->Stick(Side::Left), Vector2()) << "that near the middle is rest";
        EXPECT_NEAR(input->Stick(Side::Right).y, 1, 0.01);
        EXPECT_TRUE(input->Get(Key::RightTrigger).wentDown);
        EXPECT_TRUE(input->Get(KeyOn(Side::Left, Key::LeftGrip)).isHeld);
        EXPECT_EQ(input->InUse(), Input::Device::GamePad);
    });

    // Nothing was let go of before, so the game itself has to bring the stick and the keys back to
    // rest.
    SDL_JoystickDetachVirtual(pad);
    Step();
    game.Do([] {
        EXPECT_EQ(input->Stick(Side::Right), Vector2()) << "pulled out while it was pushed";
        EXPECT_FALSE(input->Get(Key::RightTrigger).isHeld || input->Get(Key::LeftGrip).isHeld);
    });
}

}  // namespace
