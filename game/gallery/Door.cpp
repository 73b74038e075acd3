/*
 * Loads another scene in the background, on a call or on the menu key.
 */
#include "game/gallery/Door.h"

#include "engine/content/Scenes.h"
#include "engine/input/Input.h"

void Door::Describe(ClassOf<Door>& it) {
    it.Field("back", &Door::back);
    it.Method("Open", &Door::Open);
    it.Method("GoBack", &Door::GoBack);
}

void Door::Open(const std::string& scene) {
    // The old value comes back from the exchange, so a second press while the scene loads does
    // nothing.
    if (!std::exchange(isOpen, true))
        Game::Current()->scenes.LoadInBackground(scene);
}

void Door::OnFrame() {
    if (!back.empty() && input->Get("Menu").wentDown)
        GoBack();
}
