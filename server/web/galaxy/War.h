#pragma once

#include <functional>
#include <string>

#include "server/web/Database.h"
#include "server/web/PublishedFile.h"
#include "server/web/Quota.h"
#include "server/web/galaxy/Campaign.h"

/// The one war that all players fight, kept in the database. Nobody can prove a win, so it makes lies cheap
/// to bear: an installation's wins count once in a while, and an address weighs as eight players who win five
/// matches a day. Where several households fight, one alone moves a planet by no more than a third in a day.
class War {
public:
    struct Report {
        Campaign::Win win;
        /// Who says so: the installation's key, and where it comes from.
        std::string key, address;
    };

    /// Throws for a file that is no campaign; for `PublishedFile`.
    static void Check(const nlohmann::json& plan) { WarPlan::Read(plan); }

    // Times are in seconds since 1970.
    using Clock = std::function<double()>;
    static double SystemTime();
    /// Begins with the system's time, and goes on evenly whatever that is set to: what has been counted would
    /// else lie in the future.
    static Clock SteadyTime();

    War(Database& database, PublishedFile& plan, double secondsOfDay, Clock clock = SteadyTime());

    double Now() const { return clock(); }
    /// Within a transaction.
    void Count(const Report& report, double now);
    /// The campaign, as the games read it; nothing while none is published.
    const std::string& Galaxy(double now);
    /// The attacks that are under way. Whoever asks is there to repel one.
    const std::string& Battles(double now);

private:
    template <class Work>
    void Change(double now, const Work& work);
    bool IsFirstOfDay(const Report& report);
    /// How far this address may still move that planet today.
    double ShareLeft(const std::string& address, int planet, double now);
    /// Makes the texts anew when something may have changed.
    void Refresh(double now);

    static constexpr int PlayersOfAddress = 8;

    Database& database;
    PublishedFile& plan;
    double secondsOfDay;
    Clock clock;
    Quota winsOfInstallation, winsOfAddress, winsOfDay;
    std::string galaxy, battles = "[]";
    double freshUntil = 0;
};
