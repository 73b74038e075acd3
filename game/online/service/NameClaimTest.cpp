#include "game/online/service/NameClaim.h"

#include <gmock/gmock.h>

#include "engine/data/TemporaryFolder.h"
#include "game/foundation/language/Filled.h"
#include "game/foundation/settings/Saved.h"
#include "game/foundation/user/CoreUser.h"
#include "game/foundation/utilities/CoreUtils.h"
#include "game/menu/MainMenuController.h"
#include "game/online/service/Fetched.h"
#include "game/online/service/Refusals.h"
#include "game/online/service/WebApi.h"
#include "game/testing/StartedGame.h"
#include "server/web/WebService.h"

using testing::HasSubstr;
using testing::Not;

namespace {

const std::string Board = "0123456789abcdef";

class Player : public StartedGame {
public:
    explicit Player(const std::string& name) {
        Start();
        Type("Name field", name);
    }

    void Visit(const std::string& host) {
        Do([&] { WebApi::instance->SetHost(host); });
    }
    /// What the open dialog says; empty when there is none.
    std::string Message() {
        std::string text;
        Do([&] {
            const Ref<Dialog> dialog = MainMenuController::instance->genericPanel;
            if (dialog->IsOpen())
                text = dialog->object.FindChild("Text")->Get<Text>()->Get();
        });
        return text;
    }
    void Close() {
        // It takes no answer before it can be read.
        Pass(0.25f);
        Press("OK");
    }
    /// The hangar's page with the name shows that it is another player's.
    bool IsWarned() {
        Pass(0.1f);
        return Shows("Name already in use") && Shows("It is mine");
    }
    void TellScore(int score) {
        Do([&] {
            // A function and not a finished query: it is called again after a change of name, so
            // the name and the hash made from it fit each other.
            const auto query = [score = std::to_string(score)] {
                const std::string name = CoreUser::instance->GetNickName();
                return WebApi::Query{{"accessID", Board},
                                     {"username", name},
                                     {"score", score},
                                     {"hash", CoreUtils::GetHash(name + score + Board.substr(0, 10))}};
            };
            WebApi::instance->Tell({.path = "/Games/Api/submitScore.php",
                                    .query = query,
                                    .what = Refusals::Score,
                                    .heard = [this](const Fetched<std::string>& word) {
                                        // Every answer is appended with a space behind it, so
                                        // "NameIsTaken true " proves the order as well as the
                                        // number of attempts.
                                        heard += word ? *word + " " : word.Problem().key + " ";
                                    }});
        });
    }
    std::string Scores() {
        WebCall call;
        Do([&] {
            call = WebApi::instance->Send("/Games/Api/getScores.php",
                                          {{"accessID", Board}, {"a", "t"}, {"username", "x"}});
        });
        // The reply is read only after the call is done.
        Awaits([&] { return call.IsDone(); });
        return call.Reply().body;
    }

    std::string heard;
};

class SharedName : public testing::Test {
protected:
    // The order of the members matters: the service needs the folder for its database and is
    // destroyed before it, and both addresses need the service's port.
    TemporaryFolder folder;
    // Port 0 lets the system pick a free one, which Port() then tells.
    WebService service{{{.port = 0}, folder.Path() + "/web.sqlite"}};
    const std::string port = ":" + std::to_string(service.Port());
    const std::string here = "127.0.0.1" + port;
};

/// Both time and the service go on.
bool Comes(Player& player, const std::function<bool()>& condition) {
    // At most 200 rounds, which is two seconds of sleep for the service and 200 times 0.1, or 20,
    // seconds for the game.
    for (int tries = 0; tries < 200; ++tries) {
        if (condition())
            return true;
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
        player.Pass(0.1f);
    }
    return false;
}

TEST_F(SharedName, WhoHasItSecondReadsSoOnceAndWhatWasRefusedCountsUnderTheNextName) {
    Player first("Rook");
    first.Visit(here);
    // With this score the name becomes the first player's, so the second finds it taken.
    first.TellScore(70);
    ASSERT_TRUE(Comes(first, [&] { return first.heard == "true "; }));
    // Longer than the second between two looks of NameClaim, so a wrong message would have had
    // time to appear.
    first.Pass(2);
    EXPECT_EQ(first.Message(), "");

    Player second("Rook");
    second.Press("Settings");
    second.Press("Hangar");
    second.Visit(here);
    ASSERT_TRUE(Comes(second, [&] { return !second.Message().empty(); }));
    EXPECT_THAT(second.Message(), HasSubstr("“Rook” is another player"));
    // The second player never had the name at another host, so the text without a way back is
    // expected.
    EXPECT_THAT(second.Message(), Not(HasSubstr("yours at")));
    EXPECT_EQ(second.Misfits(), "");
    second.Close();
    EXPECT_TRUE(second.IsWarned());

    // The refused score leads to NoteRefusal again, but the pair is known by then and no dialog
    // follows.
    second.TellScore(90);
    ASSERT_TRUE(Comes(second, [&] { return second.heard == "NameIsTaken "; }));
    second.Pass(3);
    EXPECT_EQ(second.Message(), "") << "it was read";
    // A new run begins with no refusals in memory. It asks again and warns on the page, while the
    // saved mark keeps the dialog away.
    second.Start();
    ASSERT_TRUE(Comes(second, [&] { return second.IsWarned(); }));
    EXPECT_EQ(second.Message(), "") << "it was read in the run before";

    second.heard.clear();
    second.TellScore(80);
    ASSERT_TRUE(Comes(second, [&] { return second.heard == "NameIsTaken "; }));
    // The refused score is still waiting for a name that is not refused. Under the new one it goes
    // out again without another call of TellScore.
    second.Type("Name field", "Pawn");
    ASSERT_TRUE(Comes(second, [&] { return second.heard == "NameIsTaken true "; }));
    EXPECT_FALSE(second.IsWarned());
    EXPECT_THAT(second.Scores(), HasSubstr("Pawn"));
}

TEST_F(SharedName, WhoFindsItTakenAtANewAddressReadsTheWayBackAndItWorks) {
    Player member("Rook");
    // It is this computer too, but not by a name that says so.
    member.Visit("0.0.0.0" + port);
    // Makes the name the member's at 0.0.0.0. That doesn't count as this computer, so NameClaim
    // saves it as the name's home.
    member.TellScore(70);
    ASSERT_TRUE(Comes(member, [&] { return member.heard == "true "; }));
    member.Pass(2);

    member.Visit(here);
    ASSERT_TRUE(Comes(member, [&] { return !member.Message().empty(); }));
    EXPECT_THAT(member.Message(), HasSubstr("yours at http://0.0.0.0" + port));
    // Counts down so that language 0 comes last, in which the rest of the test looks for its
    // texts.
    for (int language = 10; language >= 0; --language) {
        member.Do([&] {
            LocalizationManager::instance->SetLanguage(language);
            // A name of 16 characters and a long address, to see that the message still fits its
            // dialog in each language.
            MainMenuController::instance->ShowMessage(
                LocalizationManager::GetText("Name already in use"),
                Replaced(Filled("NameCountsElsewhere", "A name of 16 let"), "{1}",
                         "https://example.org:8055"));
        });
        member.Pass(0.1f);
        EXPECT_EQ(member.Misfits(), "") << language;
    }
    member.Close();

    const auto go = [&](const std::string& host, const std::string& button) {
        member.Press("Settings");
        member.Press("Backup");
        member.Type("Host", host);
        member.Type("Identifier", "a rook's phrase");
        member.Press(button);
    };
    // KeyFor makes a different key for each host name, so the service sees two installations here.
    // Saving under one and restoring under the other with the same phrase shows that they belong
    // together.
    go("0.0.0.0" + port, "Save progress");
    ASSERT_TRUE(Comes(member, [&] { return member.Message() == "Your progress is saved."; }));
    member.Close();
    go(here, "Restore progress");
    ASSERT_TRUE(Comes(member, [&] { return member.Shows("Not now"); }));
    member.Pass(0.25f);
    // Declining what the dialog offers is enough: the name counts as the member's all the same.
    member.Press("Not now");
    member.Press("Hangar");
    ASSERT_TRUE(Comes(member, [&] { return !member.IsWarned(); }));
    member.heard.clear();
    // The warning's end could be the game's opinion alone; an accepted score shows that the
    // service agrees.
    member.TellScore(90);
    EXPECT_TRUE(Comes(member, [&] { return member.heard == "true "; }));
}

TEST_F(SharedName, WhoseServerNoLongerEncryptsReadsWhyNothingIsSent) {
    Player player("Rook");
    const std::string host = "http://0.0.0.0" + port;
    // Comes before the host is marked as encrypted, because SetHost takes such a mark away.
    player.Visit(host);
    // As after an answer by TLS.
    player.Do([&] { Saved::Write("EncryptedHosts", std::vector{host}); });
    EXPECT_TRUE(Comes(player, [&] { return player.Message().starts_with("There is no secure connection"); }))
        << player.Message();
}

}  // namespace
