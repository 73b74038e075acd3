/*
 * Drives a ProgressEndpoint through its public Reply, over a database and a log folder in a
 * temporary folder, to pin down who may load, replace or log under a name. Save and Load build a
 * question for the name Rook with Ask and hand it to the fixture's Reply, which turns the answer
 * into one string to compare. Address and time are fields that a test moves by hand, so quotas run
 * out and grow back without any waiting.
 */
#include "server/web/ProgressEndpoint.h"

#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>

#include "engine/data/TemporaryFolder.h"
#include "engine/text/Md5.h"
#include "engine/text/Percent.h"
#include "engine/text/Utf8.h"

using testing::HasSubstr;
using testing::Not;

namespace {

const std::string Home(32, 'h'), Away(32, 'a'), Stranger(32, 's');
// The percent sign, the plus, the spaces and the character beyond ASCII would come back changed if
// the body were decoded wrongly or twice.
const std::string Record = R"({"expPoints":7,"avatarPrefabName":"100% 兵 +"})";

class Progress : public testing::Test {
protected:
    // The hash covers the prefix, the name and the game that the question itself names, so for
    // Rook it is the MD5 of "xyRookg", without the "game" that the endpoint was given.
    Question Ask(const std::string& kind, const std::string& key, const std::string& name,
                 const std::string& identifier, const std::string& body = "") const {
        return {.isPost = kind != "load",
                .query = {{"t", kind},
                          {"gameid", "g"},
                          {"u", name},
                          {"itchid", identifier},
                          {"hash", Md5("xy" + name + "g")}},
                .key = key,
                .address = address,
                .body = PercentEncoded(body),
                .time = time};
    }
    // Gives the text of a good answer, or else the status as text: "409" is a refusal, while "ID
    // not found" comes with the status Good. A refusal must not contain "ok" in any case, or it
    // could pass for the "OK" of a save.
    std::string Reply(const Question& question) {
        const Answer answer = endpoint.Reply(question);
        if (answer.status != Answer::Good)
            EXPECT_THAT(LowerCase(answer.text), Not(HasSubstr("ok")));
        return answer.status == Answer::Good ? answer.text : std::to_string(answer.status);
    }
    std::string Save(const std::string& key, const std::string& identifier,
                     const std::string& record = Record) {
        return Reply(Ask("save", key, "Rook", identifier, record));
    }
    std::string Load(const std::string& key, const std::string& identifier) {
        return Reply(Ask("load", key, "Rook", identifier));
    }

    std::string address = "10.0.0.1";
    double time = 0;
    // The order matters: the database lies in the folder, and the players and the endpoint hold on
    // to the database. Destruction runs backwards, so each outlives what uses it.
    TemporaryFolder folder;
    Database database{folder.Path() + "/web.sqlite"};
    Players players{database};
    ProgressEndpoint endpoint{database, players, folder.Path() + "/logs", "xy", "game"};
};

TEST_F(Progress, ANameBelongsToTheKeyThatFirstSavedUnderIt) {
    EXPECT_EQ(Load(Home, "Rook"), "ID not found");
    EXPECT_EQ(Save(Home, "Rook"), "OK");

    // No identifier has been saved yet, so neither the name, nor an empty one, nor a guess may
    // match anything.
    for (const char* guess : {"Rook", "", "anything"}) {
        EXPECT_EQ(Load(Stranger, guess), "ID not found");
        EXPECT_EQ(Save(Stranger, guess, "{}"), "409");
    }
    EXPECT_EQ(Reply(Ask("saveLog", Stranger, "Rook", "", "forged")), "409");
    EXPECT_EQ(Load(Home, "Rook"), Record);
}

TEST_F(Progress, TheIdentifierLetsAnotherInstallationFetchAndThenSave) {
    Save(Home, "old secret");
    Save(Home, "rook@example.org");
    // An identifier equal to the name counts as none, so this save leaves the previous one in
    // force, as the load by Away shows.
    Save(Home, "Rook");

    // Even the right identifier does not let a new key save. The key has to load with it first,
    // and can then save without it.
    EXPECT_EQ(Save(Away, "rook@example.org", "{}"), "409");
    EXPECT_EQ(Load(Away, "old secret"), "ID not found");
    EXPECT_EQ(Load(Away, "rook@example.org"), Record);
    EXPECT_EQ(Save(Away, "Rook", R"({"expPoints":8})"), "OK");
    EXPECT_EQ(Load(Home, "Rook"), R"({"expPoints":8})");
}

TEST_F(Progress, AnOwnerNeedsNoIdentifierButIsNotLeftToBelieveInAWrongOne) {
    Save(Home, "Rook");
    EXPECT_EQ(Load(Home, "anything"), Record) << "there is none yet";

    Save(Home, "secret");
    Load(Away, "secret");
    // Twenty rounds are more than the five wrong tries allowed below, and time stands still, so
    // right or absent identifiers cannot be using those up.
    for (int i = 0; i < 20; ++i) {
        EXPECT_EQ(Load(Home, "secret"), Record);
        EXPECT_EQ(Load(Away, ""), Record) << "the other installation stays an owner";
    }
    for (int i = 0; i < 5; ++i)
        EXPECT_EQ(Load(Home, "guess"), "ID not found");
    // After five wrong ones even the right one is refused, but an owner who gives none still gets
    // the record.
    EXPECT_EQ(Load(Home, "secret"), "429");
    for (const char* none : {"", "Rook"})
        EXPECT_EQ(Load(Home, none), Record);
}

TEST_F(Progress, OnlyASaveByHandReplacesARecordThatIsFurtherOn) {
    Save(Home, "Rook");
    // The stored record has 7 points. Six are fewer, "8" is text and no number, and the last has
    // none, so each counts as behind, while an equal 7 passes below.
    for (const char* behind : {R"({"expPoints":6})", R"({"expPoints":"8"})", "{}"})
        EXPECT_EQ(Save(Home, "Rook", behind), "409") << behind;
    EXPECT_EQ(Load(Home, "Rook"), Record);

    EXPECT_EQ(Save(Home, "Rook", R"({"expPoints":7,"totalMinerals":1})"), "OK");
    // An identifier other than the name marks a save by hand, which may go back from 7 points to
    // 6.
    EXPECT_EQ(Save(Home, "secret", R"({"expPoints":6})"), "OK");
    EXPECT_EQ(Load(Home, "Rook"), R"({"expPoints":6})");
}

TEST_F(Progress, AnUnaskedSaveReplacesOnlyWhatItsGameKnowsOrHasPassed) {
    const std::string bought = R"({"expPoints":7,"unlockedWeapons":["AK9"]})", next = R"({"expPoints":8})";
    Save(Home, "secret");
    Load(Away, "secret");
    const auto save = [&](const std::string& key, const std::string& record, const std::string& known) {
        Question question = Ask("save", key, "Rook", "Rook", record);
        question.query["known"] = Md5(known);
        return Reply(question);
    };
    // Both records have 7 points, so it matters whether the known one is what is stored. For Away
    // it is; for Home, right after, it no longer is.
    EXPECT_EQ(save(Away, bought, Record), "OK");
    EXPECT_EQ(save(Home, Record, Record), "409") << "the other computer has bought something since";
    EXPECT_EQ(Load(Home, "Rook"), bought);
    // Home still names an outdated record, but 8 points are more than the stored 7. Away then
    // fails, because its 7 are behind those 8.
    EXPECT_EQ(save(Home, next, Record), "OK");
    EXPECT_EQ(save(Away, bought, bought), "409");
    EXPECT_EQ(Save(Home, "Rook", R"({"expPoints":8,"totalMinerals":1})"), "OK") << "older games name nothing";
}

TEST_F(Progress, GuessesRunOutForWhoGuessesAndGrowBack) {
    Save(Home, "secret");
    for (int i = 0; i < 5; ++i)
        EXPECT_EQ(Load(Stranger, "guess"), "ID not found");
    EXPECT_EQ(Load(Stranger, "secret"), "429");

    address = "10.0.1.1";
    EXPECT_EQ(Load(Away, "secret"), Record) << "the owner, who plays elsewhere now";
    address = "10.0.0.1";
    // A fifth of the hour, 720 seconds, brings back one of the five tries.
    time += Quota::Hour / 5;
    EXPECT_EQ(Load(Stranger, "secret"), Record);
}

TEST_F(Progress, OldLogsGiveWayBeforeTheyFillTheDisk) {
    const std::string large(7 << 20, 'l');
    // Each log has its own address, since one address may send only ten an hour, and its own
    // number in front, so that no two texts have the same hash.
    for (int i = 0; i < 12; ++i) {
        address = "10.0.2." + std::to_string(i);
        ASSERT_EQ(Reply(Ask("saveLog", Home, "Rook", "", std::to_string(i) + large)), "OK");
    }
    // Nine logs of 7 MiB make 63 MiB and a tenth would make 70, so the limit lies between. The
    // first three are gone, from the table and from the folder alike.
    EXPECT_EQ(database.Run("SELECT count(*), min(id) FROM logs"), (std::vector<Database::Row>{{"9", "4"}}));
    const std::filesystem::directory_iterator files(folder.Path() + "/logs");
    EXPECT_EQ(std::distance(files, {}), 9);
}

TEST_F(Progress, OneAddressCanTakeOnlySoManyNames) {
    // The identifier is empty, and all hundred pass although an address has only sixty identifiers
    // an hour.
    for (int i = 0; i < 100; ++i)
        ASSERT_EQ(Reply(Ask("save", Stranger, std::to_string(i), "", "{}")), "OK");
    EXPECT_EQ(Save(Stranger, ""), "429");
    address = "10.0.0.2";
    EXPECT_EQ(Save(Home, ""), "OK");
}

TEST_F(Progress, WhatIsMalformedChangesNothing) {
    Save(Home, "Rook");
    // The hash of "Rookg" lacks the prefix. Of the bodies, one ends within an escape, one is the
    // JSON array [] instead of an object, and one nests 400,000 deep. The length 6 keeps the zero
    // byte and the x after it in the name, which would otherwise be plain Rook.
    const std::vector<std::pair<std::function<void(Question&)>, const char*>> cases{
        {[](Question& it) { it.key = ""; }, "400"},
        {[](Question& it) { it.query["hash"] = Md5("Rookg"); }, "403"},
        {[](Question& it) { it.query["t"] = "delete"; }, "400"},
        {[](Question& it) { it.isPost = false; }, "400"},
        {[](Question& it) { it.body = "%7B%"; }, "400"},
        {[](Question& it) { it.body = "%5B%5D"; }, "400"},
        {[](Question& it) { it.body = "{\"a\":" + std::string(400'000, '['); }, "400"},
        {[&](Question& it) { it = Ask("save", Home, "", "", "{}"); }, "403"},
        {[&](Question& it) { it = Ask("save", Home, "Anonymous", "", "{}"); }, "403"},
        {[&](Question& it) { it = Ask("save", Home, std::string(129, 'n'), "", "{}"); }, "400"},
        // These are names like any other.
        {[&](Question& it) { it = Ask("save", Stranger, "x' OR name = 'Rook", "", "{}"); }, "OK"},
        {[&](Question& it) { it = Ask("save", Stranger, std::string("Rook\0x", 6), "", "{}"); }, "OK"},
    };
    for (std::size_t i = 0; i < cases.size(); ++i) {
        // Left as it is, this question would get 409, because {} is behind the stored 7 points. A
        // 400 or 403 therefore shows that the fault was noticed before the records were compared.
        Question question = Ask("save", Home, "Rook", "Rook", "{}");
        cases[i].first(question);
        EXPECT_EQ(Reply(question), cases[i].second) << "case " << i;
    }
    EXPECT_EQ(Load(Home, "Rook"), Record);
}

TEST_F(Progress, NoSecretReachesTheDisk) {
    Save(Home, "rook@example.org");
    Load(Away, "rook@example.org");
    EXPECT_EQ(Reply(Ask("saveLog", Home, "Rook", "rook@example.org", "what went wrong")), "OK");

    std::string stored;
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder.Path())) {
        if (!file.is_regular_file())
            continue;
        std::ifstream stream(file.path(), std::ios::binary);
        stored.append(std::istreambuf_iterator<char>(stream), {});
    }
    // Finding what should be there proves that the search reads the right files, without which the
    // missing secrets would mean nothing.
    for (const std::string& kept : {Record, std::string("what went wrong")})
        EXPECT_TRUE(stored.find(kept) != std::string::npos) << kept;
    for (const std::string& secret : {Home, Away, std::string("rook@example.org")})
        EXPECT_TRUE(stored.find(secret) == std::string::npos) << secret;
}

}  // namespace
