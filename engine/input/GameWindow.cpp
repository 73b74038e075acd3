#include "engine/input/GameWindow.h"

#include <SDL.h>
#include <SDL_syswm.h>
#include <X11/XKBlib.h>
#include <X11/extensions/Xrandr.h>
#include <unistd.h>

#include <atomic>
#include <csignal>
#include <stdexcept>
#include <thread>

namespace {

std::runtime_error Failure(const std::string& what) {
    return std::runtime_error(what + " " + SDL_GetError() + ".");
}

/// SDL closes the window at the other signals with which programs are ended. This one comes when a terminal
/// is closed, and at the end of a session.
void CloseWithTerminal() {
    const auto before = std::signal(SIGHUP, [](int) { std::raise(SIGTERM); });
    // Whoever has started the game wants it to go on.
    if (before == SIG_IGN)
        std::signal(SIGHUP, SIG_IGN);
    // What reads the game's messages may go first.
    std::signal(SIGPIPE, SIG_IGN);
}

std::atomic<bool> isScreenGone = false;
std::thread::id threadOfWindow;

/// Xlib would end the program at once, and nothing would be saved.
void OutliveScreen(SDL_Window* window) {
    threadOfWindow = std::this_thread::get_id();
    XSetIOErrorHandler([](Display*) {
        constexpr unsigned SecondsToSave = 20;
        if (!isScreenGone.exchange(true))
            alarm(SecondsToSave);
        // It still ends the program behind this, unless the connection is the window's own.
        while (std::this_thread::get_id() != threadOfWindow)
            pause();
        return 0;
    });
    SDL_SysWMinfo system;
    SDL_VERSION(&system.version);
    if (SDL_GetWindowWMInfo(window, &system))
        XSetIOErrorExitHandler(system.info.x11.display, [](Display*, void*) {}, nullptr);
}

SDL_SysWMinfo SystemOf(SDL_Window* window) {
    SDL_SysWMinfo system;
    SDL_VERSION(&system.version);
    if (!SDL_GetWindowWMInfo(window, &system) || system.subsystem != SDL_SYSWM_X11)
        throw std::runtime_error("Pictures can only be drawn into windows of X11.");
    return system;
}

/// The kind of event that tells of another keyboard layout; 0 where there is none.
int layoutEvent = 0;

/// SDL takes no notice when the player switches to another of the desktop's layouts.
void WatchLayout(SDL_Window* window) {
    Display* server = SystemOf(window).info.x11.display;
    if (!XkbQueryExtension(server, nullptr, &layoutEvent, nullptr, nullptr, nullptr))
        return;
    XkbSelectEventDetails(server, XkbUseCoreKbd, XkbStateNotify, XkbGroupStateMask, XkbGroupStateMask);
    SDL_EventState(SDL_SYSWMEVENT, SDL_ENABLE);
}

/// Tells SDL that the keys themselves have changed, upon which it reads them again.
void FollowLayout(const SDL_SysWMmsg& message, SDL_Window* window) {
    if (layoutEvent == 0 || message.msg.x11.event.type != layoutEvent)
        return;
    const SDL_SysWMinfo system = SystemOf(window);
    XEvent change{};
    change.xmapping.type = MappingNotify;
    change.xmapping.request = MappingKeyboard;
    XSendEvent(system.info.x11.display, system.info.x11.window, False, NoEventMask, &change);
}

SDL_Window* Open(const std::string& title, int width, int height) {
    // The click that brings the window to the front presses what it is on.
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
    // Left to itself SDL takes whatever there is, also a driver that shows nothing.
    SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "x11", SDL_HINT_OVERRIDE);
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0)
        throw std::runtime_error(
            "There is no screen for a window. The game needs a desktop with X11 or XWayland, which DISPLAY "
            "names.");
    SDL_Window* window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                                          width, height, SDL_WINDOW_RESIZABLE);
    if (!window) {
        const std::runtime_error failure = Failure("The window can't be opened.");
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        throw failure;
    }
    CloseWithTerminal();
    OutliveScreen(window);
    WatchLayout(window);
    return window;
}

void Close(SDL_Window* window) {
    // Nobody would answer.
    if (isScreenGone)
        return;
    SDL_DestroyWindow(window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

/// Of the display at this place, in pictures a second; 0 when the system doesn't tell. Most that are called
/// 60 show 59.9something: rounded, one picture of each few seconds would be shown twice.
float ExactRate(const SDL_SysWMinfo& system, const SDL_Rect& place) {
    Display* server = system.info.x11.display;
    int unused = 0;
    if (!XRRQueryExtension(server, &unused, &unused))
        return 0;
    const std::unique_ptr<XRRScreenResources, void (*)(XRRScreenResources*)> all(
        XRRGetScreenResourcesCurrent(server, DefaultRootWindow(server)), XRRFreeScreenResources);
    for (int i = 0; all && i < all->ncrtc; ++i) {
        const std::unique_ptr<XRRCrtcInfo, void (*)(XRRCrtcInfo*)> display(
            XRRGetCrtcInfo(server, all.get(), all->crtcs[i]), XRRFreeCrtcInfo);
        if (!display || display->x != place.x || display->y != place.y)
            continue;
        for (int j = 0; j < all->nmode; ++j) {
            const XRRModeInfo& mode = all->modes[j];
            if (mode.id != display->mode || mode.hTotal == 0 || mode.vTotal == 0)
                continue;
            const double lines = mode.vTotal * (mode.modeFlags & RR_DoubleScan ? 2.0 : 1.0) /
                                 (mode.modeFlags & RR_Interlace ? 2.0 : 1.0);
            return static_cast<float>(static_cast<double>(mode.dotClock) / (mode.hTotal * lines));
        }
    }
    return 0;
}

}  // namespace

GameWindow::GameWindow(const std::string& title, int width, int height)
    : window(Open(title, width, height), ::Close) {
    SDL_SetWindowMinimumSize(window.get(), 320, 200);
}

GameWindow::~GameWindow() = default;

void GameWindow::Update() {
    SDL_PumpEvents();
    SDL_Event event;
    while (SDL_PeepEvents(&event, 1, SDL_GETEVENT, SDL_FIRSTEVENT, SDL_KEYDOWN - 1) == 1) {
        isClosed |= event.type == SDL_QUIT;
        if (event.type == SDL_SYSWMEVENT)
            FollowLayout(*event.syswm.msg, window.get());
    }
    // Keys, mouse and game pads lie between these, for their sources to read. Nobody reads the rest.
    SDL_FlushEvents(SDL_FINGERDOWN, SDL_LASTEVENT);
    FollowDisplay();
}

void GameWindow::FollowDisplay() {
    SDL_DisplayMode mode{};
    const int number = SDL_GetWindowDisplayIndex(window.get());
    if (SDL_GetDesktopDisplayMode(number, &mode) != 0)
        mode.refresh_rate = 0;
    if (std::exchange(display, {number, mode.refresh_rate}) == std::pair{number, mode.refresh_rate})
        return;
    SDL_Rect place{};
    SDL_GetDisplayBounds(number, &place);
    const float exact = ExactRate(SystemOf(window.get()), place);
    refreshRate = exact > 0 ? exact : static_cast<float>(mode.refresh_rate);
}

bool GameWindow::HasLostScreen() const {
    return isScreenGone;
}

int GameWindow::Width() const {
    int width = 0;
    SDL_GetWindowSizeInPixels(window.get(), &width, nullptr);
    return width;
}

int GameWindow::Height() const {
    int height = 0;
    SDL_GetWindowSizeInPixels(window.get(), nullptr, &height);
    return height;
}

void GameWindow::Resize(int width, int height) {
    SDL_SetWindowSize(window.get(), width, height);
}

bool GameWindow::IsMinimised() const {
    return SDL_GetWindowFlags(window.get()) & SDL_WINDOW_MINIMIZED;
}

void GameWindow::SetFullScreen(bool on) {
    // It takes the screen as it is: no other resolution, and other windows stay within reach.
    SDL_SetWindowFullscreen(window.get(), on ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
}

void GameWindow::KeepMouse(bool inside) {
    SDL_SetWindowMouseGrab(window.get(), inside ? SDL_TRUE : SDL_FALSE);
}

bool GameWindow::HasFocus() const {
    return SDL_GetWindowFlags(window.get()) & SDL_WINDOW_INPUT_FOCUS;
}

void* GameWindow::Handle() const {
    return reinterpret_cast<void*>(SystemOf(window.get()).info.x11.window);
}
