/*
 * Pays, names and limits rewards by looking up their type in one table. KindOf finds the row, and
 * the methods take icon, text, limit and payment from it, so an unknown type needs no case of its
 * own. Payments go to AppSettings::instance, which saves them and tells its listeners. ForWin and
 * ForMissions work out a reward but don't pay it; that takes a call of Pay.
 */
#include "game/foundation/settings/PlayerReward.h"

#include <algorithm>

#include "engine/text/Strings.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"

namespace {

// A row may leave out its later fields: without `pay` nothing is handed out, and without `most`
// Tamed gives 0.
struct RewardKind {
    std::string_view type;
    const char* sign;
    /// The key of what the player reads about it.
    const char* words = "";
    /// No service can name more.
    int most = 0;
    void (*pay)(AppSettings& settings, int amount) = nullptr;
    struct Bonus {
        AppSettings::Reward kind;
        int base, forHard, forInsane;
    };
    /// For three missions of the galaxy.
    std::optional<Bonus> bonus;
    /// Off where the amount is the id of what is won.
    bool isCounted = true;
};

void PayResearch(AppSettings& settings, int points) {
    settings.AddResearchPoints(points);
    // Whoever shows what the player owns counts anew.
    settings.OnMineralsUpdate.Raise();
}

void PayMinerals(AppSettings& settings, int minerals) {
    settings.SetMinerals(minerals);
}

void PayExperience(AppSettings& settings, int points) {
    // Must be read before SetExperience changes it. Listeners of OnExpUpdate hear first, those of
    // ExperienceEarned after them.
    const int before = settings.totalExpPoints;
    settings.SetExperience(points);
    settings.ExperienceEarned.Raise(before, settings.totalExpPoints);
}

constexpr RewardKind RewardKinds[] = {
    {"Tech", "research", "You gained extra research points", 100, &PayResearch,
     RewardKind::Bonus{AppSettings::Reward::Research, 100, 25, 50}},
    {"Minerals", "minerals", "You gained extra minerals", 15'000, &PayMinerals,
     RewardKind::Bonus{AppSettings::Reward::Minerals, 10'000, 1250, 2500}},
    {"Exp", "experience", "You gained extra experience", 5'000, &PayExperience,
     RewardKind::Bonus{AppSettings::Reward::Experience, 5000, 1000, 2000}},
    {.type = "Avatar", .sign = "player", .isCounted = false},
};

/// Of an unknown type it is one that pays nothing.
const RewardKind& KindOf(const PlayerReward& reward) {
    // Static, because KindOf returns a reference to it.
    static constexpr RewardKind unknown{.type = "", .sign = "", .isCounted = false};
    const auto* kind = std::ranges::find(RewardKinds, reward.type, &RewardKind::type);
    return kind == std::end(RewardKinds) ? unknown : *kind;
}

}  // namespace

// Returns what was really handed out, so callers can show the result: an unpaid kind or an amount
// of 0 or less gives an empty reward. No upper limit applies here; that is for Tamed.
PlayerReward PlayerReward::Pay() const {
    const RewardKind& kind = KindOf(*this);
    if (!kind.pay || amount <= 0)
        return {};
    kind.pay(*AppSettings::instance, amount);
    return *this;
}

std::string PlayerReward::Sign() const {
    return KindOf(*this).sign;
}

std::string PlayerReward::Promise() const {
    return KindOf(*this).isCounted ? "+" + LocalizationManager::GetNumber(amount) : "";
}

std::string PlayerReward::Words() const {
    const std::string promise = Promise();
    return LocalizationManager::GetText(KindOf(*this).words) + (promise.empty() ? "" : "\n" + promise);
}

PlayerReward PlayerReward::Tamed() const {
    // 20,000 minerals become 15,000, and a negative amount becomes 0.
    return {type, std::clamp(amount, 0, KindOf(*this).most)};
}

PlayerReward PlayerReward::ForWin(const std::string& difficulty, bool wasAsHard) {
    struct Points {
        const char* difficulty;
        int first, again;
    };
    constexpr Points table[] = {{"Easy", 2, 1}, {"Normal", 5, 2}, {"Hard", 10, 5}, {"Insane", 20, 10}};
    // A difficulty that isn't in the table, such as "Custom", brings 0 points. A first win on
    // "Hard" brings 10, a repeated one 5.
    const auto* points = std::ranges::find(table, difficulty, &Points::difficulty);
    return {"Tech", points == std::end(table) ? 0 : wasAsHard ? points->again : points->first};
}

PlayerReward PlayerReward::ForMissions() {
    const AppSettings& settings = *AppSettings::instance;
    // The result is used unchecked, so each kind that currentRewardType can take needs a row with
    // a bonus.
    const RewardKind& kind = *std::ranges::find_if(RewardKinds, [&](const RewardKind& one) {
        return one.bonus && one.bonus->kind == settings.currentRewardType;
    });
    PlayerReward reward{std::string(kind.type), kind.bonus->base};
    // For research, "Hard,Insane,Easy" gives 100 + 25 + 50 + 0 = 175.
    for (const std::string_view difficulty : Split(settings.currentMissionsDifficulties, ','))
        reward.amount += difficulty == "Hard"     ? kind.bonus->forHard
                         : difficulty == "Insane" ? kind.bonus->forInsane
                                                  : 0;
    return reward;
}
