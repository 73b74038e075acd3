#pragma once

#include <optional>
#include <string>

#include "game/menu/saving/SaveGameObject.h"

/// Gathers the player's progress from settings and preferences into one record, and puts a record back there.
/// A part of `SaveGameController`.
class SavedProgress {
public:
    static constexpr const char* FileName = "GameData.txt";

    /// What was last gathered or read.
    SaveGameObject savedGame;

    static std::string ToJSON(const SaveGameObject& record);
    /// What the text leaves out is as in a new record. None, with a warning, when it is no record.
    static std::optional<SaveGameObject> LoadFromJSON(const std::string& json);
    static void WriteDataToFile(const std::string& json);

    // From the game into the record.
    void Gather();
    void GetCompletedLevels();

    // From the record into the game.
    void Apply();
    void SetCompletedAndUnlockedLevels() const;
    static void SetUnlockedWeapons();
    void SetInitialLoadout() const;

protected:
    /// None when there is no file, or a damaged one, which is set aside.
    static std::optional<SaveGameObject> ReadFile();

private:
};
