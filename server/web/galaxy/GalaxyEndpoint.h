/*
 * Answers questions about the war with texts that War keeps ready, one for the galaxy and one for
 * the attacks. Each question also hands War the time, and it is by being asked that the war learns
 * that somebody is there.
 */
#pragma once

#include "server/web/Endpoint.h"
#include "server/web/galaxy/War.h"

/// Tells anybody how the war stands.
class GalaxyEndpoint : public Endpoint {
public:
    static constexpr const char* Path = "/Games/Api/galaxy2.php";
    /// Where games with the developers' switches ask.
    static constexpr const char* MakersPath = "/Games/Api/galaxyGod.php";

    explicit GalaxyEndpoint(War& war) : war(war) {}

    std::size_t LongestBody(const Question&) const override { return 0; }
    Answer Reply(const Question&) override {
        // Without a plan War leaves this text as it is, so it stays empty until a plan has been
        // read.
        const std::string& galaxy = war.Galaxy(war.Now());
        return galaxy.empty() ? Answer{Answer::Unknown, "There is no campaign here"}
                              : Answer{Answer::Good, galaxy};
    }

private:
    War& war;
};

/// Tells anybody which planets are attacked.
class BattlesEndpoint : public Endpoint {
public:
    static constexpr const char* Path = "/Games/Api/galaxyBattles.php";

    explicit BattlesEndpoint(War& war) : war(war) {}

    std::size_t LongestBody(const Question&) const override { return 0; }
    Answer Reply(const Question&) override { return {Answer::Good, war.Battles(war.Now())}; }

private:
    War& war;
};
