/*
 * Sends requests to the matchmaking, users, ladder and news endpoints on a clock that the tests
 * move by hand. The helpers build a query, and Ask passes it on as the server does, giving back
 * the JSON or the status of a refusal. Matchmaking and users share one MeetingPlace in memory, and
 * the ladder endpoints one Ladder over a database file, so what one helper says is seen by the
 * next. A match starts with Search, goes on with Say and ends in ClaimWin; the tests with crowds
 * let simulated games poll second by second.
 */
#include <gmock/gmock.h>

#include <fstream>
#include <nlohmann/json.hpp>

#include "engine/data/TemporaryFolder.h"
#include "engine/text/Utf8.h"
#include "server/web/opponents/LadderEndpoint.h"
#include "server/web/opponents/MatchmakingEndpoint.h"
#include "server/web/opponents/PublishedEndpoints.h"
#include "server/web/opponents/UsersEndpoint.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

using Json = nlohmann::json;
using Query = decltype(Question::query);

/// What a game does that searches until it has met somebody.
struct Searcher {
    std::string name, match, status;
    // since is when a search began or a changed status was last read; before pause no new search
    // starts.
    double since = 0, pause = 0;
    bool isFinder = false;
};

/// Rook, Wren and Oryx, each with an installation of its own.
class Opponents : public testing::Test {
protected:
    /// As the server does it. A refusal is its status.
    Json Ask(Endpoint& endpoint, const std::string& who, const Query& query) {
        // The key is made from who, so each who is an installation of its own. The address is who
        // as well unless homes gives another, and who is not in versions sends an empty version,
        // which CallerOf takes for the first one.
        const auto home = homes.find(who);
        const Question question{.query = query,
                                .key = who + std::string(32, 'k'),
                                .version = versions[who],
                                .address = home == homes.end() ? who : home->second,
                                .time = time};
        std::optional<Answer> answer = endpoint.ReplyAtOnce(question);
        if (!answer)
            answer = endpoint.Reply(question);
        if (answer->status != Answer::Good) {
            EXPECT_THAT(LowerCase(answer->text), testing::Not(HasSubstr("ok")));
            return answer->status;
        }
        // Parsed without exceptions: text that is no JSON gives a discarded value, which is what a
        // good report gets.
        return Json::parse(answer->text, nullptr, false);
    }
    Json Match(const std::string& who, Query query) {
        // A status request and one with s go out without a name, which ReplyAtOnce lets pass with
        // no proof. A u that is there already stays, since emplace does not replace it.
        if (!query.contains("s") && query["a"] != "GetMatchStatus")
            query.emplace("u", who);
        return Ask(matchmaking, who, query);
    }

    std::string Search(const std::string& who, const std::string& rating = "0") {
        // Leaves the name of the one who was met in found, or nothing if the player has to wait.
        // The next search overwrites it, so a test has to look at found before anybody else
        // searches.
        const Json reply = Match(who, {{"a", "RequestNewMatch"}, {"r", rating}});
        found = reply["PlayerFound"].get<bool>() ? reply["Player1"].get<std::string>() : "";
        return reply["MatchId"];
    }
    /// Empty when it is not this player's.
    std::string Status(const std::string& who, const std::string& id) {
        return Match(who, {{"a", "GetMatchStatus"}, {"id", id}}).value("Status", "");
    }
    bool Say(const std::string& who, const std::string& id, const std::string& word) {
        return Match(who, {{"a", "SetMatchStatus"}, {"s", word}, {"id", id}})["Result"];
    }
    /// A second of it.
    void Seek(Searcher& player) {
        if (player.match.empty()) {
            if (time < player.pause)
                return;
            player.match = Search(player.name);
            player.isFinder = !found.empty();
            player.since = time;
        }
        // The waiter answers Found with Accepted, and the finder answers Accepted with Created. A
        // word just said shows in the next poll: the waiter keeps Found as its status, reads
        // something newer a second later, and since starts anew then.
        const std::string now = Status(player.name, player.match);
        if (!player.isFinder && now == "Found")
            Say(player.name, player.match, "Accepted");
        else if (player.isFinder && now == "Accepted")
            Say(player.name, player.match, "Created");
        else if (now != player.status)
            player.since = time;
        player.status = now;
        // After 60 seconds without a change the player gives up, with the word that fits where the
        // match stands. This clears the match just as an end made by the other does, and the next
        // search waits three seconds.
        if (time - player.since >= 60)
            Say(player.name, player.match, now == "Found" ? "TimeOut" : "Canceled");
        if (time - player.since >= 60 || now == "Rejected" || now == "Canceled" || now == "TimeOut") {
            player.match.clear();
            player.pause = time + 3;
        }
    }
    /// The first has waited.
    std::string Play(const std::string& waiter, const std::string& finder) {
        // Begin leaves a match that has only just begun; the added minute lets a win of it count.
        const std::string id = Begin(waiter, finder);
        PassMinute();
        return id;
    }
    /// As the records tell it.
    void PassMinute() {
        // Moves the records back and not the clock forward: time stays as it is, so no request,
        // promise or proof grows older by it.
        database.Run("UPDATE duels SET began = datetime(began, '-1 minute')");
        database.Run("UPDATE ladder SET saved = datetime(saved, '-1 minute')");
    }
    // Takes a match as far as Playing. The finder must get the waiter's match, and the words must
    // be heard in this order: after a refusal the rest are not said, and the test fails.
    std::string Begin(const std::string& waiter, const std::string& finder) {
        time += 60;
        const std::string id = Search(waiter);
        EXPECT_EQ(Search(finder), id);
        EXPECT_TRUE(Say(waiter, id, "Accepted") && Say(finder, id, "Created") && Say(waiter, id, "Playing"));
        return id;
    }

    Json Report(const std::string& who, const std::string& doing = "Available") {
        return Ask(users, who, {{"t", "status"}, {"u", who}, {"maptype", doing}});
    }
    Json Invite(const std::string& who, const std::string& whom) {
        return Match(who, {{"a", "SendNotification"}, {"to", whom}, {"msg", "Come\nhere"}});
    }
    Json Messages(const std::string& who) { return Match(who, {{"a", "GetNotifications"}})["Data"]; }
    Json Answers(const std::string& who) { return Match(who, {{"a", "GetNotificationResponses"}})["Data"]; }
    Json Reply(const std::string& who, const Json& message, const std::string& words) {
        return Match(who, {{"a", "ReplyNotification"}, {"id", message["id"]}, {"msg", words}});
    }

    // Sent by the winner's own installation unless another is named, which is how a stranger can
    // claim somebody else's win.
    Json ClaimWin(const std::string& winner, const std::string& loser, std::string installation = "",
                  const std::string& match = "") {
        return Ask(results, installation.empty() ? winner : installation,
                   {{"p", winner}, {"p2", loser}, {"id", match}});
    }
    /// Of a match that is played for that time.
    static std::string NameOf(const std::string& match, int time) {
        // The second time that the two of match "m" play is "m/2".
        return match + "/" + std::to_string(time);
    }
    /// "1 Rook 1016 1:0, 2 Wren 984 0:1, ".
    std::string Places(const std::string& view, const std::string& who = "Rook",
                       const std::string& friends = "") {
        std::string text;
        for (const Json& row : Ask(ladder, who, {{"a", view}, {"p", who}, {"friends", friends}}))
            text += row["position"].dump() + " " + row["username"].get<std::string>() + " " +
                    row["score"].dump() + " " + row["wins"].dump() + ":" + row["loses"].dump() + ", ";
        return text;
    }

    // In seconds. Ask puts it into the question, and the endpoints of the meeting place go by
    // that.
    double time = 1000;
    std::string found;
    /// The addresses of those who share one.
    std::map<std::string, std::string> homes;
    /// Of the games that say theirs.
    std::map<std::string, std::string> versions;
    // Members are built in this order and torn down in reverse. The folder holds the database
    // file, and the endpoints are given references to the members above them, so a new member
    // belongs below whatever it uses.
    TemporaryFolder folder;
    Database database{folder.Path() + "/web.sqlite"};
    Players players{database};
    MeetingPlace place;
    Ladder scores{database};
    MatchmakingEndpoint matchmaking{place, scores, players, "g", 5055};
    UsersEndpoint users{place, players, "g"};
    LadderEndpoint ladder{scores, players, "g"};
    LadderResultEndpoint results{scores, players, "g"};
};

TEST_F(Opponents, MeetStepByStepAndOnlyInThatOrder) {
    const std::string id = Search("Rook");
    EXPECT_EQ(found, "");
    EXPECT_EQ(Status("Rook", id), "Waiting");
    EXPECT_EQ(Search("Wren"), id);
    EXPECT_EQ(found, "Rook");

    // Each may only say what is next, and what is theirs to say; or again what was heard.
    const struct {
        const char *who, *word;
        bool isHeard;
    } words[]{{"Wren", "Accepted", false}, {"Rook", "Created", false}, {"Rook", "Playing", false},
              {"Rook", "Found", false},    {"Rook", "Accepted", true}, {"Rook", "Accepted", true},
              {"Rook", "Rejected", false}, {"Wren", "TimeOut", false}, {"Wren", "Created", true},
              {"Wren", "Playing", false},  {"Rook", "Playing", true},  {"Rook", "Canceled", false},
              {"Wren", "Nonsense", false}, {"Wren", "Rejected", false}};
    // One match goes through all the rows, so a row depends on those before it: the fifth makes
    // the match Accepted, the ninth Created and the eleventh Playing. The sixth repeats the fifth
    // and is heard as well.
    for (const auto& [who, word, isHeard] : words)
        EXPECT_EQ(Say(who, id, word), isHeard) << who << " " << word;
    const Json status = Match("Wren", {{"a", "GetMatchStatus"}, {"id", id}});
    EXPECT_EQ(status["Player1"], "Rook");
    EXPECT_EQ(status["Player2"], "Wren");
    EXPECT_EQ(status["Port"], 5055);
}

TEST_F(Opponents, WhoSearchesFindsTheNearestRatingAndNeverThemselves) {
    // Those whom only a friend could find wait side by side.
    for (const char* name : {"Rook", "Wren", "Ida"})
        place.matches.Promise(name, std::string(name) + "'s friend", time);
    // Oryx's 1300 is 100 away from Rook and 400 from Wren, and Pell's 850 is 50 away from Wren,
    // which decides whom they find below.
    const std::string strong = Search("Rook", "1400"), weak = Search("Wren", "900"), newcomer = Search("Ida");
    Search("Oryx", "1300");
    EXPECT_EQ(found, "");
    Match("Oryx", {{"a", "CancelRequests"}});
    // 31 seconds are enough for the promises to lapse, yet fewer than the forty after which a
    // request without polls ends, so the three still wait.
    time += 31;
    EXPECT_EQ(Search("Oryx", "1300"), strong);
    EXPECT_EQ(Search("Pell", "850"), weak);
    EXPECT_NE(Search("Ida"), newcomer) << "only her own old request was left";
    EXPECT_EQ(found, "");
}

// Goes through 24 rounds: three stages of a match, either of the two leaving, and four ways to
// leave. The same two names serve in all of them, so a round has to clear up what it leaves
// behind.
TEST_F(Opponents, WhoeverIsLeftReadsItAndCanSearchAgain) {
    const std::vector<std::string> words{"", "Accepted", "Created"};
    const std::vector<std::string> sayers{"", "Rook", "Wren"};
    for (std::size_t stage = 0; stage < words.size(); ++stage)
        for (const std::string gone : {"Rook", "Wren"})
            for (const std::string way : {"crashes", "cancels", "searches", "withdraws"}) {
                SCOPED_TRACE(gone + " " + way + " at " + words[stage]);
                const std::string left = gone == "Rook" ? "Wren" : "Rook", id = Search("Rook");
                ASSERT_EQ(Search("Wren"), id);
                // Starts at 1, so stage 0 is a match that has just been found, while at stage 2
                // Rook has said Accepted and Wren Created.
                for (std::size_t i = 1; i <= stage; ++i)
                    ASSERT_TRUE(Say(sayers[i], id, words[i]));
                if (way == "cancels")
                    EXPECT_TRUE(Say(gone, id, "Canceled"));
                if (way == "searches")
                    Search(gone);
                if (way == "withdraws")
                    Match(gone, {{"a", "CancelRequests"}});
                // Whoever crashes says nothing more, while the other goes on polling once a
                // second. After 42 seconds, more than the forty allowed without a poll, the other
                // reads TimeOut and not Canceled.
                if (way == "crashes")
                    for (int second = 0; second < 42; ++second, ++time)
                        Status(left, id);
                EXPECT_EQ(Status(left, id), way == "crashes" ? "TimeOut" : "Canceled");
                // Whoever left may be waiting again, as after "searches", and the next search is
                // meant to find nobody.
                Match(gone, {{"a", "CancelRequests"}});
                const std::string next = Search(left);
                EXPECT_EQ(found, "");
                EXPECT_EQ(Status(left, next), "Waiting");
                Match(left, {{"a", "CancelRequests"}});
                // Until then, whoever has gone back on a yes meets others.
                time += 31 * 60;
            }
}

TEST_F(Opponents, MeetOnlyThoseOfTheirOwnVersion) {
    // These are two groups: Wren and Ida have the second version, Pell names the first, and Rook
    // names none, which counts as the first too.
    versions = {{"Wren", "2 1.0.0"}, {"Ida", "2 1.0.0"}, {"Pell", "1 1.0.0"}};
    for (const char* who : {"Rook", "Wren", "Ida", "Pell"})
        Report(who);
    // Wren and Ida; whoever asks is on the list as well.
    EXPECT_EQ(Ask(users, "Wren", {{"t", "listpvp"}}).size(), 2);
    EXPECT_EQ(Invite("Wren", "Rook"), Answer::Unknown);
    EXPECT_EQ(Invite("Wren", "Ida")["Result"], true);

    const std::string old = Search("Rook"), recent = Search("Wren");
    EXPECT_NE(recent, old);
    EXPECT_EQ(Match("Ida", {{"a", "GetAllActiveRequests"}})["Data"].size(), 1);
    EXPECT_EQ(Match("Ida", {{"a", "AcceptRequest"}, {"id", old}}), Answer::Unknown);
    EXPECT_EQ(Search("Ida"), recent);
    EXPECT_EQ(Search("Pell"), old) << "who says nothing has the first version";
}

TEST_F(Opponents, ARequestEndsFortySecondsAfterItsLastPoll) {
    const std::string id = Search("Rook");
    // Twenty polls 30 seconds apart keep the request alive for ten minutes, since each starts the
    // forty seconds anew. The loop ends 30 seconds after the last poll, and the 11 that follow
    // make it 41.
    for (int poll = 0; poll < 20; ++poll, time += 30)
        ASSERT_EQ(Status("Rook", id), "Waiting");
    time += 11;
    Search("Wren");
    EXPECT_EQ(found, "");
    EXPECT_EQ(Status("Rook", id), "TimeOut");
}

TEST_F(Opponents, OnlyTheTwoLearnTheNameOfTheirRoom) {
    const auto roomOf = [&](const std::string& who, const std::string& id, bool isOld = false) {
        Query query{{"a", "GetMatchStatus"}, {"id", id}};
        if (!isOld)
            query["room"] = "1";
        return Match(who, query).value("Room", "none");
    };
    const std::string id = Search("Rook");
    // The answer is dropped: this poll serves to tell the match that Rook's game asks for a room,
    // and Wren's does the same below. Oryx's game does not, further down, and so Pell is given the
    // id of the match as the room.
    roomOf("Rook", id);
    Search("Wren");
    roomOf("Wren", id);
    const std::string room = roomOf("Rook", id);
    EXPECT_NE(room, id) << "which is listed for everybody";
    EXPECT_EQ(roomOf("Wren", id), room);
    EXPECT_EQ(roomOf("Oryx", id), "none");

    const std::string other = Search("Oryx");
    roomOf("Oryx", other, true);
    Search("Pell");
    EXPECT_EQ(roomOf("Pell", other), other) << "an older game goes by the match";
}

TEST_F(Opponents, ACrowdThatOnlyPretendsToSearchKeepsNobodyApart) {
    struct {
        const char* what;
        int crowd;
        bool accepts;
        // The seconds within which Rook and Wren must have met.
        double most;
    } const attacks[]{{"nobody", 0, false, 3},
                      {"a crowd that never answers", 60, false, 15},
                      {"a crowd that accepts, and does not come", 60, true, 15}};
    for (const auto& [what, crowd, accepts, most] : attacks) {
        SCOPED_TRACE(what);
        // Each crowd starts without old matches and promises; the clock and the proven names go
        // on.
        place.matches = Matches();
        std::vector<std::string> fakes, matches;
        for (int i = 0; i < crowd; ++i) {
            fakes.push_back("fake" + std::to_string(i));
            homes[fakes.back()] = "hostile";
            // Else they would find each other.
            place.matches.Promise(fakes.back(), "nobody", time);
            matches.push_back(Search(fakes.back()));
        }
        // The promises lapse here, so the crowd can be found by the two, who begin to search only
        // now.
        time += 31;
        std::vector<Searcher> honest{{"Rook"}, {"Wren"}};
        const double start = time;
        // The same match is not enough, since both have an empty one at first; Rook must have read
        // Created too.
        const auto haveMet = [&] {
            return honest[0].match == honest[1].match && honest[0].status == "Created";
        };
        for (; !haveMet() && time < start + 600; ++time) {
            for (Searcher& player : honest)
                Seek(player);
            // Status stands first in the condition, so each fake polls every second and its
            // request does not run out. The crowd that accepts also searches anew whenever the
            // clock is at a multiple of five, and can so take up somebody who waits.
            for (int i = 0; i < crowd; ++i)
                if (Status(fakes[i], matches[i]) == "Canceled" || (accepts && int(time) % 5 == 0))
                    matches[i] = Search(fakes[i]);
        }
        // With no crowd it takes exactly 3. In the first second Wren finds Rook, in the next Rook
        // says Accepted and Wren, who polls after that, says Created, and in the third Rook reads
        // it; the clock has moved on once more when haveMet is asked.
        EXPECT_LE(time - start, most);
        time += 3600;
    }
}

TEST_F(Opponents, WhoGoesBackOnAYesDoesSoToOneOnlyAFewTimes) {
    std::vector<Searcher> fakes, honest;
    for (int i = 0; i < 12; ++i) {
        fakes.push_back({"fake" + std::to_string(i)});
        homes[fakes.back().name] = "hostile";
    }
    // They begin two seconds after the fakes, who are waiting by then.
    for (int i = 0; i < 6; ++i)
        honest.push_back({.name = "honest" + std::to_string(i), .pause = time + 2});
    const auto hasMet = [&](const Searcher& player) {
        // Two of the honest must be in the same match; one who has met a fake has a count of 1 and
        // goes on.
        return player.status == "Created" && std::ranges::count(honest, player.match, &Searcher::match) == 2;
    };
    const double start = time;
    for (; !std::ranges::all_of(honest, hasMet) && time < start + 1200; ++time) {
        // The promise to nobody is dated 29.5 seconds back, so it still holds for the search in
        // this second and has lapsed in the next, when others may find the fake.
        for (Searcher& fake : fakes) {
            // Else they would find each other.
            if (fake.match.empty())
                place.matches.Promise(fake.name, "nobody", time - 29.5);
            Seek(fake);
            // The match is made by then, and the fake goes back on it after 30 seconds, half of
            // the 60 after which Seek would give up.
            if (fake.status == "Created" && time - fake.since >= 30)
                Say(fake.name, fake.match, "Canceled");
        }
        // Whoever has met goes on polling as a game does, but not through Seek, which would cancel
        // the match after 60 seconds without a change.
        for (Searcher& player : honest)
            if (!hasMet(player))
                Seek(player);
            else
                Status(player.name, player.match);
    }
    EXPECT_LE(time - start, 200);
}

TEST_F(Opponents, WhoOnlyPretendsToHaveComeIsNotMetAgainAtOnce) {
    for (const int secondsPlayed : {60, 600}) {
        const std::string id = Begin("Rook", "Wren");
        time += secondsPlayed;
        Say("Wren", id, "Canceled");
        Search("Rook");
        Search("Wren");
        // found is what Wren's search has left. After 60 seconds of play the two are kept apart
        // for now, while after 600 they meet again at once.
        EXPECT_EQ(found, secondsPlayed == 60 ? "" : "Rook");
        for (const char* who : {"Rook", "Wren"})
            Match(who, {{"a", "CancelRequests"}});
        // With the 60 seconds that Begin adds, the next round searches 180 seconds later, and
        // Begin expects the two to meet by then.
        time += 120;
    }
}

TEST_F(Opponents, TwoWhoAreLeftToEachOtherMeetAgainAfterOneHasCancelled) {
    const std::string first = Search("Rook");
    ASSERT_EQ(Search("Wren"), first);
    ASSERT_TRUE(Say("Rook", first, "Accepted") && Say("Wren", first, "Canceled"));
    std::map<std::string, std::string> matches;
    // Right after the cancelled match the two are kept apart, and each waits in a match of its
    // own.
    for (const char* who : {"Rook", "Wren"}) {
        matches[who] = Search(who);
        EXPECT_EQ(found, "");
    }
    // As games in the background do it.
    const double start = time;
    // Each polls every 15 seconds and searches anew on reading Canceled. That is how two who wait
    // in different matches can still come together, and the limit of 150 seconds leaves ten such
    // steps for it.
    for (; matches["Rook"] != matches["Wren"] && time < start + 600; time += 15)
        for (auto& [who, match] : matches)
            if (Status(who, match) == "Canceled")
                match = Search(who);
    EXPECT_LE(time - start, 150);
}

TEST_F(Opponents, ASchoolClassThatLeavesOneWaitingStillMeetsOthers) {
    const auto meets = [&](const std::string& waiter, const std::string& finder) {
        const std::string id = Search(waiter);
        const bool hasMet = Search(finder) == id;
        Match(waiter, {{"a", "CancelRequests"}});
        Match(finder, {{"a", "CancelRequests"}});
        return hasMet;
    };
    for (int i = 0; i < 5; ++i)
        homes["pupil" + std::to_string(i)] = "school";
    // The pupils poll but do not accept, so Rook gives each up after 36 seconds, before anybody's
    // silence could end the match. After three such failures Rook still finds the fourth pupil, as
    // the assertion on the search demands; it is the fourth failure that keeps Rook from this
    // address.
    for (int i = 0; i < 4; ++i) {
        const std::string pupil = "pupil" + std::to_string(i), id = Search(pupil);
        ASSERT_EQ(Search("Rook"), id);
        for (int second = 0; second < 36; ++second, ++time) {
            Status(pupil, id);
            Status("Rook", id);
        }
        EXPECT_TRUE(Say("Rook", id, "TimeOut"));
    }
    // This pupil has not searched before, and is kept from Rook for the address alone. It concerns
    // these two sides only: Wren still meets the pupil, and Rook still meets Wren.
    EXPECT_FALSE(meets("pupil4", "Rook"));
    EXPECT_TRUE(meets("pupil4", "Wren"));
    EXPECT_TRUE(meets("Rook", "Wren"));
}

TEST_F(Opponents, AnInstallationSearchesOnceWhateverItCallsItself) {
    const std::string first = Search("Rook");
    // The key stays Rook's while the name changes, so this search replaces the first, and Wren
    // sees one open request and not two.
    Ask(matchmaking, "Rook", {{"a", "RequestNewMatch"}, {"u", "Rook II"}, {"r", "0"}});
    EXPECT_EQ(Status("Rook", first), "Canceled");
    EXPECT_EQ(Match("Wren", {{"a", "GetAllActiveRequests"}})["Data"].size(), 1u);
}

TEST_F(Opponents, AnOpenRequestIsListedForOthersAndTakenUpOnce) {
    const std::string id = Search("Rook");
    const auto open = [&](const char* who) { return Match(who, {{"a", "GetAllActiveRequests"}})["Data"]; };
    EXPECT_THAT(open("Rook"), IsEmpty());
    ASSERT_EQ(open("Wren").size(), 1u);
    EXPECT_EQ(open("Wren")[0]["username"], "Rook");
    // Rook cannot take up the request, being its owner, nor can Oryx below, who comes after Wren.
    EXPECT_EQ(Match("Rook", {{"a", "AcceptRequest"}, {"id", id}}), 404);
    EXPECT_TRUE(Match("Wren", {{"a", "AcceptRequest"}, {"id", id}})["Result"]);
    EXPECT_EQ(Match("Oryx", {{"a", "AcceptRequest"}, {"id", id}}), 404);
    EXPECT_EQ(Status("Rook", id), "Found");
}

TEST_F(Opponents, AnInvitationIsRepeatedUntilItIsAnsweredAndItsAnswerToldOnce) {
    EXPECT_EQ(Invite("Rook", "Wren"), 404) << "nobody is there yet";
    for (const char* name : {"Wren", "Ida", "Oryx", "Pell", "Tamsin"})
        EXPECT_TRUE(Report(name).is_discarded()) << name;
    EXPECT_EQ(Report("Wren", "Sleeping"), 400);
    ASSERT_TRUE(Invite("Rook", "Wren")["Result"]);
    EXPECT_EQ(Invite("Rook", "Wren"), 409);
    EXPECT_EQ(Invite("Rook", "Rook"), 400);
    for (const char* name : {"Ida", "Oryx", "Pell"})
        ASSERT_TRUE(Invite("Rook", name)["Result"]);
    // The invitations to Wren, Ida, Oryx and Pell are open by now, and a fifth is one too many.
    EXPECT_EQ(Invite("Rook", "Tamsin"), 429);

    EXPECT_THAT(Messages("Tamsin"), IsEmpty());
    const Json message = Messages("Wren").at(0);
    EXPECT_EQ(message["username"], "Rook");
    // Invite puts a line break between the two words, which arrives as a space.
    EXPECT_EQ(message["msg"], "Come here");
    // A message stays until it is answered. Only the one it was sent to can do that, and only
    // once, so Oryx and Wren's second reply get 404.
    EXPECT_EQ(Messages("Wren").at(0), message);
    EXPECT_EQ(Reply("Oryx", message, "Yes!"), 404);
    EXPECT_TRUE(Reply("Wren", message, "Not now")["Result"]);
    EXPECT_EQ(Reply("Wren", message, "Yes!"), 404);
    EXPECT_THAT(Messages("Wren"), IsEmpty());
    const Json answers = Answers("Rook");
    ASSERT_EQ(answers.size(), 1u);
    EXPECT_EQ(answers[0]["username"], "Wren");
    EXPECT_EQ(answers[0]["msg"], "Not now");
    EXPECT_EQ(Answers("Rook"), answers) << "the first may have been lost";
    // Wren's answer has closed the earlier invitation, so another may follow. It takes the old
    // answer away, which Rook could otherwise mistake for the answer to the new one.
    ASSERT_TRUE(Invite("Rook", "Wren")["Result"]);
    EXPECT_THAT(Answers("Rook"), IsEmpty()) << "that was to the one before";
    // Ida has not answered, and after 121 seconds the invitation is gone.
    time += 121;
    EXPECT_THAT(Messages("Ida"), IsEmpty());
}

TEST_F(Opponents, TwoWhoAskEachOtherAtOnceArePaired) {
    for (const char* name : {"Rook", "Wren"})
        Report(name);
    ASSERT_TRUE(Invite("Rook", "Wren")["Result"]);
    // The second invitation counts as a yes to the first, so both get an answer and neither has a
    // message left.
    ASSERT_TRUE(Invite("Wren", "Rook")["Result"]);
    for (const std::string name : {"Rook", "Wren"}) {
        EXPECT_THAT(Messages(name), IsEmpty()) << "there is nothing left to answer";
        ASSERT_EQ(Answers(name).size(), 1u);
        EXPECT_EQ(Answers(name)[0]["msg"], "Yes!");
    }
    // Oryx waits and could be found. Rook has to pass this by and open another match, where Wren
    // then arrives.
    Search("Oryx");
    const std::string id = Search("Rook");
    EXPECT_EQ(Search("Wren"), id);
}

TEST_F(Opponents, OneAddressAsksAPlayerOnlySoOften) {
    for (const char* name : {"Rook", "Wren"})
        Report(name);
    int sent = 0;
    // Thirty names with keys of their own share one address. Three invitations pass and 27 get
    // 429, so the count goes by the address and not by the name.
    for (int i = 0; i < 30; ++i) {
        const std::string name = "fake" + std::to_string(i);
        homes[name] = "hostile";
        sent += Invite(name, "Rook") != 429;
    }
    EXPECT_EQ(sent, 3);
    // Also when each is declined at once.
    for (int second = 0; second < 600; ++second, ++time) {
        // Declining closes an invitation and makes room for another, so what holds fake1 back here
        // is the number over time: at most 20 in ten minutes, the first three included.
        for (const Json& message : Messages("Rook"))
            Reply("Rook", message, "Not now");
        Report("Rook");
        sent += Invite("fake1", "Rook") != 429;
    }
    EXPECT_LE(sent, 20);
    // Wren asks from another address, which the hostile one has not used up.
    EXPECT_TRUE(Invite("Wren", "Rook")["Result"]);
}

TEST_F(Opponents, AfterAYesTheseTwoMeetThoughSomebodyElseSearches) {
    // The rounds swap who searches first: Wren, who has said yes, and then Rook, who has invited.
    for (const bool isInviterFirst : {false, true}) {
        const std::string stranger = Search("Oryx");
        Report("Wren");
        ASSERT_TRUE(Invite("Rook", "Wren")["Result"]);
        ASSERT_TRUE(Reply("Wren", Messages("Wren").at(0), "Yes!")["Result"]);
        Answers("Rook");
        const std::string first = isInviterFirst ? "Rook" : "Wren", second = isInviterFirst ? "Wren" : "Rook";
        const std::string id = Search(first);
        // Oryx is waiting, yet the first of the two does not take that match. Pell, who has
        // promised nothing, does.
        EXPECT_EQ(found, "");
        Search("Pell");
        EXPECT_EQ(found, "Oryx");
        EXPECT_EQ(Search(second), id);
        EXPECT_EQ(found, first);
        EXPECT_EQ(Search(first), id) << "who asks again is not taken out of it";
        EXPECT_EQ(Status(first, id), "Found");
        EXPECT_TRUE(Say(first, id, "Rejected"));

        // From now on they may meet anybody.
        const std::string next = Search("Ida");
        EXPECT_EQ(Search("Rook"), next);
        for (const char* name : {"Rook", "Wren", "Oryx", "Pell", "Ida"})
            Match(name, {{"a", "CancelRequests"}});
    }
}

TEST_F(Opponents, StrangersAndTheNamelessReadChangeAndWinNothing) {
    const std::string id = Play("Rook", "Wren");
    Report("Rook");
    ASSERT_TRUE(Invite("Wren", "Rook")["Result"]);
    const Json message = Messages("Rook").at(0);
    const std::string waiting = Search("Ida");
    const struct {
        const char* what;
        Query query;
    } requests[]{
        {"search", {{"a", "RequestNewMatch"}, {"u", "Rook"}}},
        {"cancel", {{"a", "CancelRequests"}, {"u", "Ida"}}},
        {"accept", {{"a", "AcceptRequest"}, {"id", waiting}, {"u", "Rook"}}},
        {"requests", {{"a", "GetAllActiveRequests"}, {"u", "Rook"}}},
        {"announce", {{"a", "NotifyDiscord"}, {"u", "Rook"}}},
        {"messages", {{"a", "GetNotifications"}, {"u", "Rook"}}},
        {"invite", {{"a", "SendNotification"}, {"u", "Rook"}, {"to", "Wren"}, {"msg", "x"}}},
        {"answer", {{"a", "ReplyNotification"}, {"id", message["id"]}, {"u", "Rook"}, {"msg", "Yes!"}}},
        {"answers", {{"a", "GetNotificationResponses"}, {"u", "Wren"}}}};
    // Each request goes out three times from another installation: under a player's name, which is
    // refused as taken, as Anonymous, which is a shared name, and with no name. Ask sends them and
    // not Match, which would put in the sender's own name where u has been erased.
    for (auto& [what, query] : requests) {
        EXPECT_EQ(Ask(matchmaking, "stranger", query), 409) << what;
        Query nameless = query;
        nameless["u"] = "Anonymous";
        EXPECT_EQ(Ask(matchmaking, "stranger", nameless), 403) << what;
        nameless.erase("u");
        EXPECT_EQ(Ask(matchmaking, "stranger", nameless), 400) << what;
    }
    EXPECT_EQ(Ask(users, "stranger", {{"t", "status"}, {"u", "Rook"}, {"pvp", "0"}}), 409);
    // Ida has a proven name, but is no more part of this match than the stranger.
    for (const char* who : {"stranger", "Ida"}) {
        EXPECT_EQ(Status(who, id), "");
        EXPECT_FALSE(Say(who, id, "Canceled"));
        EXPECT_EQ(ClaimWin("Rook", "Wren", who), 404);
    }
    // After the refusals Ida's request still waits, Rook's message is the same, and the ladder is
    // still empty.
    EXPECT_EQ(Status("Ida", waiting), "Waiting");
    EXPECT_EQ(Messages("Rook").at(0), message);
    EXPECT_EQ(Places("t"), "");
}

TEST_F(Opponents, ANameIsProvenAgainAfterAnHourOfSilence) {
    // Compared as text, since a good reply to a report is no JSON.
    const auto isRook = [&] { return Report("Rook").dump() != "409"; };
    ASSERT_TRUE(isRook());
    // Another installation has got the name meanwhile, and this one has lost it.
    database.Run("DELETE FROM keys");
    // 100 minutes are longer than a proof lasts, but each report renews it. The loop ends a minute
    // after the last report, so the hour below makes it 61 minutes: the proof is swept away and
    // the database is asked, where the key is gone.
    for (int minute = 0; minute < 100; ++minute, time += Quota::Minute)
        ASSERT_TRUE(isRook()) << "who is there needs not prove it";
    time += Quota::Hour;
    EXPECT_FALSE(isRook());
}

TEST_F(Opponents, TheLadderCountsOneResultOfAMatchThatBothHavePlayed) {
    const std::string early = Search("Rook");
    Search("Wren");
    // The two have found each other but said nothing yet, and such a match cannot be won.
    EXPECT_EQ(ClaimWin("Rook", "Wren"), 404) << "it has not begun";
    EXPECT_EQ(Places("i"), "");

    const std::string match = Play("Rook", "Wren");
    for (int again = 0; again < 3; ++again)
        ClaimWin("Rook", "Wren", "", match);
    // Three claims for one match count once: both start at 1000, and 16 points go from Wren to
    // Rook.
    EXPECT_EQ(Places("t"), "1 Rook 1016 1:0, 2 Wren 984 0:1, ");
    // This contradicts Rook's claim for the same match, so the result is taken back and both rows
    // disappear.
    ClaimWin("Wren", "Rook");
    ClaimWin("Wren", "Rook");
    EXPECT_EQ(Places("t"), "") << "both claim it";
    Play("Rook", "Wren");
    ClaimWin("Rook", "Wren", "", match);
    EXPECT_EQ(Places("t"), "") << "that was the match before";

    Play("Wren", "Rook");
    // The service may be started anew meanwhile, which forgets who was there.
    place.matches = Matches();
    // From here on the names have to be proven again, and who has played whom can only come from
    // the database.
    place.proven.clear();
    ClaimWin("Rook", "Wren");
    Play("Rook", "Ida");
    ClaimWin("Ida", "Rook");
    // Rook has 1016 after beating Wren, so Ida's win moves 17 points and not 16: 1000 + 17 and
    // 1016 - 17.
    EXPECT_EQ(Places("t"), "1 Ida 1017 1:0, 2 Rook 999 1:1, 3 Wren 984 0:1, ") << "a better loser pays more";
    EXPECT_EQ(Places("i", "Wren"), "3 Wren 984 0:1, ");
    // Friends are given one to a line. Wren is among them without being named, each row keeps its
    // place in the whole ladder, and a name that is not on it adds no row.
    EXPECT_EQ(Places("f", "Wren", "Ida\nNobody"), "1 Ida 1017 1:0, 3 Wren 984 0:1, ");
    EXPECT_EQ(Places("u", "Pell"), "");
}

TEST_F(Opponents, AtHomeAnEveningCountsButNobodyClimbsByPlayingAgainstThemselves) {
    homes = {{"Rook", "home"}, {"Wren", "home"}};
    const auto play = [&](const std::string& winner, const std::string& loser) {
        const std::string match = Play(winner, loser);
        EXPECT_NE(ClaimWin(winner, loser, "", match), 404);
    };
    const auto own = [&](const std::string& who) { return Ask(ladder, who, {{"a", "i"}, {"p", who}})[0]; };
    // Wren wins the 5 matches where match % 3 is 2 and Rook the other 11, and with wins on both
    // sides the limit is not reached.
    for (int match = 0; match < 16; ++match)
        match % 3 == 2 ? play("Wren", "Rook") : play("Rook", "Wren");
    EXPECT_FALSE(own("Rook")["NoMoreAtHome"]) << "an evening of friends";
    for (int match = 0; match < 50; ++match)
        play("Rook", "Wren");
    // Rook has stopped exactly at the limit. The later claims are not refused with 404, as play
    // checks, but bring no more points.
    EXPECT_EQ(own("Rook")["score"], Ladder::FirstScore + Ladder::MostAtHome);
    EXPECT_TRUE(own("Rook")["NoMoreAtHome"]);
    play("Rook", "Oryx");
    EXPECT_GT(own("Rook")["score"], Ladder::FirstScore + Ladder::MostAtHome) << "elsewhere it goes on";
}

TEST_F(Opponents, WhoDoesNotPlayGainsLittle) {
    const std::string quick = Begin("Rook", "Wren");
    // The first claim comes before a minute has passed in the records, so the match brings
    // nothing. The minutes added afterwards do not revive it, whoever claims it.
    for (const char* winner : {"Rook", "Wren", "Rook"}) {
        ClaimWin(winner, winner == std::string("Rook") ? "Wren" : "Rook", "", quick);
        EXPECT_EQ(Places("t"), "") << "it was over within a minute, and stays so";
        PassMinute();
    }

    std::vector<std::string> sideBySide;
    for (int match = 0; match < 5; ++match)
        sideBySide.push_back(Begin("Rook", "Wren"));
    PassMinute();
    // Five matches were begun at once and a single minute has passed since, so one of the five
    // wins counts.
    for (const std::string& match : sideBySide)
        ClaimWin("Rook", "Wren", "", match);
    EXPECT_EQ(Places("t"), "1 Rook 1016 1:0, 2 Wren 984 0:1, ");

    for (int again = 2; again < 6; ++again)
        for (const auto& [who, whom] : {std::pair("Wren", "Rook"), std::pair("Rook", "Wren")})
            Ask(results, who, {{"a", "again"}, {"p", who}, {"p2", whom}, {"id", NameOf(quick, again)}});
    // Four more claims bring only three more wins. The records have moved by four minutes since
    // the quick match began, three in the first loop and one after it, and one win of that time is
    // there already.
    for (int again = 2; again < 6; ++again)
        ClaimWin("Rook", "Wren", "", NameOf(quick, again));
    EXPECT_EQ(Places("i"), "1 Rook 1056 4:0, ")
        << "no more than there were minutes, also when they play again";

    // Wren, who has won nothing, gets 700 and Rook 1500. The next win is counted, but across a gap
    // of 800 it moves no points.
    database.Run("UPDATE ladder SET score = CASE won WHEN 0 THEN 700 ELSE 1500 END");
    ClaimWin("Rook", "Wren", "", Play("Rook", "Wren"));
    EXPECT_EQ(Places("t"), "1 Rook 1500 5:0, 2 Wren 700 0:5, ") << "who is far below pays nothing";
}

TEST_F(Opponents, WinsThatAreHeardOfTogetherAfterAnOutageAllCount) {
    const std::string first = Play("Rook", "Wren"), second = NameOf(first, 2);
    PassMinute();
    const std::string third = Play("Rook", "Ida");
    // The claims come in the reverse order of play, and each loser speaks after the claim. The
    // three wins bring 45 points and not 48, since a win over somebody lower pays less than 16.
    for (const auto& [loser, match] :
         {std::pair("Ida", third), std::pair("Wren", second), std::pair("Wren", first)}) {
        ClaimWin("Rook", loser, "", match);
        Ask(results, loser, {{"a", "again"}, {"p", loser}, {"p2", "Rook"}, {"id", match}});
    }
    EXPECT_EQ(Places("i"), "1 Rook 1045 3:0, ");
}

TEST_F(Opponents, PlayingAgainCountsOnceBothHaveSaidSo) {
    const std::string match = Play("Rook", "Wren"), other = Play("Ida", "Oryx");
    const auto plays = [&](const std::string& who, const std::string& whom, const std::string& id) {
        return Ask(results, who, {{"a", "again"}, {"p", who}, {"p2", whom}, {"id", id}}) != 404;
    };
    EXPECT_TRUE(plays("Rook", "Wren", match + "/2"));
    EXPECT_TRUE(plays("Rook", "Wren", match + "/2")) << "the answer may have been lost";
    // Forgets the matches between the words of the two players, so what Rook has said must not
    // depend on them.
    place.matches = Matches();
    EXPECT_TRUE(plays("Wren", "Rook", match + "/2"));
    ClaimWin("Wren", "Rook", "", match + "/2");
    EXPECT_EQ(Places("t"), "1 Wren 1016 1:0, 2 Rook 984 0:1, ");
    PassMinute();
    ClaimWin("Rook", "Wren", "", match);
    // Rook stands at 984 and beats somebody with 1016, which moves 17 points: 984 + 17 = 1001 and
    // 1016 - 17 = 999.
    EXPECT_EQ(Places("t"), "1 Rook 1001 1:1, 2 Wren 999 1:1, ") << "the first still counts by itself";

    const std::string before = Places("t");
    // This time is a counter that hides the fixture's clock, which Ask goes on reading. The claim
    // is taken both times, but leaves the ladder as it was.
    for (int time = 0; time < 2; ++time)
        EXPECT_NE(ClaimWin("Wren", "Rook", "", match + "/3"), 404);
    EXPECT_EQ(Places("t"), before) << "the loser has not said yet that they have played";
    PassMinute();
    EXPECT_TRUE(plays("Rook", "Wren", match + "/3"));
    // Wren's claim has been kept, and Rook's word is enough to make it count: 999 + 16 = 1015 and
    // 1001 - 16 = 985.
    EXPECT_EQ(Places("t"), "1 Wren 1015 2:1, 2 Rook 985 1:2, ") << "which may come late";
    ClaimWin("Wren", "Rook", "", match + "/3");
    ClaimWin("Rook", "Wren", "", match + "/3");
    EXPECT_EQ(Places("t"), before) << "both claim it";

    // The first time has no number, so the bare id and /1 are refused. So are a leading zero, a
    // second slash, a letter, a number as high as 101, a match between others, and a name without
    // a match.
    for (const std::string& id : {match, match + "/1", match + "/02", match + "/2/3", match + "/x",
                                  match + "/101", other + "/2", std::string("/2")})
        EXPECT_FALSE(plays("Rook", "Wren", id)) << id;
    // Rook played this match against Wren, so neither Ida nor Rook can be the other player in it.
    EXPECT_FALSE(plays("Rook", "Ida", match + "/4"));
    EXPECT_FALSE(plays("Rook", "Rook", match + "/4"));
}

TEST_F(Opponents, ThoseWhoCanPlayAreListedFirstAndTheSilentNoLonger) {
    Report("Rook", "In game (PvP)");
    time += 20;
    Report("Wren", "In lobby");
    Report("Ida");
    Ask(users, "Oryx", {{"t", "status"}, {"u", "Oryx"}, {"pvp", "1"}});
    Report("Pell");
    Ask(users, "Pell", {{"t", "status"}, {"u", "Pell"}, {"pvp", "0"}});
    const auto listed = [&] {
        std::vector<std::string> names;
        for (const Json& user : Ask(users, "", {{"t", "listpvp"}}))
            names.push_back(user["u"]);
        return names;
    };
    // Ida and Oryx can play, Wren is in the lobby and Rook in a game, which gives this order. Pell
    // has reported too, but the pvp of 0 after it takes the name off the list.
    EXPECT_THAT(listed(), ElementsAre("Ida", "Oryx", "Wren", "Rook"));
    // Rook's report is 45 seconds old now, and those of the others 25.
    time += 25;
    EXPECT_THAT(listed(), ElementsAre("Ida", "Oryx", "Wren"));

    for (int fake = 0; fake < 60; ++fake) {
        const std::string name = "fake" + std::to_string(fake);
        homes[name] = "hostile";
        Report(name);
    }
    // Sixty names from one address fill the list up to its limit, and still do not push out the
    // three who were there before.
    EXPECT_EQ(listed().size(), Presence::MostListed);
    EXPECT_THAT(listed(), testing::IsSupersetOf({"Ida", "Oryx", "Wren"}));
}

TEST_F(Opponents, NewsAndOffersAreThePublishedOnesAndOnlyTheirPictureIsHandedOut) {
    // The stream is a temporary, so the file is closed and complete by the time write returns.
    const auto write = [&](const char* name, const std::string& text) {
        std::ofstream(folder.Path() + "/" + name) << text;
    };
    PublishedFile newsFile(folder.Path() + "/news.json", &NewsEndpoint::Check),
        salesFile(folder.Path() + "/sales.json", &SalesEndpoint::Check);
    NewsEndpoint news(newsFile, folder.Path());
    SalesEndpoint sales(salesFile);
    // There are no files yet, and each endpoint answers with its empty form.
    EXPECT_EQ(Ask(news, "Rook", {}), Json::object());
    EXPECT_EQ(Ask(sales, "Rook", {})["items"], Json::array());

    write("spring sale.jpg", "picture");
    write("news.json", R"({"Id":"1","Title":"New","ImageUrl":"spring sale.jpg"})");
    // The name of the picture becomes a request with an image parameter, and its space is escaped.
    EXPECT_EQ(Ask(news, "Rook", {})["ImageUrl"], "/Games/Api/notifications.php?image=spring%20sale.jpg");
    EXPECT_EQ(news.Reply({.query = {{"image", "spring sale.jpg"}}}).file->Size(), 7u);
    // The database lies in the same folder, but it is not the picture that the news names.
    EXPECT_EQ(Ask(news, "Rook", {{"image", "web.sqlite"}}), 404);
    write("news.json", R"({"Id":"22","Title":"Bad","ImageUrl":"../key.pem"})");
    // News that is refused, here for a picture outside the folder, leaves the last good news in
    // place. The one below with the Id "May, 2nd" fares the same.
    EXPECT_EQ(Ask(news, "Rook", {})["Id"], "1");
    write("news.json", R"({"Id":"May, 2nd","Title":"Seen again and again"})");
    EXPECT_EQ(Ask(news, "Rook", {})["Id"], "1");
    write("sales.json", R"({"items":[{"type":"Weapon","itemId":"AK2","cost":"free"}]})");
    // No good offers came before these, so there is nothing to fall back on and the list stays
    // empty.
    EXPECT_EQ(Ask(sales, "Rook", {})["items"], Json::array());
}

TEST_F(Opponents, ServedWithoutRoomsNobodySearchesInVain) {
    // Port 0 means that there is no room service. Place, ladder and players are the fixture's own,
    // so the port is what makes the search fail.
    MatchmakingEndpoint alone(place, scores, players, "g", 0);
    EXPECT_EQ(Ask(alone, "Rook", {{"a", "RequestNewMatch"}, {"u", "Rook"}}), 404);
}

}  // namespace
