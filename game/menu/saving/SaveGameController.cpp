/*
 * Backs up the player's progress and restores it, in routines that send a request, wait for the
 * reply and then act on it. A save goes from `SaveGame` through `savedGame` and its JSON to the
 * upload. A load ends in `Offer`, which keeps the record until `RestoreGame` is called;
 * `CopyDataToGame` then applies it and loads the main menu, after which `resetGame` is raised.
 * `showConfirmation` separates saves by hand, which are answered with messages, from unasked ones,
 * whose refusals go to `HearRefusal`.
 */
#include "game/menu/saving/SaveGameController.h"

#include "engine/content/Scenes.h"
#include "engine/data/DataFolder.h"
#include "engine/data/Preferences.h"
#include "engine/objects/Find.h"
#include "engine/time/Routine.h"
#include "game/foundation/PlaceRules.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/log/LogWriter.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/foundation/user/Anonymous.h"
#include "game/foundation/user/CoreUser.h"
#include "game/menu/MainMenuController.h"
#include "game/menu/saving/ProgressRequests.h"
#include "game/online/service/Fetched.h"
#include "game/online/service/NameClaim.h"
#include "game/online/service/Refusals.h"
#include "game/online/service/WebApi.h"
#include "game/tutorials/first_battle/IntroFadeController.h"

namespace {

/// Gives a headset's platform time to tell the player's name.
constexpr float SecondsBeforeLaunchCheck = 5;
constexpr float SecondsBeforeRestartNotice = 3;
constexpr const char* Failure = "Something went wrong. Please try again later.";

/// By the keys of texts.
void Show(const std::string& title, const std::string& description) {
    // A reply may come after the player has left the menu; then the message is dropped.
    if (MainMenuController::instance)
        MainMenuController::instance->ShowMessage(LocalizationManager::GetText(title),
                                                  LocalizationManager::GetText(description));
}

/// Tells the player of what a second try won't mend; false when there is nothing of that kind.
bool ShowObstacle(const WebReply& reply) {
    // Status 0 stands for no answer at all, so it is told apart from a refusal by the service.
    if (reply.status == 0)
        Show("ERROR", "The backup server does not answer.");
    else if (reply.status == ProgressRequests::NameIsTaken)
        Show("ERROR", "NameIsTaken");
    else if (reply.status == ProgressRequests::TooOften)
        Show("ERROR", "Too many attempts. Please try again later.");
    else
        return false;
    return true;
}

/// For the log; so without the reply's text, which may repeat what was asked.
std::string ReasonOf(const WebReply& reply) {
    return reply.error.empty() ? "The service answered " + std::to_string(reply.status) : reply.error;
}

/// Under a name that many have, one player's progress would be everybody's.
bool HasOwnName() {
    const std::string& name = CoreUser::instance->GetNickName();
    return !name.empty() && name != Anonymous;
}

}  // namespace

void SaveGameController::Describe(ClassOf<SaveGameController>& it) {
    it.Event("restoringProgress", &SaveGameController::restoringProgress);
    it.Event("resetGame", &SaveGameController::resetGame);
}

void SaveGameController::OnCreated() {
    // The first one created stays the instance; a later one doesn't take its place.
    if (!instance)
        instance = *this;
}

void SaveGameController::OnFirstFrame() {
    Game::Current()->scenes.Loaded.Add(*this, [this](const Scene& scene, SceneMode) { MenuReloaded(scene); });
    Delay(SecondsBeforeLaunchCheck, &SaveGameController::SaveOnStart);
}

std::string SaveGameController::Identifier() const {
    return userEmail.empty() ? CoreUser::instance->GetNickName() : userEmail;
}

void SaveGameController::SaveOnStart() {
    // With 0 points here, the service may hold the only progress there is, so it is asked first
    // instead of being sent an empty state.
    if (AppSettings::instance->totalExpPoints != 0)
        BackUp();
    else if (HasOwnName() && ProgressRequests::HasService())
        CheckPeviousSaves();
}

void SaveGameController::BackUp() {
    if (HasOwnName() && ProgressRequests::HasService())
        SaveGame(false);
}

void SaveGameController::CheckPeviousSaves() {
    Start(GetSaveFileFromCloudOnStart(CoreUser::instance->GetNickName()));
}

Routine SaveGameController::GetSaveFileFromCloudOnStart(std::string nickname) {
    const WebCall call = ProgressRequests::Load(nickname);
    co_await call;
    ProgressRequests::LogForMakers("CloudGetResult:" + call.Reply().body);
    if (!ProgressRequests::IsFound(call.Reply()))
        co_return;
    // The player hasn't asked for this look, so a missing or unreadable copy ends it without a
    // message.
    const std::optional<SaveGameObject> record = LoadFromJSON(call.Reply().body);
    if (!record)
        co_return;
    savedGame = *record;
    // A copy with 0 points isn't worth a question, so the state from here is saved instead.
    if (record->expPoints != 0)
        Offer(*record, call.Reply().body);
    else
        SaveGame(false);
}

void SaveGameController::SaveDataToCloud(const std::string& phrase) {
    if (phrase.empty())
        return Show("ERROR", "SecretPhraseFirst");
    // The name is sent as identifier by saves that have no phrase, so it can't serve as a secret.
    if (phrase == CoreUser::instance->GetNickName())
        return Show("ERROR", "Choose something that others cannot guess.");
    userEmail = phrase;
    SaveGame(true);
}

void SaveGameController::SaveGame(bool showConfirmation) {
    // Has to come first, as `SaveToJson` sends `savedGame` as it stands.
    Gather();
    SaveToJson(showConfirmation);
}

void SaveGameController::SaveToCloud(const std::string& json, bool showConfirmation) {
    // Checked here as well, because `SaveDataToCloud` gets here without passing `BackUp`. An
    // unasked save without a name just ends.
    if (HasOwnName())
        // Without the phrase, the service never goes back to what is older.
        Start(UploadSaveFileToCloud(json, showConfirmation ? userEmail : "", showConfirmation));
    else if (showConfirmation)
        Show("ERROR", "Enter your name first.");
}

// The strings are taken by value, since the routine outlives the call that starts it and still
// needs the JSON after the wait.
Routine SaveGameController::UploadSaveFileToCloud(std::string jsonString, std::string identifier,
                                                  bool showConfirmation) {
    // Read before the wait: host and name may change while the request is under way, and the reply
    // concerns those it was sent with.
    const std::string host = WebApi::instance->Host(), name = CoreUser::instance->GetNickName();
    const WebCall call = ProgressRequests::Save(identifier, jsonString);
    co_await call;
    ProgressRequests::LogForMakers("CloudSaveResult:" + call.Reply().body);
    const bool isAccepted = ProgressRequests::IsAccepted(call.Reply());
    if (isAccepted)
        ProgressRequests::NoteCopy(host, jsonString);
    else
        LogInfo("The progress is not backed up. " + ReasonOf(call.Reply()));
    if (!showConfirmation) {
        // An objection counts only if the save wasn't accepted.
        if (const auto problem = FindObjection(call.Reply()); problem && !isAccepted)
            HearRefusal(*problem, host, name);
        co_return;
    }
    if (isAccepted)
        Show("SUCCESS", "Game progress saved!");
    else if (!ShowObstacle(call.Reply()))
        Show("ERROR", Failure);
}

void SaveGameController::HearRefusal(const ServiceProblem& problem, const std::string& host,
                                     const std::string& name) {
    if (problem.IsAboutName()) {
        NameClaim::instance->NoteRefusal(host, name);
        // Ends an earlier wait first; otherwise two refusals would leave two routines that both
        // back up once the name changes.
        awaitingName.Stop();
        awaitingName = Start(BackUpUnderNextName(name));
    } else if (problem.status != ServiceProblem::Taken) {
        // Else the service has a newer one, and nothing is lost.
        Refusals::instance->Note(Refusals::Backup, problem);
    }
}

Routine SaveGameController::BackUpUnderNextName(std::string refused) {
    // A new name must differ from the refused one and be the player's own: after "Ann" is refused,
    // an empty name keeps it waiting, while "Bob" lets it go on. If "Bob" is refused too,
    // `HearRefusal` starts the next wait.
    co_await Until([refused] { return HasOwnName() && CoreUser::instance->GetNickName() != refused; });
    BackUp();
}

void SaveGameController::SaveLogsToCloud() {
    const std::string file = "data/savelog.txt";
    const DataFolder& files = Game::Current()->files;
    object.Get<LogWriter>()->SaveLogs();
    LogInfo("Path: " + files.PathOf(file));
    Start(SaveLogToCloud(files.Read(file)));
}

Routine SaveGameController::SaveLogToCloud(std::string jsonString) {
    // `Identifier` gives the phrase if one was used for saving in this run, else the nickname.
    const WebCall call = ProgressRequests::SaveLog(Identifier(), jsonString);
    co_await call;
    ProgressRequests::LogForMakers("CloudLogSaveResult:" + call.Reply().body);
    if (ProgressRequests::IsAccepted(call.Reply()))
        Show("SUCCESS", "Logs saved!");
    else if (!ShowObstacle(call.Reply()))
        Show("ERROR", Failure);
}

void SaveGameController::GetDataFromCloud(const std::string& phrase) {
    if (HasOwnName())
        Start(GetSaveFileFromCloud(phrase));
    else
        Show("ERROR", "Enter your name first.");
}

Routine SaveGameController::GetSaveFileFromCloud(std::string phrase) {
    const WebCall call = ProgressRequests::Load(phrase);
    co_await call;
    // With the right phrase, the name is the player's here, too.
    NameClaim::instance->AskAgain();
    // Comes before the parsing, so that no answer, a taken name and too many attempts get their
    // own messages instead of the general one below.
    if (ShowObstacle(call.Reply()))
        co_return;
    // No copy and an unreadable one both end as an empty record. Unlike at the start, a record
    // with 0 points is offered too, since the player asked for it.
    const std::optional<SaveGameObject> record =
        ProgressRequests::IsFound(call.Reply()) ? LoadFromJSON(call.Reply().body) : std::nullopt;
    if (record)
        Offer(*record, call.Reply().body);
    else
        Show("ERROR", "Restoring game progress failed");
}

void SaveGameController::Offer(const SaveGameObject& record, const std::string& text) {
    // Both are set before the event is raised, because its listeners read `offered` at once to
    // show the points.
    offered = record;
    offeredText = text;
    restoringProgress.Raise();
}

void SaveGameController::RestoreGame() {
    // The offer at the start can also come up during the intro, which has a panel of its own; with
    // neither present, the restoring goes on without a message.
    if (MainMenuController::instance) {
        Show("Success!", "Restoring game progress...");
    } else if (const Ref<IntroFadeController> intro = FindFirst<IntroFadeController>()) {
        intro->restorePanel->SetTitle(LocalizationManager::GetText("Success!"));
        intro->restorePanel->SetText(LocalizationManager::GetText("Restoring game progress..."));
        intro->restorePanel->Open();
    }
    savedGame = offered;
    // Takes the text as it came, not a new JSON of the record, as the smallest difference in
    // writing would give another hash. The next save then names this copy as known.
    ProgressRequests::NoteCopy(WebApi::instance->Host(), offeredText);
    CopyDataToGame();
}

void SaveGameController::ReadDataFromFile() {
    // Without a readable record nothing changes, and the menu isn't loaded.
    if (const std::optional<SaveGameObject> record = ReadFile()) {
        savedGame = *record;
        CopyDataToGame();
    }
}

void SaveGameController::CopyDataToGame() {
    // The order matters: the restored values must be in the preferences before these are saved,
    // and `awaitsMenu` must be set before the load that `MenuReloaded` reacts to.
    Apply();
    Game::Current()->preferences.Save();
    awaitsMenu = true;
    CoreSceneLoader::instance->LoadMainMenu();
}

void SaveGameController::MenuReloaded(const Scene& scene) {
    // Evaluated last, so that another scene loaded in between doesn't use up the flag. The first
    // fitting scene clears it, and later visits to the menu bring no second notice.
    if ((scene.Name() == CoreSceneLoader::MenuScene || PlaceRules::Here().isFirstVisit) &&
        std::exchange(awaitsMenu, false))
        Delay(SecondsBeforeRestartNotice, &SaveGameController::OpenRestartGamePanel);
}
