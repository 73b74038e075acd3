#pragma once

#include <algorithm>

/// How much somebody may still do: it comes back with time, up to an amount that covers a rush.
class Allowance {
public:
    /// `reserve` is for how many seconds at the full rate a rush may last.
    Allowance(double perSecond, double reserve, double now)
        : perSecond(perSecond), most(perSecond * reserve), left(most), last(now) {}

    /// False, and nothing is spent, when too little is left.
    bool Spend(double amount, double now) {
        Refill(now);
        if (left < amount)
            return false;
        left -= amount;
        return true;
    }

    // For what costs an amount that is known only afterwards: it may be more than was left.

    bool IsLeft(double now) {
        Refill(now);
        return left > 0;
    }
    void Take(double amount) { left -= amount; }

private:
    void Refill(double now) {
        left = std::min(most, left + (now - last) * perSecond);
        last = now;
    }

    double perSecond;
    double most;
    double left;
    double last;
};
