/*
 * Finds out whether the player's name is somebody else's on the service, and tells the player.
 * OnFrame compares host and name with the pair asked about last and starts Ask when they differ;
 * Ask repeats until there is an answer. A taken name ends in NoteRefusal, which other code calls
 * too when a request fails for this reason, and which starts TellPlayer. Refusals are kept for
 * this run, whereas the pair last read of and the name's last home are saved.
 */
#include "game/online/service/NameClaim.h"

#include "engine/Game.h"
#include "engine/panels/Paragraph.h"
#include "engine/text/Strings.h"
#include "game/foundation/language/Filled.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"
#include "game/foundation/user/CoreUser.h"
#include "game/menu/MainMenuController.h"
#include "game/online/service/Fetched.h"
#include "game/online/service/Nick.h"
#include "game/online/service/Refusals.h"
#include "game/online/service/ServicePaths.h"
#include "game/online/service/WebApi.h"

namespace {

/// What the player has read of last.
constexpr const char* ToldPrefKey = "RefusedName";
/// Where the name was the player's last, on another computer than this.
constexpr const char* HomePrefKey = "NameCountsAt";

// HomeOf splits at the first space, so a host must not contain one; a name may.
std::string At(const std::string& host, const std::string& name) {
    return host + " " + name;
}

std::string ReadSaved(const char* key) {
    std::string text;
    Saved::Read(key, text);
    return text;
}

/// The host where this name was the player's; empty when there is none.
std::string HomeOf(const std::string& name) {
    const std::string home = ReadSaved(HomePrefKey);
    const std::string host = home.substr(0, home.find(' '));
    return home == At(host, name) ? host : "";
}

}  // namespace

void NameClaim::OnCreated() {
    if (!instance)
        instance = *this;
}

bool NameClaim::IsRefused() const {
    return IsRefused(WebApi::instance->Host(), CoreUser::instance->GetNickName());
}

bool NameClaim::IsRefused(const std::string& host, const std::string& name) const {
    return refused.contains(At(host, name));
}

void NameClaim::NoteRefusal(const std::string& host, const std::string& name) {
    // A pair that is known already raises no event and opens no second dialog.
    if (!refused.insert(At(host, name)).second)
        return;
    Changed.Raise();
    // One waiting routine is enough, since TellPlayer takes the name only when it can show the
    // message.
    if (ReadSaved(ToldPrefKey) != At(host, name) && telling.IsDone())
        telling = Start(TellPlayer());
}

void NameClaim::NoteRead(const std::string& name) {
    Saved::Write(ToldPrefKey, At(WebApi::instance->Host(), name));
}

void NameClaim::OnFrame() {
    const Clock& clock = Game::Current()->clock;
    if (!clock.HasReachedReal(nextLook))
        return;
    // One look a second, so that typing a name doesn't start a request for every letter.
    nextLook = clock.RealNow() + 1;
    const std::string host = WebApi::instance->Host(), name = CoreUser::instance->GetNickName();
    if (asked == At(host, name))
        return;
    asked = At(host, name);
    // Stopped before the new name is checked, so that a question about the old one ends even if
    // there is no name now.
    asking.Stop();
    Changed.Raise();
    if (!host.empty() && HasName())
        asking = Start(Ask(host, name));
}

// Host and name are copies, because the routine outlives the frame that started it.
Routine NameClaim::Ask(std::string host, std::string name) {
    constexpr float Pause = 30;
    // The pause is the loop's step: the first request goes out at once, and only `continue` waits.
    for (;; co_await RealSeconds(Pause)) {
        const WebCall call = WebApi::instance->Send(
            {.path = ServicePaths::Names,
             .query = {{"username", name}, {"gameid", AppSettings::instance->RequestsGameID}},
             .isBackground = true});
        co_await call;
        const auto taken = FetchedList<std::string>(call.Reply());
        // Only silence leads to another try. Any other problem ends the asking and takes back an
        // earlier refusal.
        if (!taken && taken.Problem().WasSilent())
            continue;
        if (taken && !taken->empty())
            co_return NoteRefusal(host, name);
        // An address on this computer is not remembered as the name's home.
        if (taken && !WebApi::IsHere(host))
            Saved::Write(HomePrefKey, At(host, name));
        if (refused.erase(At(host, name)) > 0)
            Changed.Raise();
        co_return;
    }
}

Routine NameClaim::TellPlayer() {
    co_await Until(Refusals::CanBeRead);
    const std::string name = CoreUser::instance->GetNickName();
    // The player may have another one by now.
    if (!IsRefused())
        co_return;
    // Noted before the message opens, so the next start doesn't tell it again.
    NoteRead(name);
    MainMenuController& menu = *MainMenuController::instance;
    using enum MainMenuController::Section;
    // Each of these pages has a way out, too.
    if (menu.currentSection != Settings && menu.currentSection != Backup)
        menu.OpenSection(Home);
    const std::string home = HomeOf(name);
    menu.ShowMessage(LocalizationManager::GetText("Name already in use"),
                     WithoutTags(home.empty() ? Filled("NameCountsNot", name)
                                              : Replaced(Filled("NameCountsElsewhere", name), "{1}", home)));
}
