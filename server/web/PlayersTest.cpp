/*
 * Checks the rules about names on a real SQLite file in a temporary folder: numbers that are not
 * given again, names that look alike, names kept by older rules, and what a removal takes along.
 * Most tests put questions made by `By` straight to a `Players`, and write rows of older databases
 * with plain SQL. The last one starts a whole service so that the tables and triggers of all
 * endpoints exist, and changes them through a connection of its own.
 */
#include "server/web/Players.h"

#include <gmock/gmock.h>

#include "engine/data/TemporaryFolder.h"
#include "server/web/WebService.h"

namespace {

using Rows = std::vector<Database::Row>;

// Without an installation the name itself begins the key, so the same name means the same owner.
// The 32 letters behind it make the key long enough for `IsWellFormed`. All questions share one
// address, and so its quotas.
Question By(const std::string& name, const std::string& installation = "") {
    return {.query = {{"gameid", "g"}, {"u", name}},
            .key = (installation.empty() ? name : installation) + std::string(32, 'k'),
            .address = "10.0.0.1"};
}

TEST(Players, NoNumberIsUsedTwiceNotEvenInRecordsThatDidSo) {
    const TemporaryFolder folder;
    Database database(folder.Path() + "/web.sqlite");
    // Without AUTOINCREMENT, so that the constructor of `Players` has to convert it.
    database.Run(
        "CREATE TABLE players (id INTEGER PRIMARY KEY, game TEXT NOT NULL, name TEXT NOT NULL, identifier "
        "TEXT, UNIQUE (game, name))");
    database.Run("CREATE TABLE keys (id INTEGER PRIMARY KEY, player INTEGER NOT NULL, hash TEXT NOT NULL)");
    database.Run("CREATE TABLE scores (board TEXT, player INTEGER)");
    // Reads the table that gets replaced, so the conversion must remove it first.
    database.Run("CREATE VIEW ladder_places AS SELECT name FROM players");
    database.Run("INSERT INTO players VALUES (1, 'g', 'Rook', 'phrase'), (2, 'g', 'Wren', NULL)");
    // Two more were removed, one of them with the keys.
    database.Run("INSERT INTO keys (player, hash) VALUES (1, 'a'), (2, 'b'), (3, 'c')");
    // Number 4 is left here alone, as 3 is among the keys, so the next newcomer must get at least
    // 5.
    database.Run("INSERT INTO scores VALUES ('Desert', 4)");

    // The first round converts the table, the second finds it converted and must leave players and
    // count as they are.
    for (const char* start : {"first", "second"}) {
        Players players(database);
        EXPECT_EQ(database.Run("SELECT id, identifier FROM players WHERE id < 5"),
                  (Rows{{"1", "phrase"}, {"2", ""}}))
            << start;
        const int number = std::stoi(players.Claim(By("Ida")).value());
        EXPECT_GT(number, 4) << start;
        database.Run("DELETE FROM players WHERE name = 'Ida'");
        // Ida's row is gone by now, so just the stored count can keep her number from Oryx.
        EXPECT_GT(std::stoi(players.Claim(By("Oryx")).value()), number) << start;
        database.Run("DELETE FROM players WHERE name = 'Oryx'");
    }
}

TEST(Players, NoNewNameLooksLikeAnother) {
    const TemporaryFolder folder;
    Database database(folder.Path() + "/web.sqlite");
    Players players(database);
    const auto isFree = [&](const std::string& name) { return !players.Find(By(name, "stranger")); };
    const Players::Id ada = players.Claim(By("ada")).value();
    // Each differs from "ada" by a sign that can't be seen or by a space at its edge, so it must
    // lead to the same player.
    for (const char* same : {"ada\n", " ada", "a\u200Bda", "\u202Eada", "a\u00ADda", "ad\u034Fa", "\u061Cada",
                             "ada\u115F", "ada\u1160", "ada\u180E", "ada\u3164", "ada\uFE0F", "ada\uFFA0",
                             "ada\U000E0020", "ada\u00A0", "\u2003ada", "ada\u3000", "ada\u202F"}) {
        EXPECT_EQ(players.Find(By(same)), ada) << same;
        EXPECT_FALSE(players.IsOwner(ada, By(same, "stranger")));
    }
    for (const char* nobody : {"", "\n", "Anonymous", "Anonymous\u200B", " Anonymous"})
        EXPECT_TRUE(Players::IsShared(nobody)) << nobody;
    // In "Rook аda" the space ends the first word, but the second begins with a Cyrillic letter
    // and goes on in Latin. A dot ends a word too, a digit doesn't.
    for (const char* mixed : {"\u0430da", "ad\u03B1", "Rook \u0430da", "a.d\u0430", "ada1\u0430"})
        EXPECT_FALSE(isFree(mixed)) << mixed;
    // Different alphabets are fine in separate words, and hidden signs are as long as something
    // visible is left. The exception is "Ωmega", with Greek and Latin in one word.
    for (const char* plain :
         {"Ада", "Ada из Тулы", "Ωmega", "Ωμέγα", "José_兵", "兵ada", "Łukasz", "x", "Rook 2", "Вася_PRO",
          "❤\uFE0F", "한\u3164글", "ᄒ\u1160ᆫ", "عمر\u061C", "ᠮᠣᠩᠭᠣᠯ\u180B"})
        EXPECT_EQ(isFree(plain), std::string(plain) != "Ωmega") << plain;

    // Written past `Claim`, which would clean the first and is not meant for the second: so they
    // stand for names taken long ago.
    database.Run("INSERT INTO players (game, name) VALUES ('g', 'ada' || char(10)), ('g', '\u0430da')");
    for (const char* old : {"ada\n", "\u0430da"})
        EXPECT_NE(players.Find(By(old)), ada) << "names in use stay";
    // This mixed name has no row, so its number belongs to nobody and no phrase can be right for
    // it.
    EXPECT_EQ(players.Admit(players.Find(By("ad\u0430")).value(), By("ad\u0430"), "phrase"),
              Players::Guess::Wrong);
}

TEST(Players, KeepTheirNamesWhateverCountsAsHiddenSince) {
    const TemporaryFolder folder;
    Database database(folder.Path() + "/web.sqlite");
    Players players(database);
    const Players::Id heart = players.Claim(By("❤🔥")).value();
    // The heart was kept without U+FE0F, so it is found by the newest cleaning, which `Find` tries
    // last.
    EXPECT_EQ(players.Find(By("❤\uFE0F\u200D🔥")), heart);
    // As they were kept, and as their games send them.
    const std::pair<const char*, const char*> names[]{{"☺\uFE0F🔥", "☺\uFE0F\u200D🔥"},
                                                      {"❤\uFE0F🔥", "❤\uFE0F\u200D🔥"},
                                                      {"山田\u3000太郎", "山田\u3000太郎"},
                                                      {"\u3164", "\u3164"},
                                                      {"Anonymous\u00AD", "Anonymous\u00AD"}};
    // The second would lead to the heart above if `Find` tried the newest cleaning first. The
    // older one drops just U+200D from it and so meets the row that was kept with U+FE0F.
    for (const auto& [kept, sent] : names) {
        const Players::Id id =
            database.Run("INSERT INTO players (game, name) VALUES ('g', ?) RETURNING id", {kept})[0][0];
        EXPECT_EQ(players.Find(By(sent)), id) << sent;
        EXPECT_FALSE(Players::IsShared(sent)) << sent;
    }
    // By the older cleaning something was left of them, by the newer one they read as nobody. As
    // they have no row, they are neither free nor anyone's.
    for (const char* unseen : {"\u3164\u3164", "Anonymous\uFE0F"}) {
        ASSERT_TRUE(players.Find(By(unseen))) << unseen;
        EXPECT_FALSE(players.IsOwner(players.Find(By(unseen)).value(), By(unseen)));
    }
    // These are shared: no player has them, but they don't get the number of nobody either.
    for (const char* common : {"", "Anonymous"})
        EXPECT_FALSE(players.Find(By(common))) << common;
}

TEST(Players, WhoeverIsRemovedLeavesNothingBehind) {
    const TemporaryFolder folder;
    const std::string file = folder.Path() + "/web.sqlite";
    const WebService service({{.port = 0}, file});
    Database database(file);
    database.Run("INSERT INTO players VALUES (1, 'g', 'Rook', ''), (2, 'g', 'Wren', '')");
    const auto count = [&] {
        // One digit for each table, in the order of the query, which holds while no table has ten
        // rows. UNION ALL is needed, as UNION would merge equal counts into one row.
        std::string counts;
        for (
            const Database::Row& row : database.Run(
                "SELECT count(*) FROM keys UNION ALL SELECT count(*) FROM progress UNION ALL SELECT count(*) "
                "FROM ships UNION ALL SELECT count(*) FROM scores UNION ALL SELECT count(*) FROM ladder "
                "UNION ALL SELECT count(*) FROM matches UNION ALL SELECT count(*) FROM maps UNION ALL SELECT "
                "count(*) FROM map_owners UNION ALL SELECT count(*) FROM map_files UNION ALL SELECT count(*) "
                "FROM ratings"))
            counts += row[0];
        return counts;
    };
    for (const char* player : {"1", "2"}) {
        database.Run("INSERT INTO keys (player, hash) VALUES (?, '')", {player});
        database.Run("INSERT INTO progress VALUES (?, '', '')", {player});
        database.Run("INSERT INTO ships VALUES (?, '')", {player});
        database.Run("INSERT INTO scores VALUES ('Desert', ?, '', 1)", {player});
        database.Run("INSERT INTO ladder VALUES (?, 1000, 1, 0, '')", {player});
        database.Run("INSERT INTO matches (player, saved) VALUES (?, '')", {player});
        database.Run(
            "INSERT INTO maps (id, player, author, title, description, mode, difficulty, modifiers, editor, "
            "biome, status, version, several, saved) VALUES ('map' || ?1, ?1, '', '', '', '', '', '', '', "
            "'', 1, 1, 0, '')",
            {player});
        database.Run("INSERT INTO map_owners VALUES (?1, 'map' || ?1)", {player});
        database.Run("INSERT INTO map_files VALUES ('map' || ?, 'record', '')", {player});
        // Both rate the map of Wren, so Rook's rating has to go with Rook although the map stays.
        database.Run("INSERT INTO ratings VALUES ('map2', ?, 5, '')", {player});
    }
    EXPECT_EQ(count(), "2222222222");
    database.Run("DELETE FROM players WHERE name = 'Rook'");
    EXPECT_EQ(count(), "1111111111");
    database.Run("DELETE FROM maps WHERE id = 'map2'");
    // The last four digits are for maps, their owners, files and ratings, which go with the map.
    // The six before belong to Wren, who is still there.
    EXPECT_EQ(count(), "1111110000");
}

}  // namespace
