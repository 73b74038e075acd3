/*
 * Carries a war between players and aliens through its days, on a state that the caller owns and a
 * plan that it only reads. PassTime comes first and settles what time alone decides: campaigns
 * begin and end, attacks run out. Count then adds a win: FrontOf picks the planet whose bar moves,
 * and Advance moves it, which may win the war. BeginAttack picks a held planet to strike; Text and
 * Battles only read. Until a planet's bar moves or the planet falls, StateOf answers for it from
 * the plan.
 */
#include "server/web/galaxy/Campaign.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <ctime>
#include <numeric>
#include <utility>

namespace {

/// Attacks take turns, so that everybody finds one that suits.
struct Assault {
    const char* difficulty;
    const char* rewardType;
    int rewardValue;
};
constexpr std::array<Assault, 8> assaults{{{"Normal", "Tech", 40},
                                           {"Easy", "Minerals", 2000},
                                           {"Hard", "Exp", 3000},
                                           {"Normal", "Minerals", 4000},
                                           {"Easy", "Tech", 20},
                                           {"Insane", "Tech", 80},
                                           {"Normal", "Exp", 2000},
                                           {"Hard", "Tech", 60}}};
// Halved because attacks begin on even days: day 2 gives the second entry, day 4 the third, and
// day 16 the first again.
const Assault& AssaultOf(int day) {
    return assaults[static_cast<std::size_t>(day / 2) % assaults.size()];
}

// Each step doubles the points: Easy 1, Normal 2, Hard 4, Insane 8. An unknown name gives 0, by
// which Counts turns the win away.
int PointsOf(const std::string& difficulty) {
    constexpr std::array names{"Easy", "Normal", "Hard", "Insane"};
    const auto found = std::ranges::find(names, difficulty);
    return found == names.end() ? 0 : 1 << (found - names.begin());
}

std::string DateText(double time) {
    const auto moment = static_cast<std::time_t>(time);
    std::tm calendar{};
    gmtime_r(&moment, &calendar);
    std::array<char, 32> text{};
    std::strftime(text.data(), text.size(), "%Y-%m-%dT%H:%M:%SZ", &calendar);
    return text.data();
}

constexpr std::size_t DaysRemembered = 8;

}  // namespace

void to_json(nlohmann::json& text, const CampaignState& state) {
    text = {{"version", state.version},       {"number", state.number},
            {"begins", state.begins},         {"days", state.days},
            {"lastDay", state.lastDay},       {"players", state.players},
            {"bugsKilled", state.bugsKilled}, {"keltarsKilled", state.keltarsKilled},
            {"attackedOn", state.attackedOn}, {"winner", state.winner},
            {"ended", state.ended},           {"planets", nlohmann::json::array()}};
    for (const auto& [id, planet] : state.planets)
        text["planets"].push_back({{"id", id}, {"holder", planet.holder}, {"share", planet.share}});
    if (const auto& attack = state.attack)
        text["attack"] = {
            {"planet", attack->planet}, {"level", attack->level}, {"difficulty", attack->difficulty},
            {"begins", attack->begins}, {"ends", attack->ends},   {"seen", attack->seen},
            {"wins", attack->wins}};
}

void from_json(const nlohmann::json& text, CampaignState& state) {
    // The whole state is replaced, so planets and an attack that it had before don't mix with
    // those that are read. A missing key makes `at` throw.
    state = {.version = text.at("version"),
             .number = text.at("number"),
             .begins = text.at("begins"),
             .days = text.at("days"),
             .lastDay = text.at("lastDay"),
             .players = text.at("players").get<std::vector<int>>(),
             .bugsKilled = text.at("bugsKilled"),
             .keltarsKilled = text.at("keltarsKilled"),
             .attackedOn = text.at("attackedOn"),
             .winner = text.at("winner"),
             .ended = text.at("ended")};
    for (const nlohmann::json& planet : text.at("planets"))
        state.planets[planet.at("id")] = {planet.at("holder"), planet.at("share")};
    if (text.contains("attack")) {
        const nlohmann::json& attack = text["attack"];
        const double begins = attack.at("begins");
        state.attack = {attack.at("planet"), attack.at("level"),           attack.at("difficulty"), begins,
                        attack.at("ends"),   attack.value("seen", begins), attack.at("wins")};
    }
}

void Campaign::PassTime(double now) {
    // It may lie in the future when the clock has been set right since.
    state.ended = std::min(state.ended, now);
    // Version 0 is a state that has had no campaign yet. A finished campaign stays for a day
    // before the next begins.
    if (state.version == 0 || (!state.winner.empty() && now >= state.ended + secondsOfDay))
        Begin(now);
    if (!state.winner.empty())
        return;
    // The plan may have lost the mission since. The attack then goes without taking the planet, as
    // Battles relies on finding its level.
    if (state.attack && !PlanetOf(state.attack->level))
        state.attack.reset();
    if (IsAttacked()) {
        // Long enough for a match, during which nobody asks.
        const double away = now - std::exchange(state.attack->seen, now);
        // With days of 24 hours this is half an hour. An absence of 3 hours moves the end by 3
        // hours, one of 10 minutes not at all.
        if (away > secondsOfDay / 48)
            state.attack->ends += away;
    }
    // Has to come after the end was put off, or a planet would fall while nobody was there.
    if (state.attack && now >= state.attack->ends) {
        if (IsAttacked())
            state.planets[state.attack->planet] = {Contested, 0.5};
        state.attack.reset();
    }
    // The last day is played out: the Bugs win only when a 29th would start.
    if (state.days >= Days && IsNewDay(now))
        End(Bugs, now);
}

// What isn't named in the new state falls back to its default, so the planets return to their
// holders in the plan. The version is the minute since 1970, but at least one more than the last,
// should the clock have gone back.
void Campaign::Begin(double now) {
    const int minute = static_cast<int>(now / 60);
    const int number = state.version == 0 ? 0 : state.number + 1;
    state = {.version = std::max(minute, state.version + 1), .number = number, .begins = now};
}

void Campaign::End(const std::string& winner, double now) {
    state.winner = winner;
    state.ended = now;
    // Battles doesn't ask for a winner, and would go on listing an attack that was left here.
    state.attack.reset();
}

// Has to be true before MovedBy or Count is called, since both use the planet of the level without
// checking that there is one.
bool Campaign::Counts(const Win& win) const {
    return state.winner.empty() && PlanetOf(win.level) && PointsOf(win.difficulty) > 0;
}

bool Campaign::IsRepelledBy(const Win& win) const {
    return state.attack && state.attack->level == win.level && state.attack->difficulty == win.difficulty;
}

// A planet that isn't held moves its own bar if a held one borders on it. On a held planet a win
// moves something only by repelling an attack, and then it is the bar of the first neighbour in
// the plan that isn't held.
const WarPlan::Planet* Campaign::FrontOf(const Win& win) const {
    const WarPlan::Planet& planet = *PlanetOf(win.level);
    if (!IsHeld(planet.id))
        return Neighbour(planet, true) ? &planet : nullptr;
    return IsRepelledBy(win) ? Neighbour(planet, false) : nullptr;
}

std::optional<int> Campaign::MovedBy(const Win& win) const {
    const WarPlan::Planet* front = FrontOf(win);
    return front ? std::optional(front->id) : std::nullopt;
}

double Campaign::Count(const Win& win, double now) {
    if (IsNewDay(now)) {
        state.lastDay = DayOf(now);
        ++state.days;
        state.players.push_back(0);
        if (state.players.size() > DaysRemembered)
            state.players.erase(state.players.begin());
    }
    state.players.back() += win.isFirst;
    state.bugsKilled += win.bugsKilled;
    state.keltarsKilled += win.keltarsKilled;

    // Settled before Advance, which may end the war and drop the attack. That is why IsAttacked is
    // asked again below, which also keeps the wins from falling under 0.
    const bool repels = IsHeld(PlanetOf(win.level)->id) && IsRepelledBy(win);
    const WarPlan::Planet* front = FrontOf(win);
    const double moved = front ? Advance(*front, win, now) : 0;
    if (repels && IsAttacked())
        --state.attack->wins;
    return moved;
}

double Campaign::Advance(const WarPlan::Planet& planet, const Win& win, double now) {
    CampaignState::Planet& front = StateOf(planet);
    // Three thirds are one.
    constexpr double Whole = 1 - 1e-9;
    // With 10 players a day a planet costs 50 points, so a Normal win is worth 2 / 50 = 0.04,
    // unless `mostShare` or what is missing to a full bar is less.
    const double worth = static_cast<double>(PointsOf(win.difficulty)) / PriceOf(planet),
                 moved = std::min({worth, win.mostShare, 1 - front.share});
    front.share += moved;
    front.holder = front.share >= Whole ? Keltars : Contested;
    if (planet.isHomeworld && front.holder == Keltars)
        End(Keltars, now);
    return moved;
}

void Campaign::BeginAttack(double now) {
    // `attackedOn` keeps it to one attack for each even count of days, and before the first win of
    // today there is none.
    const bool isDue = state.winner.empty() && !IsAttacked() && state.days % 2 == 0 &&
                       state.days > state.attackedOn && !IsNewDay(now);
    if (!isDue)
        return;
    std::vector<const WarPlan::Planet*> front;
    for (const WarPlan::Planet& planet : plan.planets)
        // Nobody could come back from the loss of the first planet.
        if (IsHeld(planet.id) && !planet.isHomeworld && !planet.missions.empty() && Neighbour(planet, false))
            front.push_back(&planet);
    // `attackedOn` stays as it is, so the attack can still come later on the same day.
    if (front.empty())
        return;
    // Planet, mission and difficulty all follow from the day. On day 6 the turn is 3: of two
    // planets the second is attacked, of three missions the first, and AssaultOf makes it Normal.
    const auto turn = static_cast<std::size_t>(state.days / 2);
    const WarPlan::Planet& target = *front[turn % front.size()];
    state.attackedOn = state.days;
    // It lasts 2 of 24 hours and takes one win for every 20 players, rounded down but at least
    // one: 70 players have to win 3 times.
    state.attack = {target.id,
                    target.missions[turn % target.missions.size()].level,
                    AssaultOf(state.days).difficulty,
                    now,
                    now + secondsOfDay / 12,
                    now,
                    std::max(1, static_cast<int>(PlayersOfDay() / 20))};
}

double Campaign::NextChange(double now) const {
    if (!state.winner.empty())
        return state.ended + secondsOfDay;
    // Days are counted from the beginning of the campaign, so the next one starts at that hour and
    // not at midnight.
    const double nextDay = state.begins + (DayOf(now) + 1) * secondsOfDay;
    return state.attack ? std::min(state.attack->ends, nextDay) : nextDay;
}

nlohmann::json Campaign::Text() const {
    nlohmann::json text = plan.text;
    text.erase("achievementIds");
    text["version"] = state.version;
    text["day"] = std::max(1, state.days);
    text["bugsKilled"] = state.bugsKilled;
    text["keltarsKilled"] = state.keltarsKilled;
    text["winner"] = state.winner;
    text["nextCampaign"] = state.winner.empty() ? "" : DateText(state.ended + secondsOfDay);
    if (!plan.achievements.empty())
        text["achievementId"] =
            plan.achievements[static_cast<std::size_t>(state.number) % plan.achievements.size()];

    // One index serves both lists, so the planets in the plan's text have to be in the same order
    // as those read from it. The same goes for the lanes below.
    for (std::size_t i = 0; i < plan.planets.size(); ++i) {
        const WarPlan::Planet& planet = plan.planets[i];
        const CampaignState::Planet now = StateOf(planet);
        const int price = PriceOf(planet);
        // A full bar would say that it is held.
        const int most = now.holder == Keltars ? price : price - 1;
        // At a price of 50 a share of 0.995 would round to 50, and is shown as 49 until the planet
        // is held.
        const int ours = std::min(most, static_cast<int>(std::lround(now.share * price)));
        nlohmann::json& shown = text["planets"][i];
        shown["controlledBy"] = now.holder;
        shown["controlledWith"] = price;
        // Goes by the holder in the plan, so a planet that didn't belong to the Bugs at the
        // beginning shows nothing for them.
        shown["influence"] = {{{"faction", Bugs}, {"influence", planet.holder == Bugs ? price - ours : 0}},
                              {{"faction", Keltars}, {"influence", ours}}};
    }
    for (std::size_t i = 0; i < plan.lanes.size(); ++i)
        text["links"][i]["enabled"] = IsHeld(plan.lanes[i].from) || IsHeld(plan.lanes[i].to);
    return text;
}

// A repelled attack is no longer listed, though wins against it still move a bar until it ends.
nlohmann::json Campaign::Battles() const {
    if (!IsAttacked())
        return nlohmann::json::array();
    const CampaignState::Attack& attack = *state.attack;
    const WarPlan::Planet& planet = *PlanetOf(attack.level);
    const WarPlan::Mission& mission =
        *std::ranges::find(planet.missions, attack.level, &WarPlan::Mission::level);
    // By the day on which it began, since `days` may have grown while it lasts.
    const Assault& assault = AssaultOf(state.attackedOn);
    return {{{"id", std::to_string(state.version) + "-" + std::to_string(state.attackedOn)},
             {"name", "GalaxyBugAttack"},
             {"planetId", planet.id},
             {"planetName", planet.name},
             {"official", !mission.isMap},
             {"mapId", mission.isMap ? mission.level : ""},
             {"sceneName", mission.isMap ? "WorldBuilder" : mission.level},
             {"mapTitle", mission.title},
             {"gameMode", mission.mode},
             {"difficulty", attack.difficulty},
             {"started", DateText(attack.begins)},
             {"ends", DateText(attack.ends)},
             {"rewardType", assault.rewardType},
             {"rewardValue", assault.rewardValue}}};
}

const WarPlan::Planet* Campaign::PlanetOf(const std::string& level) const {
    const auto found = std::ranges::find_if(plan.planets, [&](const WarPlan::Planet& planet) {
        return std::ranges::find(planet.missions, level, &WarPlan::Mission::level) != planet.missions.end();
    });
    return found == plan.planets.end() ? nullptr : &*found;
}

// Stores the plan's values first if there is no entry yet, so that a change lasts. Without
// as_const it would call itself without end.
CampaignState::Planet& Campaign::StateOf(const WarPlan::Planet& planet) {
    return state.planets.try_emplace(planet.id, std::as_const(*this).StateOf(planet)).first->second;
}

// Bars start full for the Keltars and empty for others. Nothing is stored, so looking doesn't
// change what is saved.
CampaignState::Planet Campaign::StateOf(const WarPlan::Planet& planet) const {
    const auto found = state.planets.find(planet.id);
    if (found != state.planets.end())
        return found->second;
    return {planet.holder, planet.holder == Keltars ? 1.0 : 0.0};
}

bool Campaign::IsHeld(int id) const {
    return StateOf(*std::ranges::find(plan.planets, id, &WarPlan::Planet::id)).holder == Keltars;
}

// Lanes lead both ways. Of several neighbours the first in the plan is taken.
const WarPlan::Planet* Campaign::Neighbour(const WarPlan::Planet& planet, bool held) const {
    const auto found = std::ranges::find_if(plan.planets, [&](const WarPlan::Planet& other) {
        return IsHeld(other.id) == held && std::ranges::any_of(plan.lanes, [&](const WarPlan::Lane& lane) {
                   return (lane.from == planet.id && lane.to == other.id) ||
                          (lane.to == planet.id && lane.from == other.id);
               });
    });
    return found == plan.planets.end() ? nullptr : &*found;
}

// Today isn't over, so it is left out of the average and counts by itself when it is greater:
// after days of 10 and 20 players, 6 today give 15, and 40 give 40. At least 1 keeps the price
// above 0.
double Campaign::PlayersOfDay() const {
    if (state.players.empty())
        return 1;
    const double today = state.players.back();
    const auto before = static_cast<double>(state.players.size() - 1);
    const double sum = std::accumulate(state.players.begin(), state.players.end() - 1, 0.0);
    return std::max({1.0, today, before > 0 ? sum / before : 0});
}

// 15 players make a price of 75, or 225 for the homeworld of the Bugs. It goes by the holder in
// the plan, so the factor stays when the planet becomes contested.
int Campaign::PriceOf(const WarPlan::Planet& planet) const {
    const bool isLast = planet.isHomeworld && planet.holder == Bugs;
    return static_cast<int>(std::lround(5 * PlayersOfDay())) * (isLast ? 3 : 1);
}
