/*
 * Keeps the one campaign in a database and lets reports and questions act on it. Both go through
 * Change, which reads the plan and the state, lets time pass, does the work and saves what is new.
 * Count lets a win through only within the limits for its installation and its address, and caps
 * how far one household moves a planet. Galaxy and Battles give out texts that Refresh makes anew
 * once they are out of date.
 */
#include "server/web/galaxy/War.h"

#include <algorithm>
#include <chrono>
#include <ctime>

#include "server/web/Hashes.h"

War::War(Database& database, PublishedFile& plan, double secondsOfDay, Clock clock)
    : database(database),
      plan(plan),
      secondsOfDay(secondsOfDay),
      clock(std::move(clock)),
      winsOfInstallation(1, secondsOfDay / 480),
      winsOfAddress(PlayersOfAddress, secondsOfDay / 480),
      winsOfDay(PlayersOfAddress * 5, secondsOfDay) {
    // The check on `id` allows a single row, which Change replaces.
    database.Run(
        "CREATE TABLE IF NOT EXISTS war (id INTEGER PRIMARY KEY CHECK (id = 1), state TEXT NOT NULL)");
    database.Run(
        "CREATE TABLE IF NOT EXISTS fighters (installation TEXT PRIMARY KEY, address TEXT NOT NULL)");
    database.Run("CREATE INDEX IF NOT EXISTS fighters_of_address ON fighters (address)");
    database.Run("CREATE TABLE IF NOT EXISTS households (address TEXT PRIMARY KEY, won REAL NOT NULL)");
    database.Run("CREATE INDEX IF NOT EXISTS households_by_time ON households (won)");
    // Of today.
    database.Run(
        "CREATE TABLE IF NOT EXISTS war_moves (address TEXT NOT NULL, planet INTEGER NOT NULL, share REAL "
        "NOT "
        "NULL, PRIMARY KEY (address, planet))");
}

double War::SystemTime() {
    return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
}

War::Clock War::SteadyTime() {
    const auto sinceBoot = [] {
        // It also goes on while the computer sleeps, which std::chrono::steady_clock doesn't.
        timespec time{};
        clock_gettime(CLOCK_BOOTTIME, &time);
        return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
    };
    // The system's clock is read only once, here, so setting it later doesn't make the war's time
    // jump.
    return [sinceBoot, boot = SystemTime() - sinceBoot()] { return boot + sinceBoot(); };
}

template <class Work>
void War::Change(double now, const Work& work) {
    const nlohmann::json& text = plan.Get();
    // The work isn't done at all then, so a win is not counted and the texts stay as they were.
    if (text.is_null())
        return;
    const WarPlan today = WarPlan::Read(text);
    const auto kept = database.Run("SELECT state FROM war");
    // With nothing kept its version is 0, on which PassTime begins the first campaign.
    CampaignState state;
    if (!kept.empty())
        state = nlohmann::json::parse(kept[0][0]);
    Campaign campaign(today, secondsOfDay, state);
    campaign.PassTime(now);
    work(campaign);
    // Equal states give equal texts, as the keys are sorted, so a question that changes nothing
    // writes nothing.
    const std::string changed = nlohmann::json(state).dump();
    if (kept.empty() || changed != kept[0][0])
        database.Run("INSERT OR REPLACE INTO war VALUES (1, ?)", {changed});
}

void War::Count(const Report& report, double now) {
    Change(now, [&](Campaign& campaign) {
        // The other limits are only looked at until the last one has agreed, so a win that is
        // turned away uses up none of them.
        if (!campaign.Counts(report.win) || !winsOfInstallation.HasLeft(report.key, now) ||
            !winsOfDay.HasLeft(report.address, now) || !winsOfAddress.Take(report.address, now))
            return;
        winsOfDay.Take(report.address, now);
        winsOfInstallation.Take(report.key, now);
        // Has to be asked before the campaign counts the win, which makes the day an old one. The
        // tables are emptied before IsFirstOfDay and ShareLeft read them.
        if (campaign.IsNewDay(now)) {
            database.Run("DELETE FROM fighters");
            database.Run("DELETE FROM war_moves");
        }
        const std::string address = HashToFind(report.address);
        Campaign::Win win = report.win;
        win.isFirst = IsFirstOfDay(report);
        // The planet whose bar moves, which for a repelled attack isn't the one fought on. A win
        // that moves none is noted under 0 with a share of 0.
        const int planet = campaign.MovedBy(win).value_or(0);
        win.mostShare = ShareLeft(address, planet, now);
        const std::string moved = std::to_string(campaign.Count(win, now));
        database.Run(
            "INSERT INTO war_moves VALUES (?, ?, ?) ON CONFLICT DO UPDATE SET share = share + excluded.share",
            {address, std::to_string(planet), moved});
        database.Run("REPLACE INTO households VALUES (?, ?)", {address, std::to_string(now)});
    });
    // Makes the next question write the texts anew, so that a win shows at once.
    freshUntil = 0;
}

double War::ShareLeft(const std::string& address, int planet, double now) {
    // Who fights alone, or friends at one home and one elsewhere, take a planet in an evening. From three
    // households on, none may decide alone.
    constexpr std::size_t FewOthers = 1;
    constexpr double MostOfDay = 1.0 / 3, DaysRemembered = 8;
    database.Run("DELETE FROM households WHERE won < ?",
                 {std::to_string(now - DaysRemembered * secondsOfDay)});
    // Two rows are enough to know that there is more than one other household.
    if (database.Run("SELECT 1 FROM households WHERE address <> ? LIMIT 2", {address}).size() <= FewOthers)
        return 1;
    const auto moved = database.Run("SELECT share FROM war_moves WHERE address = ? AND planet = ?",
                                    {address, std::to_string(planet)});
    // Who has moved 0.25 of this planet today has about 0.083 left. It can be more than a third
    // already, from before a third household came, and then nothing is left.
    return moved.empty() ? MostOfDay : std::max(0.0, MostOfDay - std::stod(moved[0][0]));
}

// Also notes the installation, so a second call for it on the same day gives false. Beyond
// PlayersOfAddress an address adds no more players, and so can't drive up the prices.
bool War::IsFirstOfDay(const Report& report) {
    const std::string installation = HashToFind(report.key), address = HashToFind(report.address);
    if (!database.Run("SELECT 1 FROM fighters WHERE installation = ?", {installation}).empty())
        return false;
    if (database.Run("SELECT 1 FROM fighters WHERE address = ?", {address}).size() >= PlayersOfAddress)
        return false;
    database.Run("INSERT INTO fighters VALUES (?, ?)", {installation, address});
    return true;
}

const std::string& War::Galaxy(double now) {
    Refresh(now);
    return galaxy;
}

const std::string& War::Battles(double now) {
    Refresh(now);
    return battles;
}

void War::Refresh(double now) {
    if (now < freshUntil)
        return;
    // With a day of 24 hours this happens at least once a minute while questions come, far more
    // often than the half hour after which PassTime takes everybody to be away.
    Change(now, [&](Campaign& campaign) {
        // Comes before the texts are made, so that whoever asks already sees the attack that
        // begins now.
        campaign.BeginAttack(now);
        galaxy = campaign.Text().dump();
        battles = campaign.Battles().dump();
        // The makers may change the plan at any time, and the campaign wants to know that somebody is there.
        freshUntil = std::min(campaign.NextChange(now), now + secondsOfDay / 1440);
    });
}
