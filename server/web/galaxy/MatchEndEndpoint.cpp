/*
 * Takes the report of a match, passes a win on to the war with its kills and deaths, and leaves
 * the keeping to MatchLogEndpoint.
 */
#include "server/web/galaxy/MatchEndEndpoint.h"

#include <algorithm>
#include <charconv>

namespace {

/// "Kills=12; Deaths=3;" has 12 for "Kills=". Nobody can prove a number, so large ones are cut.
int NumberAfter(const std::string& name, const std::string& text) {
    // Stays 0 when no digits follow or the number doesn't fit an int, since from_chars then leaves
    // it alone. 5000 is cut to 1000.
    int number = 0;
    if (const std::size_t place = text.find(" " + name); place != std::string::npos)
        std::from_chars(text.data() + place + 1 + name.size(), text.data() + text.size(), number);
    return std::clamp(number, 0, 1000);
}

}  // namespace

Answer MatchEndEndpoint::Keep(const Players::Id& player, const Question& question) {
    // Has to come before the war counts it, or a report sent twice would count twice.
    if (IsKept(player, question))
        return {Answer::Good, "OK"};
    const std::string report = question["desc"];
    if (question["win"] == "1")
        war.Count({{question["boardID"], question["difficulty"], NumberAfter("Kills=", report),
                    NumberAfter("Deaths=", report)},
                   question.key,
                   question.address},
                  war.Now());
    return MatchLogEndpoint::Keep(player, question);
}
