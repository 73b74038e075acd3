#pragma once

#include <string>

#include "engine/PerGame.h"
#include "engine/objects/Component.h"
#include "engine/objects/Event.h"
#include "engine/time/Routine.h"
#include "game/menu/saving/SavedProgress.h"

class Scene;
struct ServiceProblem;

/// Keeps a copy of the player's progress with the web service, and brings it back. It sits on the settings'
/// object. What it does by itself it does without a word; what the player asks for is answered in the menu.
class SaveGameController : public Component, public SavedProgress {
public:
    static void Describe(ClassOf<SaveGameController>& it);

    static inline Instance<SaveGameController> instance;

    /// The secret that the player typed when saving by hand in this run; with it another installation can
    /// fetch the copy. It goes along only with what is asked for by hand; else the name is sent in its place,
    /// which opens nothing.
    std::string userEmail;

    /// The service has a copy, which waits for `RestoreGame`.
    Event<> restoringProgress;
    SaveGameObject offered;
    /// Progress was restored, and the game had better be started anew.
    Event<> resetGame;

    // ---- Saving

    /// Without a word, if the player has a name and there is a service.
    void BackUp();
    void SaveGame(bool showConfirmation);
    /// By hand.
    void SaveDataToCloud(const std::string& phrase);
    void SaveToCloud(const std::string& json, bool showConfirmation);
    void SaveLogsToCloud();

    // ---- Restoring; each ends in the main menu

    /// By hand; it offers what it finds.
    void GetDataFromCloud(const std::string& phrase);
    /// The player has accepted what was offered.
    void RestoreGame();
    void ReadDataFromFile();
    /// From `savedGame`.
    void CopyDataToGame();

private:
    void OnCreated() override;
    void OnFirstFrame() override;

    void SaveOnStart();
    void CheckPeviousSaves();
    void SaveToJson(bool showConfirmation) { SaveToCloud(ToJSON(savedGame), showConfirmation); }
    Routine GetSaveFileFromCloudOnStart(std::string nickname);
    Routine GetSaveFileFromCloud(std::string phrase);
    Routine UploadSaveFileToCloud(std::string jsonString, std::string identifier, bool showConfirmation);
    /// Of what was saved unasked under this name.
    void HearRefusal(const ServiceProblem& problem, const std::string& host, const std::string& name);
    Routine BackUpUnderNextName(std::string refused);
    Routine SaveLogToCloud(std::string jsonString);
    std::string Identifier() const;
    void Offer(const SaveGameObject& record, const std::string& text);

    void MenuReloaded(const Scene& scene);
    void OpenRestartGamePanel() { resetGame.Raise(); }

    /// As it came.
    std::string offeredText;
    bool awaitsMenu = false;
    RoutineHandle awaitingName;
};
