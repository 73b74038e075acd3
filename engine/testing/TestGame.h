#pragma once

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "engine/Game.h"
#include "engine/data/TemporaryFolder.h"

/// A game for a test, with content that the test writes. Errors in its log fail the test unless it takes them.
class TestGame {
public:
    /// With a content folder it has that, and nothing is written.
    explicit TestGame(ClassList classes = {}, const std::string& contentFolder = "") {
        settings.classes = std::move(classes);
        settings.contentFolder = contentFolder.empty() ? folder.Path() : contentFolder;
        settings.dataFolder = folder.Path() + "/data";
    }
    ~TestGame() {
        game.reset();
        for (const std::string& error : errors)
            ADD_FAILURE() << "The game logged: " << error;
    }

    /// A file of the content, such as "scenes/yard.json"; to be written before the game is first used.
    void Write(const std::string& name, const std::string& text) const {
        const std::filesystem::path file = folder.Path() + "/" + name;
        std::filesystem::create_directories(file.parent_path());
        std::ofstream(file) << text;
    }

    Game& Get() {
        if (!game) {
            game = std::make_unique<Game>(settings);
            game->log.printedFrom.reset();
            game->log.Written.Listen([this](const LogEntry& entry) {
                if (entry.level == LogLevel::Error)
                    errors.push_back(entry.text);
            });
        }
        return *game;
    }
    /// Ends the game. At its next use it starts anew, with the data that it has kept.
    void Restart() { game.reset(); }
    void Do(const std::function<void()>& work) { Get().Do(work); }
    void Step(float seconds = 1 / 90.0f) { Get().Step(seconds); }
    void Run(float seconds) {
        const int frames = static_cast<int>(seconds * 90 + 0.5f);
        for (int i = 0; i < frames; ++i)
            Step();
    }

    /// What was logged as an error since the last call.
    std::vector<std::string> TakeErrors() { return std::exchange(errors, {}); }

private:
    TemporaryFolder folder;
    GameSettings settings;
    std::vector<std::string> errors;
    std::unique_ptr<Game> game;
};
