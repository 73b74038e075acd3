#pragma once

/// This player's minerals in the match: `GameControllerBase::instance->purse`. Before spending, ask the hub's
/// `availableResources`.
class MatchPurse {
public:
    /// In a squad it may be below 0: the others pay.
    float minerals = 0;
    /// The players share their minerals.
    bool isShared = false;

    /// What comes each second, and how much of it a match brings at most; 0 is no end.
    float income = 1, mostIncome = 0;
    float earned = 0;

    bool HasIncomeLeft(float earnedBefore) const;
    void Earn(float seconds);
    /// What anybody can have earned by then.
    float MostEarnedIn(float seconds) const;

    /// As the player's property, where the others of a squad count it.
    void Publish();
    /// The same once a second, and when anything was spent.
    void PublishInTime(float seconds);

private:
    float secondsToNextWord = 1;
};
