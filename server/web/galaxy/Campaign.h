#pragma once

#include <map>
#include <nlohmann/json.hpp>
#include <optional>
#include <string>
#include <vector>

#include "server/web/galaxy/WarPlan.h"

/// How far a campaign has come: all that outlives the service.
struct CampaignState {
    struct Planet {
        std::string holder;
        /// Of what it takes to hold the planet, from 0 to 1. A planet's price follows the number of players,
        /// and its bar must not.
        double share = 0;
    };
    struct Attack {
        int planet = 0;
        std::string level, difficulty;
        /// Its end is put off while all are away, who can't answer it.
        double begins = 0, ends = 0;
        /// When somebody was there last.
        double seen = 0;
        /// That still have to be won. Once it is repelled, who was still fighting then counts too.
        int wins = 0;
    };

    /// Each campaign has a greater one than those before it.
    int version = 0;
    /// How many there were before this one.
    int number = 0;
    /// In seconds since 1970, like all times here.
    double begins = 0;
    /// Those on which somebody has won; time stands still on others.
    int days = 0;
    /// When the last of them was, counted from the beginning.
    int lastDay = -1;
    /// Who has won on each of the last eight such days; the newest is the last.
    std::vector<int> players;
    long bugsKilled = 0, keltarsKilled = 0;
    std::map<int, Planet> planets;
    std::optional<Attack> attack;
    /// The last of the `days` that had one.
    int attackedOn = 0;
    /// "Keltars" or "Bugs" once it is over.
    std::string winner;
    double ended = 0;
};

void to_json(nlohmann::json& text, const CampaignState& state);
void from_json(const nlohmann::json& text, CampaignState& state);

/// The rules of the war. Wins on a planet to which a lane leads from a held one count toward holding it; the
/// aliens strike back; whoever takes the homeworld of the Bugs in time has won.
class Campaign {
public:
    struct Win {
        /// A mission's `level`.
        std::string level;
        std::string difficulty;
        int bugsKilled = 0, keltarsKilled = 0;
        /// This player's first on that day.
        bool isFirst = false;
        /// Of what it takes to hold the planet.
        double mostShare = 1;
    };

    /// Shorter `secondsOfDay` make all of it shorter.
    Campaign(const WarPlan& plan, double secondsOfDay, CampaignState& state)
        : plan(plan), secondsOfDay(secondsOfDay), state(state) {}

    /// Call it before anything else, with what the time is: attacks and campaigns end, and new ones begin.
    void PassTime(double now);
    /// Nobody has won on this day yet.
    bool IsNewDay(double now) const { return DayOf(now) != state.lastDay; }
    /// It is on one of the missions, of a difficulty with points, while the war goes on.
    bool Counts(const Win& win) const;
    /// The id of the planet whose bar it moves: whoever repels an attack drives it back to where it came
    /// from.
    std::optional<int> MovedBy(const Win& win) const;
    /// One that `Counts`. By which share of that planet it has moved the bar.
    double Count(const Win& win, double now);
    /// For whoever is there to repel it. On every second day there is one.
    void BeginAttack(double now);

    /// When time alone changes something next.
    double NextChange(double now) const;
    /// What the games show of it.
    nlohmann::json Text() const;
    /// The attack, as a list.
    nlohmann::json Battles() const;

    static constexpr int Days = 28;
    static constexpr const char *Keltars = "Keltars", *Bugs = "Bugs", *Contested = "Contested";

private:
    int DayOf(double now) const { return static_cast<int>((now - state.begins) / secondsOfDay); }
    void Begin(double now);
    void End(const std::string& winner, double now);
    double Advance(const WarPlan::Planet& planet, const Win& win, double now);

    bool IsRepelledBy(const Win& win) const;

    bool IsAttacked() const { return state.attack && state.attack->wins > 0; }
    const WarPlan::Planet* PlanetOf(const std::string& level) const;
    const WarPlan::Planet* FrontOf(const Win& win) const;
    CampaignState::Planet& StateOf(const WarPlan::Planet& planet);
    CampaignState::Planet StateOf(const WarPlan::Planet& planet) const;
    bool IsHeld(int planet) const;
    /// To which a lane leads from it; a null pointer when there is none that is held, or isn't.
    const WarPlan::Planet* Neighbour(const WarPlan::Planet& planet, bool held) const;
    /// A day, lately.
    double PlayersOfDay() const;
    int PriceOf(const WarPlan::Planet& planet) const;

    const WarPlan& plan;
    double secondsOfDay;
    CampaignState& state;
};
