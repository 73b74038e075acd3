#pragma once

#include <optional>
#include <string>

#include "game/galaxy/GalaxyConfiguration.h"

/// The campaign that the player fights in, as it was when the player looked at it last. It stays that one,
/// also when it has ended meanwhile, until the player joins the next: so nobody misses a reward. It lies in
/// "Galaxy/PreviousGalaxy.txt".
class JoinedCampaign {
public:
    /// What was won, and in which campaign of which service; 0 and empty for any.
    struct Influence {
        int points = 0, version = 0;
        std::string service;
    };

    /// What was kept by an earlier run. A text that can't be read counts as none.
    void Load();
    /// None until the player has seen the galaxy.
    const std::optional<GalaxyConfiguration>& Last() const { return last; }
    /// Where it is fought.
    const std::string& Service() const { return service; }
    /// Campaigns have numbers of their own at each service.
    bool Is(const GalaxyConfiguration& campaign, const std::string& service) const;
    /// Its service has said so, or has gone on to this one.
    bool HasEnded(const GalaxyConfiguration& campaign, const std::string& service) const;

    /// It is the player's, and this is how it stands.
    void Keep(const GalaxyConfiguration& campaign, const std::string& service);
    /// Keeps the influence that was won in the last one for whoever comes back to it, and begins anew: with
    /// the marks of players' maps go the achievements that they brought. What was won in the game's own
    /// campaign stays.
    void Join(const GalaxyConfiguration& next, const std::string& service);
    /// Also what was restored and waits: the next backup takes the place of the one that told of it.
    Influence InfluenceForBackup() const;
    /// What a backup says. It counts in its campaign alone, and waits until the player fights in it; a backup
    /// that names none counts in any.
    void RestoreInfluence(const Influence& backup) const;

private:
    std::optional<GalaxyConfiguration> last;
    std::string service;
};
