/*
 * Tries the web client against HTTP servers that run inside the test, then feeds made-up replies
 * to the readers of `Fetched`. In the first kind a `Listener` answers and keeps the last question,
 * so that a test sees what really went over the wire. A request is begun inside `Do`; afterwards
 * the game is stepped from outside until the call is done. The second kind needs no server, but it
 * runs within a started game too, in whose language the reasons are worded.
 */
#include "game/online/service/WebApi.h"

#include <gmock/gmock.h>

#include <chrono>
#include <cstdlib>
#include <random>
#include <thread>

#include "engine/data/Preferences.h"
#include "engine/data/TemporaryFolder.h"
#include "engine/text/Utf8.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/Saved.h"
#include "game/multiplayer/sessions/ServerChoice.h"
#include "game/online/service/Fetched.h"
#include "game/testing/ManagedGame.h"
#include "server/web/HttpServer.h"
#include "server/web/WebRefusal.h"

using testing::HasSubstr;

namespace {

/// Keeps what it is asked.
class Listener : public Endpoint {
public:
    // The form that `SendsListsAndFiles` posts has to fit into this as well, with its boundaries
    // and headers.
    std::size_t LongestBody(const Question&) const override { return 1000; }
    Answer Reply(const Question& question) override {
        // Stored before the answer goes out, so whoever has seen a call succeed finds its question
        // here.
        last = question;
        return {Answer::Good, "OK"};
    }
    // Stays as constructed until a request gets through. The checks of its key after a failed call
    // rely on that.
    Question last;
};

class Player : public ManagedGame {
public:
    Player() { Start(); }

    /// The service answers in real time.
    void Await(const WebCall& call) {
        // Ten thousand naps of a millisecond give the service at least ten seconds. The steps have
        // no length, so the game's own clock doesn't run on meanwhile.
        for (int tries = 0; tries < 10'000 && !call.IsDone(); ++tries) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            Step(0);
        }
        // This looks at the transport alone: a refusal with a status has no error text and has to
        // be checked by the test.
        EXPECT_EQ(call.Reply().error, "");
    }
};

TEST(WebApi, AServiceLearnsOnlyTheKeyThatIsMeantForIt) {
    Listener listener;
    // Port 0 lets the system pick a free one, so the addresses below are put together from what
    // `Port` tells.
    const HttpServer server({.port = 0}, {{"/page", &listener}});
    const std::string port = ":" + std::to_string(server.Port());
    Player game;
    const auto keyAt = [&](const std::string& host) {
        // Declared outside `Do`, because the request would end with the object before `Await`
        // could step the game.
        WebCall call;
        game.Do([&] {
            WebApi::instance->SetHost(host);
            call = WebApi::instance->Send("/page", {});
        });
        game.Await(call);
        return listener.last.key;
    };
    // The usual host has to carry this run's port, or neither address below would count as the
    // usual one.
    game.Do([&] { WebApi::instance->usualHost = "http://127.0.0.1" + port; });
    const std::string usual = keyAt("127.0.0.1" + port), strange = keyAt("localhost" + port);
    game.Do([&] { EXPECT_EQ(usual, Game::Current()->preferences.GetText(WebApi::installationPrefKey)); });
    EXPECT_EQ(strange.size(), 64);
    // A key that merely had something added to the first one would give it away.
    EXPECT_EQ(strange.find(usual), strange.npos);
    EXPECT_EQ(keyAt("http://LOCALHOST" + port), strange) << "it is the same host";
}

TEST(WebApi, AnAddressTypedForRoomsNamesTheWebServiceTooUntilThePlayerSetsAnother) {
    Player game;
    game.Do([] {
        const WebApi& web = *WebApi::instance;
        ServerChoice::SetTypedAddress("example.org:5056");
        ServerChoice::Choose(ServerChoice::SelfHosted);
        EXPECT_EQ(web.Host(), "") << "nobody plays";

        *WebApi::isPlayed = true;
        // The host comes from the rooms' address, but its port 5056 is replaced by that of the web
        // service.
        EXPECT_EQ(web.Host(), "http://example.org:8055");
        // Setting the very host that already follows from the other choices doesn't count as
        // naming one. Otherwise example.org would stay after the typed address has changed.
        WebApi::instance->SetHost(web.Host());
        ServerChoice::SetTypedAddress("no address");
        EXPECT_EQ(web.Host(), web.usualHost) << "a page that shows the host may set it again";
        ServerChoice::SetTypedAddress("example.org");
        // Here the same call does count, since example.org is what would follow at this moment and
        // the usual host differs from it.
        WebApi::instance->SetHost(web.usualHost);
        EXPECT_EQ(web.Host(), web.usualHost) << "the player has named it";
        // An empty name gives the choice back. The typed address is still there, but it has no say
        // once another server than the self-hosted one is chosen.
        WebApi::instance->SetHost("");
        ServerChoice::Choose("This computer");
        EXPECT_EQ(web.Host(), web.usualHost);
    });
}

TEST(WebApi, TellsAServerItsKeyOnlyIfItsCertificateIsTrusted) {
    const TemporaryFolder folder;
    const std::string certificate = folder.Path() + "/certificate", privateKey = folder.Path() + "/key";
    // Makes a certificate that vouches for itself, so no authority stands behind it. The key is
    // left without a passphrase, as nobody is there to type one.
    const std::string make =
        "openssl req -x509 -newkey ec -pkeyopt ec_paramgen_curve:prime256v1 -nodes "
        "-subj /CN=nobody 2>/dev/null -keyout " +
        privateKey + " -out " + certificate;
    ASSERT_EQ(std::system(make.c_str()), 0);
    // Both servers share it, so a key that reached either of them would show.
    Listener listener;
    const HttpServer secured({.port = 0, .certificate = certificate, .privateKey = privateKey},
                             {{"/page", &listener}}),
        plain({.port = 0}, {{"/page", &listener}});
    Player game;
    const auto ask = [&](const std::string& host, const HttpServer& server) {
        WebCall call;
        game.Do([&] {
            WebApi::instance->SetHost(host + ":" + std::to_string(server.Port()));
            call = WebApi::instance->Send("/page", {});
        });
        // Waits like `Await`, but without expecting success, since a failed connection is what
        // most of these calls are after.
        for (int tries = 0; tries < 10'000 && !call.IsDone(); ++tries) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            game.Step(0);
        }
        const auto answer = FetchedText(call.Reply());
        std::string text;
        game.Do([&] { text = answer ? *answer : answer.Problem().Text(); });
        return text;
    };
    // That is this computer too, but not by a name that says so.
    for (const char* host : {"https://127.0.0.1", "0.0.0.0", "http://0.0.0.0"})
        EXPECT_THAT(ask(host, secured), HasSubstr("can't be trusted")) << host;
    // The handshake has to fail before the request is written; a key that arrived along with the
    // complaint would be too late to take back.
    EXPECT_EQ(listener.last.key, "");
    EXPECT_EQ(ask("0.0.0.0", plain), "OK");
}

TEST(WebApi, WhoWasReachedByTlsIsNeverSpokenToWithoutUntilTheAddressIsTypedAgain) {
    Listener listener;
    const HttpServer plain({.port = 0}, {{"/page", &listener}});
    const std::string host = "http://0.0.0.0:" + std::to_string(plain.Port());
    Player game;
    game.Do([&] {
        // This has to come before the list is written, because `SetHost` takes the host off it
        // again.
        WebApi::instance->SetHost(host);
        // As after an answer by TLS.
        Saved::Write("EncryptedHosts", std::vector{host});
    });
    const auto ask = [&] {
        WebCall call;
        std::string text;
        game.Do([&] { call = WebApi::instance->Send("/page", {}); });
        for (int tries = 0; tries < 10'000 && !call.IsDone(); ++tries) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            game.Step(0);
        }
        game.Do([&] {
            const auto answer = FetchedText(call.Reply());
            text = answer ? *answer : answer.Problem().Text();
        });
        return text;
    };
    // The server would answer a plain request, so the failure comes from the client's refusal to
    // fall back.
    EXPECT_THAT(ask(), HasSubstr("no secure connection"));
    EXPECT_EQ(listener.last.key, "");
    // The same address is enough: it is the act of setting it that makes the client forget.
    game.Do([&] { WebApi::instance->SetHost(host); });
    EXPECT_EQ(ask(), "OK");
}

TEST(WebApi, SendsListsAndFiles) {
    Listener listener;
    const HttpServer server({.port = 0}, {{"/page", &listener}});
    Player game;
    WebCall call;
    game.Do([&] {
        WebApi::instance->SetHost("127.0.0.1:" + std::to_string(server.Port()));
        // The plus sign separates the entries, so one within an entry must become %2B, and a blank
        // becomes %20 instead of the plus that forms often use.
        EXPECT_THAT(WebApi::instance->Address("/page", {{"list", std::vector<std::string>{"a b", "c+"}}}),
                    HasSubstr("/page?list=a%20b+c%2B"));
        call = WebApi::instance->Send({.path = "/page",
                                       .query = {{"t", "saveimage"}},
                                       .files = {{"myImage", "a.png", "image/png", "bytes"}}});
    });
    game.Await(call);
    EXPECT_EQ(*FetchedText(call.Reply()), "OK");
    EXPECT_TRUE(listener.last.isPost);
}

// The count starts at 1, so that a value that couldn't be read can be told from a zero.
struct Row {
    std::string name;
    int count = 1;

    static void Describe(ClassOf<Row>& it) {
        it.Field("name", &Row::name);
        it.Field("count", &Row::count);
    }
};

TEST(Fetched, HoldsPlainRowsAndLeavesOutTheRest) {
    Player game;
    // Four entries come in and two rows come out. The line break's two characters become a blank
    // each, hence the double blank in the name, while the mark that reverses the direction of
    // writing vanishes along with the blanks at the ends.
    game.Do([] {
        const auto rows = FetchedList<Row>({.status = 200, .body = R"([
            {"name": " Two\r\nlines\u202e ", "count": 2}, {"name": "more", "count": "many"}, 7, {"other": []}])"});
        ASSERT_TRUE(rows);
        ASSERT_EQ(rows->size(), 2);
        EXPECT_EQ(rows->front().name, "Two  lines");
        EXPECT_EQ(rows->back().count, 1);

        // These are 1001 rows in about 912,000 bytes: too many rows, but not too long an answer.
        // The surplus is cut off and the rest still counts.
        std::string many = "[{}";
        for (int i = 0; i < 1000; ++i)
            many += R"(,{"name":")" + std::string(900, 'n') + "\"}";
        EXPECT_EQ(FetchedList<Row>({.status = 200, .body = many + "]"})->size(), FetchedLimits::Rows);
        const auto longest = FetchedRecord<Row>({.status = 200, .body = R"({"name":")" + many + "\"}"});
        EXPECT_FALSE(longest) << "there are quotation marks in it";
        // A long text is shortened as well, from 2000 letters to 1000, instead of spoiling its
        // record.
        const std::string text(2000, 't');
        EXPECT_EQ(FetchedRecord<Row>({.status = 200, .body = R"({"name":")" + text + "\"}"})->name.size(),
                  1000);
    });
}

TEST(Fetched, NoDamagedListHurts) {
    Player game;
    game.Do([] {
        const std::string whole =
            R"([{"name":"Va\u00e4lley \"兵\"","count":12},{"name":null,"count":-1e9,"x":[{}]}])";
        // Mostly what JSON is built of, so that the damage hits its structure, and the byte FF,
        // which UTF-8 never contains.
        const std::string pieces = "[]{}\":,\\u0e9-.\xFF\n n";
        // Without a seed of its own it throws the same numbers in each run, so a failure can be
        // repeated.
        std::mt19937 dice;
        int good = 0;
        for (int round = 0; round < 20'000; ++round) {
            std::string text = whole;
            // One to five bytes are changed: round 7 starts at 2 and changes three. They are bytes
            // and not letters, so the Chinese sign can be torn apart too.
            for (int change = round % 5; change >= 0; --change)
                text[dice() % text.size()] = pieces[dice() % pieces.size()];
            // The text has about 80 bytes, so a length from 0 to 199 cuts it short in roughly two
            // rounds of five.
            const auto rows = FetchedList<Row>({.status = 200, .body = text.substr(0, dice() % 200)});
            good += bool(rows);
            if (rows)
                for (const Row& row : *rows)
                    ASSERT_TRUE(IsUtf8(row.name)) << text;
        }
        EXPECT_GT(good, 100) << "they are damaged beyond use";
    });
}

TEST(Fetched, SaysWhyThereIsNothing) {
    Player game;
    game.Do([] {
        const std::string silent = "The game's server does not answer.";
        const std::string garbled = "The game's server sent an answer that can't be read.";
        // An error means silence, and a status without a usable answer means garbling. Only the
        // words of a refusal are shown, with the line break made a blank and the opening bracket
        // dropped. A known X-Refusal has its own sentence; an unknown one falls back on the body.
        // The million brackets would exhaust a reader that calls itself for each level, and the
        // last case is a proper empty list that is merely too long.
        const std::pair<WebReply, std::string> cases[]{
            {{.error = "Failed to connect"}, silent},
            {{}, garbled},
            {{.status = 302, .body = "[]"}, garbled},
            {{.status = 502, .body = "<html>Bad gateway"}, garbled},
            {{.status = 409, .body = "This title is\n<b>taken"},
             "The game's server refuses: This title is b>taken"},
            {{.status = 429}, "Too many attempts. Please try again later."},
            {{.status = 429, .headers = {{"X-Refusal", "TooManyInvitations"}}},
             "Four players have not answered yet."},
            {{.status = 409, .body = "Full moon", .headers = {{"X-Refusal", "FullMoon"}}},
             "The game's server refuses: Full moon"},
            {{.status = 200, .body = ""}, garbled},
            {{.status = 200, .body = "{}"}, garbled},
            {{.status = 200, .body = "[{}"}, garbled},
            {{.status = 200, .body = "[\"\xFF\"]"}, garbled},
            {{.status = 200, .body = std::string(1 << 20, '[')}, garbled},
            {{.status = 200, .body = "[" + std::string(2 << 20, ' ') + "]"}, garbled},
        };
        for (const auto& [reply, reason] : cases) {
            const auto rows = FetchedList<Row>(reply);
            EXPECT_FALSE(rows);
            // Some bodies are megabytes long, so a failure quotes no more than their beginning.
            EXPECT_EQ(rows.Problem().Text(), reason) << reply.status << " " << reply.body.substr(0, 30);
        }
        EXPECT_EQ(FetchedText({.status = 404, .body = "None"}).Problem().status, ServiceProblem::Unknown);
    });
}

// Also in all other languages, since they have the same keys.
TEST(Fetched, HasWordsForEachRefusalOfTheService) {
    Player game;
    game.Do([] {
        // Runs up to `Count`, so a refusal that is added to the enum is checked without a change
        // here.
        for (int i = 0; i < static_cast<int>(WebRefusal::Count); ++i) {
            const Answer answer = Refused(static_cast<WebRefusal>(i));
            // A key that comes back unchanged is taken as one without a text.
            EXPECT_NE(LocalizationManager::GetText(answer.reason), answer.reason);
        }
    });
}

}  // namespace
