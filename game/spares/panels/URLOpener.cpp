/*
 * Hands a web address to the system's browser, and logs a warning when the address begins
 * otherwise or the browser can't be opened.
 */
#include "game/spares/panels/URLOpener.h"

#include <SDL.h>
#include "engine/classes/ClassOf.h"

#include "engine/log/Log.h"

void URLOpener::Describe(ClassOf<URLOpener>& it) {
    it.Method("OpenURL", &URLOpener::OpenURL);
}

void URLOpener::OpenURL(const std::string& url) {
    if (!url.starts_with("https://") && !url.starts_with("http://"))
        LogWarning(Path() + ": " + url + " is no page of the web");
    else if (SDL_OpenURL(url.c_str()) != 0)
        LogWarning("The browser can't be opened: " + std::string(SDL_GetError()));
}
