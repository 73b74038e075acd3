/*
 * Sends requests to a `MapsEndpoint` over a real database and real files in a temporary folder,
 * and compares what comes back. A helper builds each `Question` from a key, a query and the
 * fixture's own clock and address, and `Ask` turns the `Answer` into one string: its text, the
 * bytes of its file, or its status if it was refused. Tests move the clock or change the address
 * to get past quotas, and write to the database directly where they need a state that requests
 * alone would not bring about. The last test tries `PublishedFile` by itself.
 */
#include "server/web/maps/MapsEndpoint.h"

#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>
#include <nlohmann/json.hpp>
#include <random>

#include "engine/data/Image.h"
#include "engine/data/TemporaryFolder.h"
#include "engine/text/Percent.h"
#include "engine/text/Utf8.h"
#include "server/web/Hashes.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

// Keys tell installations apart, whatever name is sent along. `Owner` is the default key for
// saving, and `Stranger` the one for reading.
const std::string Owner(32, 'o'), Stranger(32, 's');
// The signature with which a PNG begins. It is enough for a small picture to be accepted, so tests
// append a few bytes to tell one picture from another.
const std::string Png = "\x89PNG\r\n\x1A\n";

using Query = decltype(Question::query);

// The framework makes a new fixture for each test, so maps, quotas and files never pass from one
// test to the next.
class Maps : public testing::Test {
protected:
    // This runs after `galaxy` was constructed, which works because a `PublishedFile` may be made
    // before its file exists. The stream is a temporary, so the file is complete and closed at the
    // end of the statement.
    Maps() {
        std::ofstream(folder.Path() + "/galaxy.json")
            << R"({"planets":[{"planetId":3,"biome":"Snow","missions":[{"mapId":"mission"}]}]})";
    }

    // A refusal becomes its status in digits, such as "409", so one comparison of strings covers
    // success and failure. The query must hold "t", which is looked up without a check.
    std::string Ask(const std::string& key, const Query& query, const std::string& body = "",
                    const std::string& picture = "") {
        const auto kind = query.find("t")->second;
        Question question{.isPost = kind == "save" || kind == "saveimage",
                          .query = query,
                          .key = key,
                          .address = address,
                          .body = PercentEncoded(body),
                          .time = time};
        // An absent picture is left out rather than sent as an empty file.
        if (!picture.empty())
            question.files["myImage"] = picture;
        const Answer answer = asked->Reply(question);
        // No refusal may contain "ok" in upper or lower case, even within a word such as "token",
        // so that whoever searches an answer for it isn't misled.
        if (answer.status != Answer::Good) {
            EXPECT_THAT(LowerCase(answer.text), Not(HasSubstr("ok")));
            return std::to_string(answer.status);
        }
        if (!answer.file)
            return answer.text;
        std::string bytes(answer.file->Size(), 0);
        // The descriptor has to be closed here, after the one read that must yield the whole file.
        const int file = answer.file->Descriptor();
        EXPECT_EQ(read(file, bytes.data(), bytes.size()), std::ssize(bytes));
        close(file);
        return bytes;
    }

    // The stage has a UID and a version of its own, so a reader that takes the first or last it
    // finds, rather than the map's, is caught. `leaderBoardId` repeats the id because a clone must
    // change it as well: the clone "copy" has to equal `Record("copy", 2)`.
    static std::string Record(const std::string& id, int version = 1, const std::string& biome = "Desert") {
        return R"({"UID":")" + id + R"(","version":)" + std::to_string(version) + R"(,"leaderBoardId":")" +
               id + R"(","environment":{"biome":")" + biome + R"("},"stages":[{"UID":"a","version":7}]})";
    }
    std::string Save(const std::string& id, const std::string& title, Query more = {},
                     const std::string& key = Owner, const std::string& record = "") {
        // `insert` leaves keys that are there already, so what a test gives in `more` wins over
        // these defaults: with {"status", "0"} the map is unlisted.
        more.insert({{"t", "save"},
                     {"u", "Rook"},
                     {"mapid", id},
                     {"mapname", title},
                     {"maptype", "Conquer"},
                     {"status", "1"}});
        return Ask(key, more, record.empty() ? Record(id) : record);
    }
    // No name is sent. The picture waits under the sender's key until that installation saves the
    // record.
    std::string SaveImage(const std::string& id, const std::string& part, const std::string& bytes,
                          const std::string& key = Owner) {
        return Ask(key, {{"t", "saveimage"}, {"mapid", id}, {"image", part}}, "", bytes);
    }
    // It asks as a stranger without a name, so whatever it returns can be had by anybody who knows
    // the id.
    std::string Load(const std::string& id, const std::string& part = "") {
        return part.empty() ? Ask(Stranger, {{"t", "load"}, {"mapid", id}})
                            : Ask(Stranger, {{"t", "loadimage"}, {"mapid", id}, {"image", part}});
    }
    // The order of the answer is kept, as many tests are about it. A refusal arrives as a bare
    // number, in which looking up "MapId" throws, so it can't pass for an empty list.
    std::vector<std::string> List(Query query, const std::string& key = Stranger) {
        std::vector<std::string> ids;
        const std::string reply = Ask(key, query);
        for (const auto& map : nlohmann::json::parse(reply))
            ids.push_back(map["MapId"]);
        return ids;
    }
    // The map ends up with one rating more than `times`, since Wren's goes through the endpoint:
    // 30 gives 31.
    void Rate(const std::string& id, int stars, int times) {
        for (int i = 0; i < times; ++i) {
            database.Run("INSERT INTO players (game, name) VALUES ('g', ?)", {id + std::to_string(i)});
            // `last_insert_rowid()` is the player of the line above, so nothing may be inserted
            // between the two.
            database.Run("INSERT INTO ratings (map, player, stars) VALUES (?, last_insert_rowid(), ?)",
                         {id, std::to_string(stars)});
        }
        Ask(Stranger, {{"t", "rate"}, {"u", "Wren"}, {"mapid", id}, {"score", std::to_string(stars)}});
    }
    std::size_t CountFiles() {
        // An hour later, each request deletes one.
        for (int i = 0; i < 10; ++i) {
            // The map needn't exist, as any request will do. Ageing follows the request, so nine
            // of the ten rounds begin with files that are due, and a test may leave no more than
            // that to be deleted.
            Load("none");
            database.Run("UPDATE resting_files SET since = 0");
        }
        return std::size_t(std::distance(std::filesystem::directory_iterator(folder.Path() + "/files"), {}));
    }
    /// Everything that a request could change.
    std::string State() {
        // Equal strings before and after a request mean that it left maps, their files, ratings
        // and players alone. Keys and resting files aren't included.
        std::string state;
        for (const auto& rows :
             {database.Run("SELECT id, player, title, status, version, saved, ratings FROM maps ORDER BY id"),
              database.Run("SELECT * FROM map_files ORDER BY map, part"),
              database.Run("SELECT * FROM ratings"), database.Run("SELECT id, name FROM players")})
            for (const Database::Row& row : rows)
                for (const std::string& value : row)
                    state += value + "|";
        return state;
    }

    // The time of each request. It moves only when a test adds to it, so quotas never depend on
    // how fast the tests run.
    double time = 0;
    // Quotas count by it, so changing it makes the next requests come from somebody else's
    // connection.
    std::string address = "10.0.0.1";
    // The order of these members matters: each takes a path from the folder or keeps a reference
    // to one above it. They are destroyed in reverse, so the folder goes last, when nothing uses
    // its files any more.
    TemporaryFolder folder;
    Database database{folder.Path() + "/web.sqlite"};
    Players players{database};
    MapStore store{database, folder.Path() + "/files"};
    PublishedMaps published{database, store, folder.Path() + "/published"};
    PublishedFile galaxy{folder.Path() + "/galaxy.json"};
    MapsEndpoint endpoint{database, players, store, published, galaxy, "g"};
    // A test that opens the service a second time points this at the new endpoint, and the helpers
    // then ask that one.
    MapsEndpoint* asked = &endpoint;
};

// "mine" has status 1, "secret" 0 and the stranger's "other" 2, which lets others copy it.
TEST_F(Maps, OnlyTheOwnerChangesAMap) {
    ASSERT_EQ(SaveImage("mine", "minimap", Png + "1"), "OK");
    ASSERT_EQ(Save("mine", "Valley"), "OK");
    ASSERT_EQ(Save("secret", "Lair", {{"status", "0"}}), "OK");
    ASSERT_EQ(Ask(Stranger,
                  {{"t", "save"},
                   {"u", "Wren"},
                   {"mapid", "other"},
                   {"mapname", "Hill"},
                   {"maptype", "Conquer"},
                   {"status", "2"}},
                  Record("other")),
              "OK");

    // The rows build on each other: "mine" is cloned before it is deleted, and must still exist
    // when the third row tries to put a copy of "other" in its place. That row fails for
    // everybody, since a clone never overwrites a map.
    struct {
        Query query;
        /// What the owner gets, and a stranger under the owner's name, under their own, and without one.
        const char *owner, *forger, *stranger, *nobody;
        std::string body = "", picture = "";
    } const table[]{
        {{{"t", "save"}, {"mapid", "mine"}, {"mapname", "Valley"}, {"maptype", "Conquer"}, {"status", "1"}},
         "OK",
         "409",
         "409",
         "409",
         Record("mine", 2)},
        {{{"t", "clone"}, {"mapid", "mine"}, {"newmapid", "copy"}}, "OK", "409", "409", "409"},
        {{{"t", "clone"}, {"mapid", "other"}, {"newmapid", "mine"}}, "409", "409", "409", "409"},
        {{{"t", "rate"}, {"mapid", "mine"}, {"score", "9"}}, "400", "400", "400", "403"},
        {{{"t", "delete"}, {"mapid", "mine"}}, "OK", "409", "409", "409"},
        {{{"t", "delete"}, {"mapid", "secret"}}, "OK", "409", "409", "409"},
    };
    for (const auto& row : table) {
        // Only key and name vary, so a difference between two answers comes from them alone.
        const auto ask = [&](const std::string& key, const std::string& name) {
            Query query = row.query;
            query["u"] = name;
            return Ask(key, query, row.body, row.picture);
        };
        // Everybody else asks before the owner does. Their attempts must leave the state as it
        // was, for otherwise the owner's result would show nothing.
        const std::string what = row.query.at("t") + " " + row.query.at("mapid"), before = State();
        EXPECT_EQ(ask(Stranger, "Rook"), row.forger) << what;
        EXPECT_EQ(ask(Stranger, "Wren"), row.stranger) << what;
        EXPECT_EQ(ask(Stranger, "Anonymous"), row.nobody) << what;
        // Without a key the request is malformed, even under the owner's name.
        EXPECT_EQ(ask("", "Rook"), "400") << what;
        EXPECT_EQ(State(), before) << what;
        EXPECT_EQ(ask(Owner, "Rook"), row.owner) << what;
        // It holds both ways: "OK" must have changed something, and a refusal nothing.
        EXPECT_EQ(State() != before, row.owner == std::string("OK")) << what;
    }
}

TEST_F(Maps, WhoTakesAnotherNameOrHasNoneKeepsTheirMaps) {
    const std::string device(32, 'd');
    ASSERT_EQ(Save("hill", "Hill", {{"u", "Wren"}}, Stranger), "OK");
    ASSERT_EQ(Save("kite", "Kite"), "OK");
    // Now both installations belong to Rook, as when a player uses two devices.
    database.Run("INSERT INTO keys (player, hash) SELECT id, ? FROM players WHERE name = 'Rook'",
                 {HashToFind(device)});
    // `shown` is the author that others read after the save. Heron is free and is taken on. Wren
    // belongs to the stranger, so the save succeeds but Heron stays. Without a name, the map is
    // shown without one.
    const struct {
        std::string key, name, shown;
    } saves[]{{Owner, "Heron", "Heron"},
              {Owner, "Wren", "Heron"},
              {device, "Rook", "Rook"},
              {Owner, "Anonymous", ""},
              {device, "", ""}};
    // The first save was version 1 and each round needs a newer one, so the five rounds send 2 to
    // 6.
    int version = 1;
    for (const auto& [key, name, shown] : saves) {
        SCOPED_TRACE(name);
        EXPECT_EQ(Save("kite", "Kite", {{"u", name}}, key, Record("kite", ++version)), "OK");
        EXPECT_THAT(List({{"t", "listuser"}, {"u", name}}, key), ElementsAre("kite"));
        EXPECT_EQ(
            nlohmann::json::parse(Ask(Stranger, {{"t", "listmap"}, {"mapname", "Kite"}}))[0]["UserName"],
            shown);
        // Makers can't rate their own map, whether or not they ask under the name it is shown
        // with.
        EXPECT_EQ(Ask(Owner, {{"t", "rate"}, {"u", "Heron"}, {"mapid", "kite"}, {"score", "5"}}), "403");
    }
    EXPECT_EQ(Ask(Stranger, {{"t", "delete"}, {"u", "Rook"}, {"mapid", "kite"}}), "409");
    // Finch has no part in the map so far. The key alone decides.
    EXPECT_EQ(Ask(Owner, {{"t", "delete"}, {"u", "Finch"}, {"mapid", "kite"}}), "OK");
    // The map is gone, but a row still names its owner. That row must not let `Owner` save under
    // Wren, which is the stranger's name.
    database.Run("INSERT INTO map_owners SELECT id, 'kite' FROM players WHERE name = 'Rook'");
    EXPECT_EQ(Save("kite", "Kite", {{"u", "Wren"}}), "409") << "an older service has deleted it";

    // Two installations without a name share the empty one, yet neither may change or list what
    // the other made.
    const std::string nameless(32, 'n'), other(32, 'm');
    EXPECT_EQ(Save("new", "New", {{"u", "Anonymous"}}, nameless), "OK");
    EXPECT_EQ(Save("new", "New", {{"u", "Anonymous"}}, other, Record("new", 2)), "409");
    EXPECT_EQ(Save("newer", "Newer", {{"u", "Wren"}}, nameless), "409")
        << "that would be somebody else's work";
    EXPECT_THAT(List({{"t", "listuser"}, {"u", "Anonymous"}}, other), IsEmpty());
}

// Without the table of owners and with a key in the older form, the map can only be found by
// searching among the owners' keys.
TEST_F(Maps, InADatabaseOfBeforeAMakerWhoHasAnotherNameNowFindsTheirMap) {
    Save("kite", "Kite");
    database.Run("DROP TABLE map_owners");
    // That of `Owner`, as it was kept.
    database.Run(
        "UPDATE keys SET hash = "
        "'000000000000000000000000000000004f59d6b1ff2f53196136414cf73ad3b6bb6d9d56065feb1c0250a84ee5826089'");
    // The database is opened a second time on the same file, because the table was dropped behind
    // the back of the first one. Everything that keeps a reference to a `Database` is made anew
    // with it.
    Database again(folder.Path() + "/web.sqlite");
    Players samePlayers(again);
    MapStore sameMaps(again, folder.Path() + "/files");
    PublishedMaps samePicks(again, sameMaps, folder.Path() + "/published");
    MapsEndpoint restarted(again, samePlayers, sameMaps, samePicks, galaxy, "g");
    asked = &restarted;
    // The stranger asks first under the same new name, and finds nothing. Their search must not
    // use up the one that `Owner` is allowed.
    EXPECT_THAT(List({{"t", "listuser"}, {"u", "Heron"}}, Stranger), IsEmpty());
    EXPECT_THAT(List({{"t", "listuser"}, {"u", "Heron"}}, Owner), ElementsAre("kite"));
    EXPECT_EQ(database.Run("SELECT 1 FROM keys WHERE length(hash) > 64").size(), 1u)
        << "by which an older service knows them";
    EXPECT_EQ(Ask(Owner, {{"t", "delete"}, {"u", "Heron"}, {"mapid", "kite"}}), "OK");
}

TEST_F(Maps, AMapIsNewFromTheDayOfItsPublicationHoweverLongItWasMade) {
    // It makes every published map a day older. A date that is null stays null.
    const auto passADay = [&] { database.Run("UPDATE maps SET published = datetime(published, '-1 day')"); };
    Save("late", "Valley", {{"status", "0"}});
    passADay();
    Save("early", "Hill");
    passADay();
    // "late" was first saved two days ago and "early" published one day ago. Only if the day of
    // publication counts does "late" come first.
    Save("late", "Valley", {}, Owner, Record("late", 2));
    EXPECT_THAT(List({{"t", "listnew"}}), ElementsAre("late", "early"));
}

TEST_F(Maps, AnybodyReadsWhatIsPublishedAndWhoseIdTheyKnow) {
    Save("open", "Valley");
    Save("secret", "Lair", {{"status", "0"}});
    Save("free", "Hill", {{"status", "2"}});
    // Whoever knows the id may load the record, whatever its status. Only lists leave out status
    // 0.
    for (const char* id : {"open", "secret", "free"})
        EXPECT_EQ(Load(id), Record(id));
    EXPECT_THAT(List({{"t", "listnew"}}), testing::UnorderedElementsAre("open", "free"));
    EXPECT_THAT(List({{"t", "list"}, {"maptype", "coop"}}), testing::UnorderedElementsAre("open", "free"));
    EXPECT_THAT(List({{"t", "list"}, {"maptype", "pvp"}}), IsEmpty());
    // Only status 2 lets others build on a map, so "open" is missing.
    EXPECT_THAT(List({{"t", "listedit"}, {"maptype", ""}}), ElementsAre("free"));
    EXPECT_THAT(List({{"t", "listmap"}, {"mapname", "Valley"}}), ElementsAre("open"));
    EXPECT_THAT(List({{"t", "listmap"}, {"mapname", "Lair"}}), IsEmpty());
    EXPECT_THAT(List({{"t", "listpublicuser"}, {"u", "Rook"}}),
                testing::UnorderedElementsAre("open", "free"));
    // The favourites come back in the order in which they were asked for, without the one that
    // isn't public.
    EXPECT_THAT(List({{"t", "listfav"}, {"maplist", "free\nsecret\nopen"}, {"maptype", ""}}),
                ElementsAre("free", "open"));
    EXPECT_THAT(List({{"t", "listuser"}, {"u", "Rook"}}, Owner),
                testing::UnorderedElementsAre("open", "secret", "free"));
    EXPECT_THAT(List({{"t", "listuser"}, {"u", "Rook"}}), IsEmpty()) << "it is asked by a stranger";
    EXPECT_EQ(Load("none"), "404");
    EXPECT_EQ(Load("open", "thumbnail"), "404");
}

TEST_F(Maps, ListsPutFirstWhatIsWorthIt) {
    // The biome is "snow" here and "Snow" in the galaxy's file, so they must be compared without
    // regard to case.
    for (const char* id : {"few", "many", "bad", "none", "mission"})
        Save(id, id, {}, Owner, Record(id, 1, std::string(id) == "none" ? "Desert" : "snow"));
    Rate("few", 5, 1);
    Rate("many", 5, 30);
    Rate("mission", 5, 4);
    Rate("bad", 1, 20);
    // The number of ratings counts beside the stars: 31, 5 and 2 ratings of five stars rank in
    // that order. A map without any stands below them, but above one with 21 ratings of a single
    // star.
    EXPECT_THAT(List({{"t", "listtop"}, {"maptype", "coop"}}),
                ElementsAre("many", "mission", "few", "none", "bad"));
    EXPECT_THAT(List({{"t", "listPlanetExtra"}, {"pid", "3"}}), ElementsAre("many", "few", "bad"))
        << "the planet has its missions already";
    // The galaxy has no planet 4, which gives an empty list rather than a refusal.
    EXPECT_THAT(List({{"t", "listPlanetExtra"}, {"pid", "4"}}), IsEmpty());
    const auto best = nlohmann::json::parse(Ask(Owner, {{"t", "listtop"}}))[0];
    EXPECT_EQ(best["NumRatings"], 31);
    EXPECT_EQ(best["Rating"], "5");
    EXPECT_EQ(best["Awards"], "3");
    EXPECT_EQ(Ask(Owner, {{"t", "rate"}, {"u", "Rook"}, {"mapid", "bad"}, {"score", "5"}}), "403");
    EXPECT_EQ(Ask(Stranger, {{"t", "rate"}, {"u", "Wren"}, {"mapid", "gone"}, {"score", "5"}}), "404");
    // Ten ratings are too few for a badge even with five stars, and two hundred don't help a map
    // with three.
    EXPECT_EQ(MapLists::Badge(10, 5), "");
    EXPECT_EQ(MapLists::Badge(200, 3), "");

    for (int i = 0; i < 60; ++i)
        store.Put(
            {.id = "m" + std::to_string(i), .player = "1", .title = "m", .mode = "Conquer", .status = 1}, {});
    MapLists lists(database);
    // The same number gives the same order, so a list can be asked for again, while another number
    // shuffles it anew. The 60 maps make it practically impossible for two orders to agree by
    // chance.
    EXPECT_EQ(lists.All("coop", 5), lists.All("coop", 5));
    EXPECT_NE(lists.All("coop", 5), lists.All("coop", 6));
    // The five maps from above and these 60.
    EXPECT_EQ(nlohmann::json::parse(lists.All("coop", 5)).size(), 65);

    // Of 110 ids the last 100 are kept, so the first ten go: 40 times "many" and then m0 to m59.
    // Repeated ids are kept, or there would be only 61.
    std::vector<std::string> favourites(50, "many");
    for (int i = 0; i < 60; ++i)
        favourites.push_back("m" + std::to_string(i));
    const auto chosen = nlohmann::json::parse(lists.Chosen("", favourites));
    ASSERT_EQ(chosen.size(), 100);
    EXPECT_EQ(chosen.front()["MapId"], "many");
    EXPECT_EQ(chosen.back()["MapId"], "m59") << "the latest counts most";
}

TEST_F(Maps, RecordAndPicturesTakeTheirPlaceTogether) {
    SaveImage("map", "minimap", Png + "1");
    SaveImage("map", "thumbnail", Png + "1");
    // The picture has arrived, but it isn't shown before its record is.
    EXPECT_EQ(Load("map", "minimap"), "404");
    Save("map", "Valley");
    EXPECT_EQ(Load("map", "minimap"), Png + "1");
    EXPECT_EQ(CountFiles(), 2) << "equal pictures are kept once";

    SaveImage("map", "minimap", Png + "2");
    // The stranger's picture is accepted too, since it is only kept for their own key. It must not
    // get into the owner's next save, which is checked below with version 2.
    EXPECT_EQ(SaveImage("map", "minimap", Png + "forged", Stranger), "OK");
    EXPECT_EQ(Save("map", "Valley"), "409") << "these pictures need a newer version";
    EXPECT_EQ(Load("map", "minimap"), Png + "1");
    Save("map", "Valley", {}, Owner, Record("map", 2));
    EXPECT_EQ(Load("map", "minimap"), Png + "2");
    EXPECT_EQ(Load("map", "thumbnail"), Png + "1") << "it was not sent again";

    ASSERT_EQ(Ask(Owner, {{"t", "clone"}, {"u", "Rook"}, {"mapid", "map"}, {"newmapid", "copy"}}), "OK");
    EXPECT_EQ(Load("copy"), Record("copy", 2));
    // The copy shares its files with the original, so deleting one map must not take them from the
    // other.
    Ask(Owner, {{"t", "delete"}, {"u", "Rook"}, {"mapid", "map"}});
    EXPECT_EQ(Load("copy", "minimap"), Png + "2");
    Ask(Owner, {{"t", "delete"}, {"u", "Rook"}, {"mapid", "copy"}});
    EXPECT_EQ(CountFiles(), 1) << "the stranger's, for an hour";
}

TEST_F(Maps, ACopySaysWhoseItIsNowAndIsUnlisted) {
    // The inner "status" and the string with an escaped quote and a brace are there to mislead a
    // replacement that doesn't follow the nesting. Only the outermost values may change.
    const std::string gift =
        R"({"UID":"gift","version":1,"a":{"status":2,"t":"\"}"},"status":2,"createdBy": "Rook"})";
    ASSERT_EQ(Save("gift", "Gift", {{"status", "2"}}, Owner, gift), "OK");
    ASSERT_EQ(Ask(Stranger, {{"t", "clone"}, {"u", "W\"en"}, {"mapid", "gift"}, {"newmapid", "own"}}), "OK");
    // The rest keeps its text and order. The name contains a quote, which has to be escaped for
    // the record to remain valid.
    EXPECT_EQ(Load("own"),
              R"({"UID":"own","version":1,"a":{"status":2,"t":"\"}"},"status":0,"createdBy":"W\"en"})");
}

TEST_F(Maps, WhatAnotherDeviceOfItsOwnerHasMadeOfAMapIsNotLost) {
    // `known` lists the versions that the sending device has had of this map.
    const auto save = [&](int version, const std::string& known) {
        return Save("kite", "Kite", {{"known", known}}, Owner, Record("kite", version));
    };
    ASSERT_EQ(save(5, ""), "OK");
    SaveImage("kite", "minimap", Png + "other");
    // Version 5 is among the known ones, so it is replaced without a copy.
    ASSERT_EQ(save(6, std::string("4") + Question::ListBreak + "5"), "OK");
    const auto own = [&] { return List({{"t", "listuser"}, {"u", "Rook"}}, Owner); };
    EXPECT_THAT(own(), ElementsAre("kite"));
    SaveImage("kite", "minimap", Png + "mine");
    // The device knows 5, but 6 is stored. Version 6 is therefore set aside under a new id,
    // together with its picture, before 8 takes its place.
    ASSERT_EQ(save(8, "5"), "OK");
    ASSERT_EQ(own().size(), 2u);
    // The new id is made by the service, so the test can only recognise it as the one that isn't
    // "kite".
    const std::string copy = own().front() == "kite" ? own().back() : own().front();
    EXPECT_EQ(Load(copy, "minimap"), Png + "other");
    EXPECT_THAT(Load(copy), HasSubstr("\"UID\":\"" + copy + "\",\"version\":6"));
    EXPECT_EQ(Load("kite", "minimap"), Png + "mine");
    EXPECT_THAT(List({{"t", "listnew"}, {"maptype", ""}}), ElementsAre("kite")) << "the copy is unlisted";
}

TEST_F(Maps, WhatIsNoMapIsRefused) {
    // Sending the very same map again is no conflict, so a game may repeat a save without knowing
    // whether the first one arrived.
    for (const char* time : {"first", "again, since the answer was lost"})
        ASSERT_EQ(Save("map", "Valley", {}, Owner, Record("map", 5)), "OK") << time;
    const std::string before = State();
    EXPECT_EQ(Save("map", "Valley", {}, Owner, Record("map", 4)), "409") << "it is older";
    EXPECT_EQ(Save("map", "Valley", {}, Owner, Record("map", 5, "Snow")), "409") << "it is another one";
    EXPECT_EQ(Save("other", "Valley"), "409") << "the title is taken";
    EXPECT_EQ(Save("other", ""), "400");
    EXPECT_EQ(Save("other", std::string(65, 't')), "400");
    EXPECT_EQ(Save("other", "Hill", {{"maptype", "Chess"}}), "400");
    EXPECT_EQ(Save("../other", "Hill"), "400");
    // In turn: the UID of another map, a list, a number, a record without a version, one that
    // breaks off, and a million open brackets, which must not exhaust the stack of whatever reads
    // them.
    for (const std::string& record :
         {Record("map"), std::string("[]"), std::string("7"), std::string("{\"UID\":\"other\"}"),
          std::string("{"), "{\"a\":" + std::string(1'000'000, '[')})
        EXPECT_EQ(Save("other", "Hill", {}, Owner, record), "400") << record.substr(0, 40);
    const std::string large = Record("other");
    // Spaces after a record are valid JSON, so it is refused for its size alone.
    EXPECT_EQ(Save("other", "Hill", {}, Owner, large + std::string(8 << 20, ' ')), "413");
    EXPECT_EQ(SaveImage("map", "minimap", "<html>"), "400");
    EXPECT_EQ(SaveImage("map", "record", Png), "400");
    EXPECT_EQ(Load("map", "../../web.sqlite"), "404");
    EXPECT_EQ(State(), before);

    // Pictures whose record hasn't come are limited together: nine of 7 MB wait, which makes 63,
    // and the tenth is refused. The bound of 20 ends the loop if there were no limit.
    int waiting = 0;
    while (waiting < 20 &&
           SaveImage("map" + std::to_string(waiting), "heightmapl", Png + std::string(7 << 20, 'p')) == "OK")
        ++waiting;
    EXPECT_EQ(waiting, 9);
    // With "map" these make a hundred maps of player 1, who is Rook, and another new one is
    // refused.
    for (int i = 1; i < 100; ++i)
        store.Put({.id = "m" + std::to_string(i), .player = "1", .mode = "Conquer"}, {});
    EXPECT_EQ(Save("other", "Hill"), "409");
}

TEST_F(Maps, WhatListsShowIsSmallHoweverLargeItWasSent) {
    std::mt19937 dice;
    // Random pixels hardly compress, so the PNG stays close to 800 × 600 × 3 = 1,440,000 bytes.
    // The generator has its fixed default seed, so each run has the same picture.
    Image noise(800, 600);
    for (int x = 0; x < noise.Width(); ++x)
        for (int y = 0; y < noise.Height(); ++y)
            noise.At(x, y) = {std::uint8_t(dice()), std::uint8_t(dice()), std::uint8_t(dice())};
    const std::string large = noise.ToPng();
    // The width must stay the same, so the picture has to be compressed harder rather than scaled
    // down.
    const auto isSmall = [&](const std::string& bytes) {
        return bytes.size() <= 512 << 10 && Image::Decode(bytes, "answer").Width() == noise.Width();
    };
    ASSERT_GT(large.size(), 1u << 20);
    EXPECT_EQ(SaveImage("new", "thumbnail", large), "OK");
    EXPECT_EQ(SaveImage("new", "heightmapl", large), "OK");
    ASSERT_EQ(Save("new", "New"), "OK");
    EXPECT_TRUE(isSmall(Load("new", "thumbnail")));
    EXPECT_EQ(Load("new", "heightmapl"), large) << "it is no picture to look at";

    // The two large pictures have used some of the address's quota. After a minute, the next ones
    // are refused for what they are and not for their number.
    time += Quota::Minute;
    // FF DA begins a scan in a JPEG. A file with many of them can take far longer to decode than
    // its size suggests.
    std::string manyScans = noise.ToJpeg(100);
    for (int scan = 0; scan < 20; ++scan)
        manyScans += "\xFF\xDA";
    // It is over the 512 KB that a list may show, so it can't be kept as it is, and it can't be
    // decoded to be made smaller.
    const std::string damaged = Png + std::string(600'000, 'd');
    for (const std::string& picture : {damaged, manyScans, Image(3000, 10).ToPng() + damaged})
        EXPECT_EQ(SaveImage("new", "minimap", picture), "413");

    // As the service kept them until now, in two maps.
    const auto keep = [&](const std::string& bytes) {
        // It changes the thumbnails of both maps, so they share one file.
        database.Run("UPDATE map_files SET file = ? WHERE part = 'thumbnail'", {store.files.Keep(bytes)});
    };
    ASSERT_EQ(Ask(Owner, {{"t", "clone"}, {"u", "Rook"}, {"mapid", "new"}, {"newmapid", "copy"}}), "OK");
    keep(large);
    // The thumbnail is made smaller on arrival, while the stored one is still large. The two must
    // nevertheless count as the same picture, or this repeated save would be a conflict.
    EXPECT_EQ(SaveImage("new", "thumbnail", large), "OK");
    EXPECT_EQ(Save("new", "New"), "OK") << "it is the same map, whose answer was lost";
    // Both maps get the smaller file, including the one that nobody has saved since.
    EXPECT_TRUE(isSmall(Load("copy", "thumbnail")));
    EXPECT_EQ(CountFiles(), 4) << "two records, the height map and a thumbnail";
    keep(damaged);
    database.Run("UPDATE map_files SET file = ? WHERE part = 'heightmapl'", {store.files.Keep(damaged)});
    // The second time, the picture is already known to be unreadable, and the answer must be the
    // same.
    for (const char* time : {"first", "again"})
        EXPECT_EQ(Load("new", "thumbnail"), "404") << time;
    EXPECT_EQ(Load("new", "heightmapl"), damaged);
}

TEST_F(Maps, OneAddressDoesNotFillTheLists) {
    int published = 0;
    const auto publish = [&](Query more = {}) {
        // The number goes up only after a success, so an id that was refused is tried again later.
        const std::string id = "junk" + std::to_string(published);
        // Each map comes from an installation of its own, so only the address connects them.
        return Save(id, id, more, std::string(32, 'j') + id);
    };
    const auto publishAll = [&] {
        while (published < 200 && publish({{"u", "Anonymous"}}) == "OK")
            ++published;
    };
    publishAll();
    EXPECT_EQ(published, 60);
    EXPECT_EQ(publish({{"u", "Anonymous"}, {"status", "0"}}), "OK");
    // Only the first publication of a map counts, so 78 further versions pass although the quota
    // is used up.
    for (int version = 2; version < 80; ++version)
        ASSERT_EQ(Save("junk0", "junk0", {{"u", "Anonymous"}}, std::string(32, 'j') + "junk0",
                       Record("junk0", version)),
                  "OK")
            << "who saves each minute";
    address = "10.0.0.2";
    EXPECT_EQ(Save("kite", "Kite"), "OK");
    address = "10.0.0.1";
    // The quota refills steadily: half a day gives back 30 of the 60, which makes 90.
    time += Quota::Day / 2;
    publishAll();
    EXPECT_EQ(published, 90);
}

TEST_F(Maps, AllWhoRateFromOneAddressWeighAsMuchAsFour) {
    Save("kite", "Kite");
    const auto rate = [&](int player, int stars) {
        return Ask(std::string(32, 'r') + std::to_string(player), {{"t", "rate"},
                                                                   {"u", "R" + std::to_string(player)},
                                                                   {"mapid", "kite"},
                                                                   {"score", std::to_string(stars)}});
    };
    const auto shown = [&] {
        const nlohmann::json map = nlohmann::json::parse(Ask(Owner, {{"t", "listnew"}}))[0];
        return map["Rating"].get<std::string>() + " of " + map["NumRatings"].dump();
    };
    // These two ratings have no address, so each counts in full.
    database.Run("INSERT INTO players (id, game, name) VALUES (1000, 'g', 'Old'), (1001, 'g', 'Older')");
    database.Run("INSERT INTO ratings (map, player, stars) VALUES ('kite', 1000, 5), ('kite', 1001, 5)");
    for (int friends = 0; friends < 4; ++friends)
        ASSERT_EQ(rate(friends, 5), "OK");
    EXPECT_EQ(shown(), "5 of 6");
    address = "10.0.0.2";
    for (int name = 10; name < 90; ++name)
        ASSERT_EQ(rate(name, 1), "OK");
    // The 80 ratings weigh as much as four: (6 × 5 + 4 × 1) / 10 = 3.4, and 6 + 4 are shown as the
    // number.
    EXPECT_EQ(shown(), "3.4 of 10");
    // Each underscore stands for one character, so R10 to R89 go, while R0 to R3 and Rook stay.
    database.Run("DELETE FROM players WHERE name LIKE 'R__'");
    EXPECT_EQ(shown(), "5 of 6") << "they were removed";
}

TEST_F(Maps, CopiesCountAgainstTheirAddress) {
    ASSERT_EQ(Save("gift", "Gift", {{"status", "2"}}), "OK");
    // In kilobytes: a day's two gigabytes but for two small maps. They may be sent in vain.
    const int small = 16, piece = 64 << 10;
    // A body of bare percent signs can't be decoded, so nothing is saved, but what was sent counts
    // all the same. It goes to the endpoint directly, because `Ask` would encode it.
    Question vain{.isPost = true,
                  .query = {{"t", "save"}, {"u", "Wren"}, {"mapid", "other"}},
                  .key = Stranger,
                  .address = address,
                  .body = std::string(std::size_t(piece - small) << 10, '%')};
    // Each request costs `small` on top of its body, which is why that is taken off. Three times
    // `small` is left over: one is spent on "gift" and two pay for the first copies, so the third
    // copy is refused. The body only ever shrinks here.
    for (int left = (2 << 20) - 3 * small; left > 0; left -= piece) {
        vain.body.resize(std::size_t(std::min(left, piece) - small) << 10);
        EXPECT_EQ(endpoint.Reply(vain).status, Answer::Malformed);
    }
    const auto copy = [&](const std::string& id) {
        return Ask(Stranger, {{"t", "clone"}, {"u", "Wren"}, {"mapid", "gift"}, {"newmapid", id}});
    };
    EXPECT_EQ(copy("one"), "OK");
    EXPECT_EQ(copy("two"), "OK");
    EXPECT_EQ(copy("three"), "429");
}

TEST_F(Maps, TheMakersPublishAndChangeTheirMapsWhileTheServiceRuns) {
    const std::string place = folder.Path() + "/published/pick";
    // Each write gets a later file time than the one before and moves the clock on, so that the
    // service looks at the folder again and sees a change.
    const auto write = [&](const std::string& file, const std::string& text) {
        std::filesystem::create_directories(place);
        std::ofstream(place + "/" + file) << text;
        // However coarse the disk's clock is.
        std::filesystem::last_write_time(place + "/" + file, std::filesystem::file_time_type::clock::now() +
                                                                 std::chrono::hours(int(time)));
        time += 20;
    };
    const auto record = [](const std::string& title) {
        return R"({"UID":"pick","version":1,"title":")" + title +
               R"(","mainGameMode":"Survival","createdBy":"Keltars","terrain":{"miniMapFileName":"m.png"}})";
    };
    // A player has already taken the id. The makers' map must win from the moment it appears.
    Save("pick", "Squatter");
    // The picture is written before the record that names it, so the record never refers to a file
    // that isn't there.
    write("m.png", Png);
    write("pick.txt", record("First"));
    EXPECT_THAT(List({{"t", "liststaff"}, {"maptype", "coop"}}), ElementsAre("pick"));
    EXPECT_EQ(Load("pick"), record("First"));
    EXPECT_EQ(Load("pick", "minimap"), Png);
    EXPECT_THAT(List({{"t", "listpublicuser"}, {"u", "Keltars"}}), ElementsAre("pick"));
    EXPECT_EQ(Save("pick", "Mine"), "409");

    testing::internal::CaptureStderr();
    // This is what a reader sees while a file is still being written. The last good record has to
    // be served meanwhile.
    write("pick.txt", "{\"half");
    EXPECT_EQ(Load("pick"), record("First"));
    // The service looks again at the same broken file, and must neither give up the old record nor
    // report it once more.
    time += 20;
    EXPECT_EQ(Load("pick"), record("First"));
    const std::string report = testing::internal::GetCapturedStderr();
    EXPECT_THAT(report, HasSubstr("published/pick"));
    EXPECT_EQ(report.find("pick", report.find("pick") + 4), report.npos) << "it is told once";

    write("pick.txt", record("Second"));
    EXPECT_EQ(Load("pick"), record("Second"));
    // Unlike a broken record, a folder that is gone does take the map out of the list.
    std::filesystem::remove_all(place);
    time += 20;
    EXPECT_THAT(List({{"t", "liststaff"}}), IsEmpty());
}

TEST(PublishedFile, KeepsTheLastGoodVersion) {
    const TemporaryFolder folder;
    const std::string path = folder.Path() + "/news.json";
    int changes = 0;
    const auto write = [&](const std::string& text) {
        std::ofstream(path) << text;
        // Two writes may fall within one tick of the disk's clock, so each file time is set an
        // hour after the last.
        std::filesystem::last_write_time(
            path, std::filesystem::file_time_type::clock::now() + std::chrono::hours(++changes));
    };
    // What this check throws counts as a bad version, just like text that can't be parsed, and its
    // message goes into the report.
    PublishedFile news(path, [](const nlohmann::json& content) {
        if (!content.is_array())
            throw std::runtime_error("News are a list");
    });
    // Before there has been any good version, the content is null.
    EXPECT_TRUE(news.Get().is_null());
    write("[1]");
    EXPECT_EQ(news.Get().dump(), "[1]");
    testing::internal::CaptureStderr();
    // The first is valid JSON but no list, the second breaks off, and the third is empty. Each is
    // read twice but reported once, hence three lines.
    for (const char* bad : {"{}", "[1,", ""}) {
        write(bad);
        EXPECT_EQ(news.Get().dump(), "[1]");
        EXPECT_EQ(news.Get().dump(), "[1]");
    }
    const std::string report = testing::internal::GetCapturedStderr();
    EXPECT_THAT(report, HasSubstr("News are a list"));
    EXPECT_EQ(std::ranges::count(report, '\n'), 3);
    // After bad versions a good one is taken up again, without the object being made anew.
    write("[2]");
    EXPECT_EQ(news.Get().dump(), "[2]");
}

}  // namespace
