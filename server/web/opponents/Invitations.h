#pragma once

#include <string>
#include <vector>

#include "server/web/Quota.h"

/// What players ask and answer each other, by their proven names. Nothing of it is stored. An invitation is
/// told again and again until it is answered, and its answer until the invitation is two minutes old.
class Invitations {
public:
    static constexpr double Life = 120;
    static constexpr int MostOfPlayer = 4;
    /// That wait for the same player, from one address.
    static constexpr int MostOfAddress = 3;
    /// The answer after which the two are paired.
    static constexpr const char* Yes = "Yes!";
    /// Of a text, in characters.
    static constexpr std::size_t Longest = 200;

    struct Invitation {
        std::string id, from, to, text, answer;
        double sent = 0;
        bool isAnswered = false;
        std::string address;
    };

    /// Whoever asks somebody by whom they are asked has said yes, and so has the other: both are agreed.
    enum class Sent { Yes, Agreed, OpenAlready, TooMany, TooManyOfAddress };
    Sent Send(const std::string& from, const std::string& to, const std::string& text,
              const std::string& address, double now);
    std::vector<Invitation> For(const std::string& player, double now);
    /// By whom it was asked. Empty when there is no such invitation to this player, or it was answered.
    std::string Answer(const std::string& id, const std::string& player, const std::string& text, double now);
    /// To what that player has asked.
    std::vector<Invitation> AnswersTo(const std::string& player, double now);

private:
    void ForgetOld(double now);

    std::vector<Invitation> invitations;
    /// Of one address to a player, also when each is answered at once.
    Quota asks{10, 10 * Quota::Minute};
};
