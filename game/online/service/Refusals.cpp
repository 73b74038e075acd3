/*
 * Gathers what the service has refused and shows it in one dialog as soon as the player can read
 * it. Note sorts out problems with the name, which go to NameClaim, and those that are no refusal;
 * Tell drops repeated texts, adds the rest to `waiting` and starts TellPlayer unless it is already
 * waiting.
 */
#include "game/online/service/Refusals.h"

#include "engine/panels/Paragraph.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/travel/LoadingCompositorManager.h"
#include "game/foundation/user/CoreUser.h"
#include "game/menu/MainMenuController.h"
#include "game/online/service/Fetched.h"
#include "game/online/service/NameClaim.h"
#include "game/online/service/WebApi.h"

void Refusals::OnCreated() {
    if (!instance)
        instance = *this;
}

bool Refusals::CanBeRead() {
    const Ref<MainMenuController> menu = MainMenuController::instance;
    const Ref<LoadingCompositorManager> loading = LoadingCompositorManager::instance;
    return menu && !(loading && loading->IsVisible()) && !menu->IsInLobby() &&
           !menu->genericPanel->IsOpen() && menu->currentSection != MainMenuController::Section::FirstStart;
}

void Refusals::Note(const char* what, const ServiceProblem& problem) {
    if (problem.IsAboutName())
        return NameClaim::instance->NoteRefusal(WebApi::instance->Host(), CoreUser::instance->GetNickName());
    if (!problem.IsRefusal())
        return;
    Tell(LocalizationManager::GetText(what) + " " + WithoutTags(problem.Text()));
}

void Refusals::Tell(const std::string& text) {
    // Compared by the finished text, so the same refusal of another thing is still told.
    if (!told.insert(text).second)
        return;
    waiting += (waiting.empty() ? "" : "\n\n") + text;
    if (telling.IsDone())
        telling = Start(TellPlayer());
}

Routine Refusals::TellPlayer() {
    co_await Until(CanBeRead);
    // Emptied while it is handed over, so that later refusals begin a new message.
    MainMenuController::instance->ShowMessage(LocalizationManager::GetText("ERROR"),
                                              std::exchange(waiting, ""));
}
