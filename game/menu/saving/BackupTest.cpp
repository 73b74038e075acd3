/*
 * Tests the backup of progress from the button to the stored record. Each Player is a started game
 * that is driven through its page for backups. The Backup tests run it against the real web
 * service with a database in a temporary folder, and look both at what the player is told and at
 * what is stored. The ScriptedBackup tests put an endpoint in the service's place that notes the
 * questions and gives prepared answers. Requests take their time, so results are awaited and not
 * read at once.
 */
#include <gmock/gmock.h>

#include <mutex>

#include "engine/data/DataFolder.h"
#include "engine/data/Preferences.h"
#include "engine/panels/Dialog.h"
#include "engine/text/Md5.h"
#include "game/foundation/log/LogWriter.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/user/CoreUser.h"
#include "game/menu/MainMenuController.h"
#include "game/menu/saving/SaveGameController.h"
#include "game/online/service/WebApi.h"
#include "game/testing/StartedGame.h"
#include "server/web/FilesByHash.h"
#include "server/web/WebService.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

namespace {

constexpr const char* RestartNotice = "Your progress is back.";
// Compared with the whole text in the dialog, so it has to match the game's wording to the letter.
// The tests expect this one message for a wrong name, a wrong phrase and an unusable answer alike.
constexpr const char* RestoreFailed =
    "There is no copy under this name and phrase. On the computer that saved it, leave the phrase empty.";

/// A player with a data folder of their own, on the page for backups.
class Player : public StartedGame {
public:
    // Experience, name and host are set before any time is passed on purpose, so that what the
    // game asks at launch already finds them.
    Player(int port, const std::string& name, int experience = 0) {
        Start();
        Do([&] { AppSettings::instance->SetExperience(experience); });
        GoToBackups(port, name);
    }

    // Also used after a restart that has lost the name and the host. The port differs from run to
    // run, so the host has to be typed.
    void GoToBackups(int port, const std::string& name) {
        Type("Name field", name);
        Press("Settings");
        Press("Backup");
        Type("Host", "127.0.0.1:" + std::to_string(port) + "/");
    }

    /// Whether the button leads to a dialog with this message. The page itself may say the same.
    bool Tries(const std::string& button, const std::string& identifier, const std::string& message) {
        Type("Identifier", identifier);
        Do([&] { ::Press(button); });
        const auto isTold = [&] {
            const Ref<Dialog> dialog = MainMenuController::instance->genericPanel;
            return dialog->IsOpen() &&
                   std::ranges::any_of(dialog->object.GetAllBelow<Text>(),
                                       [&](const Ref<Text>& text) { return text->Get() == message; });
        };
        if (!Awaits(isTold))
            return false;
        Pass(0.25f);
        // Closes the dialog. If it stayed open, the next try that expects the same message could
        // take this one for its own.
        Press("OK");
        return true;
    }
    /// Whether the copy is offered beside what the player has; "Restore" or "Not now" answers.
    bool IsOffered(const std::string& identifier, const std::string& both, const std::string& answer) {
        // Asks for the copy by hand. Answers, below, is separate because the game can also make
        // the offer unasked after a launch.
        Type("Identifier", identifier);
        Do([] { ::Press("Restore progress"); });
        return Answers(both, answer);
    }
    // With "5,000 experience, and you have 0" for `both`, the dialog must say "The copy has 5,000
    // experience, and you have 0. It takes the place of all your progress here."
    bool Answers(const std::string& both, const std::string& answer) {
        if (!ComesToShow("The copy has " + both + ". It takes the place of all your progress here."))
            return false;
        Pass(0.25f);
        Press(answer);
        return true;
    }
    int Experience() {
        int points = 0;
        Do([&] { points = AppSettings::instance->totalExpPoints; });
        return points;
    }
};

/// The service has a newer copy than this player.
bool IsRefused() {
    // The player isn't told of such a refusal, so the log is the place to see it. Exactly one line
    // must be there; a second refusal would make this false.
    const auto& lines = AppSettings::instance->object.Get<LogWriter>()->logs.logInfoList;
    return std::ranges::count(lines, "The progress is not backed up. The service answered 409",
                              &LogWriter::Logs::condition) == 1;
}

class Backup : public testing::Test {
protected:
    // The order of the members matters: the folder is made before the service and the database
    // that use it, and is destroyed after them. Port 0 lets the system pick a free port, which
    // Port() then tells.
    TemporaryFolder folder;
    WebService service{{{.port = 0}, folder.Path() + "/web.sqlite"}};

    /// The service's only copy has so much of it.
    bool IsKept(int amount, const std::string& field = "expPoints") {
        // Searches the stored JSON as text, for instance for "expPoints":9000 with its quotes and
        // without a space. No record, or more than one, counts as not kept.
        const auto rows = kept.Run("SELECT record FROM progress");
        return rows.size() == 1 &&
               rows[0][0].find("\"" + field + "\":" + std::to_string(amount)) != std::string::npos;
    }

private:
    // A connection of the test's own to the service's file, to see what was stored and not what
    // the service says about it.
    Database kept{folder.Path() + "/web.sqlite"};
};

// Three games share one name. The first saves, the second doesn't know the phrase and can neither
// fetch nor replace the copy, and the third knows it and gets the progress. The "&", the "+" and
// the character beyond ASCII would be garbled if they weren't encoded for the request.
TEST_F(Backup, ASecondInstallationRestoresItAndAStrangersCannot) {
    Player home(service.Port(), "Rook & 兵", 5000);
    ASSERT_TRUE(home.Tries("Save progress", "rook+1@example.org", "Your progress is saved."));

    Player stranger(service.Port(), "Rook & 兵", 1);
    // Gives the launch time to ask the service. For a name that has a copy already, the page then
    // puts restoring forward and not saving.
    stranger.Pass(5);
    stranger.Do([] {
        EXPECT_EQ(FindControl("Restore progress")->State(), ControlState::Main);
        EXPECT_EQ(FindControl("Save progress")->State(), ControlState::Normal);
    });
    EXPECT_TRUE(stranger.Tries("Restore progress", "Rook & 兵", RestoreFailed));
    // This is what "rook+1" turns into when a plus sign is read as a space, and it must not open
    // the copy.
    EXPECT_TRUE(stranger.Tries("Restore progress", "rook 1@example.org", RestoreFailed));
    EXPECT_TRUE(stranger.Tries("Save progress", "mine",
                               "This name is taken. If it is yours, restore your progress first."));
    EXPECT_EQ(stranger.Experience(), 1);

    Player away(service.Port(), "Rook & 兵");
    ASSERT_TRUE(away.IsOffered("rook+1@example.org", "5,000 experience, and you have 0", "Restore"));
    ASSERT_TRUE(away.ArrivesIn("MainMenu"));
    EXPECT_FALSE(away.Shows(RestartNotice));
    // The notice isn't there yet on arrival in the menu, but must have come three seconds later.
    away.Pass(3);
    EXPECT_TRUE(away.Shows(RestartNotice));
    // Starting again shows that the restored points were written to the data folder and not just
    // held in memory.
    away.Start();
    EXPECT_EQ(away.Experience(), 5000);
}

TEST_F(Backup, AWrongPhraseIsToldWhereTheCopyWasSavedAndNoneIsNeededThere) {
    Player player(service.Port(), "Rook", 5000);
    ASSERT_TRUE(player.Tries("Save progress", "secret", "Your progress is saved."));
    EXPECT_TRUE(player.Tries("Restore progress", "secrte", RestoreFailed));
    // On the installation that saved the copy, the right phrase and an empty one both lead to the
    // offer. "Not now" leaves everything as it was for the second round.
    for (const char* way : {"secret", ""})
        EXPECT_TRUE(player.IsOffered(way, "5,000 experience, and you have 5,000", "Not now")) << way;
}

TEST_F(Backup, APlayerWhoLostTheProgressIsOfferedIt) {
    Player player(service.Port(), "Rook", 5000);
    ASSERT_TRUE(player.Tries("Save progress", "secret", "Your progress is saved."));
    // Takes away the experience but not the name, so the next launch finds a known player with 0
    // points and makes the offer by itself.
    player.Do([] { Game::Current()->preferences.Delete(AppSettings::totalExpPointsPrefKey); });

    player.Start();
    player.Pass(5);
    EXPECT_EQ(player.Experience(), 0);
    ASSERT_TRUE(player.Answers("5,000 experience, and you have 0", "Restore"));
    EXPECT_EQ(player.Experience(), 5000);
    EXPECT_TRUE(player.ArrivesIn("MainMenu"));
}

TEST_F(Backup, WhoHasLostThePreferencesReadsItAndGetsTheProgressBackByName) {
    Player player(service.Port(), "Rook", 5000);
    ASSERT_TRUE(player.Tries("Save progress", "secret", "Your progress is saved."));
    player.Do([] {
        // Writes what is pending first, and then spoils both files, as an intact one could stand
        // in for the other. A lone brace isn't valid JSON.
        Game::Current()->preferences.Save();
        for (const char* file : {"preferences.json", "preferences.before.json"})
            Game::Current()->files.Write(file, "{");
    });
    player.Start();
    player.Pass(1.5f);
    EXPECT_TRUE(
        player.Shows("Your saved progress was damaged and can't be read. If you had a name, enter it again; "
                     "then “Settings”, “Backup” can bring your progress back."));
    player.Press("OK");
    EXPECT_EQ(player.Experience(), 0);

    // The name is gone with the preferences and has to be typed again, but the phrase can stay
    // empty on this computer.
    player.GoToBackups(service.Port(), "Rook");
    EXPECT_TRUE(player.IsOffered("", "5,000 experience, and you have 0", "Restore"));
    EXPECT_EQ(player.Experience(), 5000);
}

TEST_F(Backup, StartingAnInstallationThatIsBehindLeavesTheCopyToBeFetched) {
    Player home(service.Port(), "Rook", 5000);
    ASSERT_TRUE(home.Tries("Save progress", "secret", "Your progress is saved."));
    // As another installation would.
    home.Do([] { SaveGameController::instance->SaveToCloud(R"({"expPoints":9000})", true); });
    ASSERT_TRUE(home.ComesToShow("Your progress is saved."));

    home.Start();
    home.Pass(5);
    // At launch the game tries to back up its 5,000 points. The copy has moved on to 9,000 since,
    // so the service refuses, and the copy is still there to be fetched.
    ASSERT_TRUE(home.Awaits([] {
        return AppSettings::instance->object.Get<LogWriter>()->logs.logInfoList.back().condition ==
               "The progress is not backed up. The service answered 409";
    }));
    home.Press("Settings");
    home.Press("Backup");
    ASSERT_TRUE(home.IsOffered("secret", "9,000 experience, and you have 5,000", "Restore"));
    EXPECT_EQ(home.Experience(), 9000);
}

// Two computers start from the same copy, and the one that backs up second is behind. Its unasked
// backup must be refused, while saving by hand may replace the copy.
TEST_F(Backup, WhatIsSavedUnaskedNeverReplacesWhatAnotherComputerHasWonSince) {
    Player home(service.Port(), "Rook", 5000);
    ASSERT_TRUE(home.Tries("Save progress", "secret", "Your progress is saved."));
    Player away(service.Port(), "Rook");
    ASSERT_TRUE(away.IsOffered("secret", "5,000 experience, and you have 0", "Restore"));
    ASSERT_TRUE(away.ArrivesIn("MainMenu"));
    // SetExperience adds to the points: 4,000 earned on top of the restored 5,000 make 9,000, and
    // 200 at home make 5,200.
    const auto endMatch = [&](Player& player, int earned) {
        player.Do([&] {
            AppSettings::instance->SetExperience(earned);
            SaveGameController::instance->BackUp();
        });
    };
    endMatch(away, 4000);
    ASSERT_TRUE(away.Awaits([&] { return IsKept(9000); }));

    endMatch(home, 200);
    ASSERT_TRUE(home.Awaits(IsRefused));
    EXPECT_TRUE(IsKept(9000));
    home.Pass(2);
    EXPECT_FALSE(home.Holds([] { return MainMenuController::instance->genericPanel->IsOpen(); }))
        << "nothing is lost, so nobody need know";
    // Saving by hand is the player's decision, so it succeeds even though 5,200 points replace
    // 9,000.
    EXPECT_TRUE(home.Tries("Save progress", "secret", "Your progress is saved.")) << "by hand it goes back";
    EXPECT_TRUE(IsKept(5200));
}

// Both computers have 5,000 points and differ in minerals alone, so experience can't tell which
// copy is newer. Home then saves with a second service in between. That success must not count as
// knowing the first service's copy, so the backup there is still refused.
TEST_F(Backup, WhatAnotherComputerHasBoughtStaysAlsoAfterAWhileWithAnotherService) {
    const TemporaryFolder folderOfFriends;
    const WebService friends{{{.port = 0}, folderOfFriends.Path() + "/web.sqlite"}};
    Player home(service.Port(), "Rook", 5000);
    ASSERT_TRUE(home.Tries("Save progress", "secret", "Your progress is saved."));
    Player away(service.Port(), "Rook");
    ASSERT_TRUE(away.IsOffered("secret", "5,000 experience, and you have 0", "Restore"));
    ASSERT_TRUE(away.ArrivesIn("MainMenu"));
    away.Do([] {
        AppSettings::instance->AddMinerals(70);
        SaveGameController::instance->BackUp();
    });
    ASSERT_TRUE(away.Awaits([&] { return IsKept(70, "totalMinerals"); }));

    home.Type("Host", "127.0.0.1:" + std::to_string(friends.Port()));
    ASSERT_TRUE(home.Tries("Save progress", "secret", "Your progress is saved."));
    home.Type("Host", "127.0.0.1:" + std::to_string(service.Port()));
    home.Do([] { SaveGameController::instance->BackUp(); });
    EXPECT_TRUE(home.Awaits(IsRefused));
    EXPECT_TRUE(IsKept(70, "totalMinerals"));
}

TEST_F(Backup, GoingBackToAnOlderCopyTakesAnAnswer) {
    Player player(service.Port(), "Rook", 5000);
    ASSERT_TRUE(player.Tries("Save progress", "secret", "Your progress is saved."));
    // Adds 300 to the 5,000 points, so the player is ahead of the copy and would lose something by
    // restoring.
    player.Do([] { AppSettings::instance->SetExperience(300); });

    ASSERT_TRUE(player.IsOffered("", "5,000 experience, and you have 5,300", "Not now"));
    EXPECT_EQ(player.Experience(), 5300);
    // What the game saves by itself meanwhile is not what was offered.
    player.Type("Identifier", "");
    // Not done through IsOffered, because the game has to gather its progress between the offer
    // and the answer. The copy with 5,000 points must still be what is restored.
    player.Do([] { ::Press("Restore progress"); });
    ASSERT_TRUE(player.ComesToShow("Restore"));
    player.Do([] { SaveGameController::instance->Gather(); });
    ASSERT_TRUE(player.Answers("5,000 experience, and you have 5,300", "Restore"));
    EXPECT_EQ(player.Experience(), 5000);
}

TEST_F(Backup, WorksWhileThePlayersDiskDoesNot) {
    Player player(service.Port(), "Rook", 5000);
    ASSERT_TRUE(player.Tries("Save progress", "secret", "Your progress is saved."));
    player.Do([] {
        Game::Current()->preferences.Save();
        // A folder under the file's name makes writing the file fail. The change to the experience
        // gives the game something to save.
        Game::Current()->files.Delete("preferences.json");
        Game::Current()->files.CreateFolder("preferences.json");
        AppSettings::instance->SetExperience(1);
    });
    player.Pass(1.1f);
    ASSERT_TRUE(player.Awaits([] { return Game::Current()->files.HasFailed(); }));
    player.Pass(1.1f);
    // More than a second has passed since the failure was seen, and there is still exactly one
    // error: a disk that keeps failing isn't reported over and over.
    EXPECT_THAT(player.TakeErrors(), ElementsAre(HasSubstr("can't be saved")));
    EXPECT_TRUE(player.Tries("Save progress", "secret", "Your progress is saved."));
    // Frees the name again, so that the preferences can be saved when the game ends.
    player.Do([] { Game::Current()->files.Delete("preferences.json"); });
}

TEST_F(Backup, TheLogArrivesWithoutSecrets) {
    Player player(service.Port(), "Rook");
    player.Do([] { AppSettings::instance->GodMode = true; });
    ASSERT_TRUE(player.Tries("Save progress", "swordfish", "Your progress is saved."));
    ASSERT_TRUE(player.Tries("Send log", "", "Logs saved!"));

    const std::string records = folder.Path() + "/web.sqlite";
    // The database holds the name of the log's file, and FilesByHash reads the content stored
    // under it.
    const std::string log =
        FilesByHash(records + "-logs").Read(Database(records).Run("SELECT file FROM logs").at(0).at(0));
    // Shows that the log does contain the request. Without this, the absence of the secrets below
    // would prove nothing.
    EXPECT_THAT(log, HasSubstr("CloudSaveRequest:http://127.0.0.1"));
    player.Do([&] {
        // The phrase, the installation's own id, and the MD5 hash of signing prefix, name and game
        // id. The last two are taken from the running game, so the check runs inside Do.
        for (const std::string& secret :
             {std::string("swordfish"), Game::Current()->preferences.GetText(WebApi::installationPrefKey),
              Md5(WebApi::instance->signingPrefix + "Rook" + AppSettings::instance->RequestsGameID)})
            EXPECT_THAT(log, Not(HasSubstr(secret)));
    });
}

/// A service that notes what it is asked, and answers what the test says.
class ScriptedBackup : public testing::Test, Endpoint {
protected:
    // The server replies while the test goes on, so `answer` and `asked` are touched only under
    // the mutex.
    void Answers(Answer next) {
        const std::lock_guard lock(mutex);
        answer = std::move(next);
    }
    /// All since the last call. A request for logs, which must come last, shows that no other is on its way.
    std::vector<std::string> AskedBy(Player& player) {
        player.Do([] { SaveGameController::instance->SaveLogsToCloud(); });
        std::vector<std::string> all;
        EXPECT_TRUE(player.Awaits([&] {
            const std::lock_guard lock(mutex);
            // Erasing both detects the request for logs and keeps it out of the result.
            return std::erase_if(asked, [](const std::string& kind) { return kind.starts_with("saveLog"); }) >
                   0;
        }));
        const std::lock_guard lock(mutex);
        return std::exchange(asked, {});
    }
    // Waits for at least so many requests; 0 is met at once. Whether there were too many is for
    // AskedBy to show.
    bool IsAsked(Player& player, std::size_t times) {
        return player.Awaits([&] {
            const std::lock_guard lock(mutex);
            return asked.size() >= times;
        });
    }

    std::mutex mutex;
    std::vector<std::string> asked;
    Answer answer{Answer::Good, "ID not found"};
    // Declared last, so the server is destroyed before the mutex, the list and the answer that
    // Reply uses.
    HttpServer server{{.port = 0}, {{ProgressEndpoint::Path, this}}};

private:
    // 8 × 1,048,576 bytes, which is 8 MiB.
    std::size_t LongestBody(const Question&) const override { return 8 << 20; }
    Answer Reply(const Question& question) override {
        const std::lock_guard lock(mutex);
        // Gives entries such as "save Rook", which the tests compare as they are.
        asked.push_back(question["t"] + " " + question["itchid"]);
        return answer;
    }
};

// Without a real name nothing is asked. With experience the game saves at once. With none it first
// looks for a copy, and saves only after a copy that has no experience either; when the name is
// unknown it stops there.
TEST_F(ScriptedBackup, WhatIsAskedAtLaunchDependsOnNameAndExperience) {
    const struct {
        std::string name;
        int experience;
        std::string reply;
        std::vector<std::string> asked;
    } cases[] = {
        {"", 10, "OK", {}},
        {"Anonymous", 0, "OK", {}},
        {"Rook", 10, "OK", {"save Rook"}},
        {"Rook", 0, "ID not found", {"load Rook"}},
        {"Rook", 0, R"({"expPoints":0})", {"load Rook", "save Rook"}},
    };
    for (const auto& it : cases) {
        Answers({Answer::Good, it.reply});
        Player player(server.Port(), it.name, it.experience);
        player.Pass(5);
        EXPECT_TRUE(IsAsked(player, it.asked.size()));
        // No "OK" means that no dialog has opened: whatever happens at launch in these cases goes
        // on without bothering the player.
        EXPECT_FALSE(player.Shows("OK"));
        EXPECT_EQ(AskedBy(player), it.asked) << it.name << " with " << it.experience;
    }
}

TEST_F(ScriptedBackup, SuccessIsOnlyReportedOfWhatSucceeded) {
    Player player(server.Port(), "Rook", 10);
    // A good status isn't enough, as the login page of a public network or an empty object also
    // comes with one; nor is a usable record with a failed status. In all three cases the player's
    // 10 points must stay.
    for (const Answer& reply : {Answer{Answer::Good, "<html>Log in to this network</html>"},
                                Answer{Answer::Good, "{}"}, Answer{Answer::Failed, R"({"expPoints":1})"}}) {
        Answers(reply);
        EXPECT_TRUE(player.Tries("Restore progress", "secret", RestoreFailed)) << reply.text;
    }
    EXPECT_EQ(player.Experience(), 10);

    Answers({Answer::Failed, "It is broken"});
    EXPECT_TRUE(player.Tries("Save progress", "secret", "Something went wrong. Please try again later."));
    Answers({Answer::Good, "Result: Ok"});
    EXPECT_TRUE(player.Tries("Save progress", "secret", "Your progress is saved."));
}

TEST_F(ScriptedBackup, WhatCannotBeAnIdentifierIsNotSent) {
    Player player(server.Port(), "Anonymous");
    EXPECT_TRUE(player.Tries("Save progress", "secret", "Enter your name first."));
    // Lets the launch go by while the player has no real name. With a name, the game would ask the
    // service by itself, and the list at the end wouldn't be empty.
    player.Pass(5);
    player.Do([] { CoreUser::instance->SetUserName("Rook"); });
    EXPECT_TRUE(player.Tries("Save progress", "", "Type a secret phrase first."));
    // The phrase equals the player's name, which others can see.
    EXPECT_TRUE(player.Tries("Save progress", "Rook", "Choose something that others cannot guess."));
    // All three refusals come from the game itself, before anything is sent.
    EXPECT_THAT(AskedBy(player), ElementsAre());
}

TEST(NoBackupService, BothersOnlyAPlayerWhoAsksForIt) {
    // The server lives just until the end of this statement. Its port is then free, so nothing
    // answers there.
    const int freePort = HttpServer({.port = 0}, {}).Port();
    Player player(freePort, "Rook", 10);
    player.Pass(5);
    // The failed attempt at launch opens no dialog. The page, which is open, does say it, and
    // pressing the button brings the same message in a dialog.
    EXPECT_FALSE(player.Shows("OK"));
    EXPECT_TRUE(player.ComesToShow("The backup server does not answer.")) << "on the page that they opened";
    EXPECT_TRUE(player.Tries("Save progress", "secret", "The backup server does not answer."));
}

}  // namespace
