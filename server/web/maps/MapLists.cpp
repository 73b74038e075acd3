/*
 * Answers the lists of maps that games ask for, as JSON text with at most 100 maps each. The
 * methods select rows from the view `listed`, which the constructor creates and without which they
 * would fail, and `AsList` turns the rows into the fields that the games read. Kinds of map and
 * lists of ids go into a statement as one JSON parameter, so that its text stays the same however
 * many there are.
 */
#include "server/web/maps/MapLists.h"

#include <algorithm>
#include <array>
#include <iterator>
#include <nlohmann/json.hpp>
#include <random>

#include "engine/text/NumberText.h"

namespace {

using Json = nlohmann::json;

constexpr std::array CoopModes{"Defense", "Protect", "Domination", "Conquer", "Roguelite", "Survival"};
constexpr std::array VersusModes{"CaptureTheFlag", "DeathMatch", "TeamDeathMatch", "Supremacy"};

// Bytes that are no valid UTF-8 are replaced, where the default would throw and one bad title
// would cost the whole list.
std::string Written(const Json& json) {
    return json.dump(-1, ' ', false, Json::error_handler_t::replace);
}

/// As a JSON list, which the statements take apart.
std::string ModesOf(const MapLists::Kind& kind) {
    // "coop" stands for the first list, "pvp" for the second, and an empty kind for both. Any
    // other text is taken as the name of a single mode.
    if (kind != "coop" && kind != "pvp" && !kind.empty())
        return Written({kind});
    Json modes = Json::array();
    if (kind != "pvp")
        std::ranges::copy(CoopModes, std::back_inserter(modes));
    if (kind != "coop")
        std::ranges::copy(VersusModes, std::back_inserter(modes));
    return Written(modes);
}

/// From rows of the view `listed`.
std::string AsList(const std::vector<Database::Row>& rows) {
    Json maps = Json::array();
    for (const Database::Row& row : rows) {
        // The columns come as text, and `stoi` throws where one holds no number. `stars` is the
        // sum of the ratings: 38 stars from 11 ratings have a mean of 3.45.
        const int ratings = std::stoi(row["ratings"]);
        const double mean = ratings > 0 ? std::stod(row["stars"]) / ratings : 0;
        maps.push_back({{"MapId", row["id"]},
                        {"MapName", row["title"]},
                        {"Description", row["description"]},
                        {"UserName", row["creator"]},
                        {"MapType", row["mode"]},
                        {"LastUpdate", row["saved"]},
                        {"Difficulty", row["difficulty"]},
                        {"Modifiers", row["modifiers"]},
                        {"EditorVersion", row["editor"]},
                        {"NumRatings", ratings},
                        {"Rating", ratings > 0 ? Plain(static_cast<float>(mean)) : ""},
                        {"SupportsMultipleDifficulties", std::stoi(row["several"])},
                        {"Awards", MapLists::Badge(ratings, mean)}});
    }
    return Written(maps);
}

}  // namespace

MapLists::MapLists(Database& database) : database(database) {
    // A temporary view belongs to the connection and is not stored in the file, so it has to be
    // made for each new one. The left join keeps maps whose player has no row; those of player 0
    // show the author noted with the map.
    database.Run(
        "CREATE TEMP VIEW IF NOT EXISTS listed AS SELECT maps.id, title, description, CASE WHEN player = 0 "
        "THEN author WHEN game = 'nameless' THEN '' ELSE name END AS creator, mode, saved, difficulty, "
        "modifiers, editor, ratings, stars, several, status, place, weight, published, biome, player FROM "
        "maps LEFT JOIN players ON players.id = player");
}

std::string MapLists::All(const Kind& kind, std::int64_t day) {
    // The day is the seed, so the list stays the same throughout a day while the maps do.
    std::mt19937 dice(static_cast<std::mt19937::result_type>(day));
    const std::string first = std::to_string(dice() % 1'000'000);
    // Begins at a random place and wraps around: if 30 maps lie at or after it, 70 more come from
    // the lowest places. Each half has a limit of its own, so neither reads more than could be
    // needed.
    std::vector<Database::Row> rows = database.Run(
        "SELECT * FROM (SELECT * FROM listed WHERE status > 0 AND place >= ?2 AND mode IN (SELECT value "
        "FROM json_each(?1)) ORDER BY place LIMIT 100) UNION ALL SELECT * FROM (SELECT * FROM listed WHERE "
        "status > 0 AND place < ?2 AND mode IN (SELECT value FROM json_each(?1)) ORDER BY place LIMIT 100) "
        "LIMIT 100",
        {ModesOf(kind), first});
    // Without their neighbours of yesterday.
    std::ranges::shuffle(rows, dice);
    return AsList(rows);
}

std::string MapLists::Picked(const Kind& kind) {
    return AsList(database.Run(
        "SELECT * FROM listed WHERE status > 0 AND player = 0 AND mode IN (SELECT value FROM json_each(?)) "
        "ORDER BY title LIMIT 100",
        {ModesOf(kind)}));
}

std::string MapLists::Top(const Kind& kind) {
    return AsList(
        database.Run("SELECT * FROM listed WHERE status > 0 AND mode IN (SELECT value FROM json_each(?)) "
                     "ORDER BY weight DESC, published DESC LIMIT 100",
                     {ModesOf(kind)}));
}

std::string MapLists::TopOfBiome(const Kind& kind, const std::string& biome,
                                 const std::vector<std::string>& but) {
    // An empty `but` becomes [] and excludes nothing.
    return AsList(database.Run(
        "SELECT * FROM listed WHERE status > 0 AND mode IN (SELECT value FROM json_each(?)) AND biome = ? "
        "COLLATE NOCASE AND id NOT IN (SELECT value FROM json_each(?)) ORDER BY weight DESC, published DESC "
        "LIMIT 100",
        {ModesOf(kind), biome, Written(but)}));
}

std::string MapLists::New(const Kind& kind) {
    return AsList(
        database.Run("SELECT * FROM listed WHERE status > 0 AND mode IN (SELECT value FROM json_each(?)) "
                     "ORDER BY published DESC LIMIT 100",
                     {ModesOf(kind)}));
}

std::string MapLists::Free(const Kind& kind) {
    // The first condition is that of the index.
    return AsList(database.Run(
        "SELECT * FROM listed WHERE status > 0 AND status > 1 AND mode IN (SELECT value FROM json_each(?)) "
        "ORDER BY weight DESC, published DESC LIMIT 100",
        {ModesOf(kind)}));
}

std::string MapLists::Named(const std::string& title) {
    return AsList(database.Run("SELECT * FROM listed WHERE status > 0 AND title = ? LIMIT 100", {title}));
}

std::string MapLists::OfAuthor(const std::string& player, const std::string& name) {
    // A name counts only for maps of player 0. Those of another player who bears the same name
    // stay out.
    return AsList(
        database.Run("SELECT * FROM listed WHERE status > 0 AND (player = ? OR (player = 0 AND creator = "
                     "?)) ORDER BY published DESC LIMIT 100",
                     {player, name}));
}

std::string MapLists::Chosen(const Kind& kind, const std::vector<std::string>& ids) {
    // `key` is the place of an id in the list. The inner order keeps the last 100 that are listed,
    // and the outer one restores their sequence: of 130 such ids, those at 30 to 129 remain.
    return AsList(
        database.Run("SELECT * FROM (SELECT listed.*, wish.key AS wished FROM json_each(?2) AS wish JOIN "
                     "listed ON listed.id = wish.value WHERE status > 0 AND mode IN (SELECT value FROM "
                     "json_each(?1)) ORDER BY wished DESC LIMIT 100) ORDER BY wished",
                     {ModesOf(kind), Written(ids)}));
}

std::string MapLists::OfInstallation(const std::string& key) {
    // The one list that doesn't ask for the status, so an installation also sees those of its maps
    // that the others leave out.
    return AsList(
        database.Run("SELECT * FROM listed WHERE id IN (SELECT map FROM keys JOIN map_owners USING (player) "
                     "WHERE hash = ?) ORDER BY saved DESC LIMIT 100",
                     {key}));
}

// The kinds "coop" and "pvp" are no modes, and neither is an empty name.
bool MapLists::IsMode(const std::string& name) {
    return std::ranges::find(CoopModes, name) != CoopModes.end() ||
           std::ranges::find(VersusModes, name) != VersusModes.end();
}

std::string MapLists::Badge(int ratings, double mean) {
    struct {
        const char* badge;
        int ratings;
        double mean;
    } constexpr ladder[]{{"5", 100, 4.5}, {"4", 50, 4.3}, {"3", 25, 4}, {"2", 15, 3.7}, {"1", 11, 3.4}};
    // From the highest step down, and both conditions have to hold: 120 ratings with a mean of 4.4
    // miss "5" and get "4". With fewer than 11 ratings there is no badge.
    for (const auto& step : ladder)
        if (ratings >= step.ratings && mean >= step.mean)
            return step.badge;
    return "";
}
