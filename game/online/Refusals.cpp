/*
 * Gathers the web service's refusals into one text and shows it as a single message once the
 * player is in the menu with nothing else open.
 */
#include "game/online/Refusals.h"

#include "engine/panels/Paragraph.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/menu/MainMenuController.h"
#include "game/online/Fetched.h"

namespace {

/// A player in the hangar, who has nothing else to read first.
bool CanRead() {
    const Ref<MainMenuController> menu = MainMenuController::instance;
    return menu && !menu->IsInLobby() && !menu->genericPanel->IsOpen() &&
           menu->currentSection != MainMenuController::Section::FirstStart;
}

}  // namespace

void Refusals::OnCreated() {
    if (!instance)
        instance = *this;
}

void Refusals::Note(const char* what, const ServiceProblem& problem) {
    if (!problem.IsRefusal())
        return;
    const std::string text = LocalizationManager::GetText(what) + " " + WithoutTags(problem.Text());
    if (!told.insert(text).second)
        return;
    // A text that comes while the routine still waits joins the same message, so one routine is
    // enough. TellPlayer empties this string as it shows it, and a later refusal begins a new one.
    waiting += (waiting.empty() ? "" : "\n\n") + text;
    if (telling.IsDone())
        telling = Start(TellPlayer());
}

Routine Refusals::TellPlayer() {
    co_await Until(CanRead);
    MainMenuController::instance->ShowMessage(LocalizationManager::GetText("ERROR"),
                                              std::exchange(waiting, ""));
}
