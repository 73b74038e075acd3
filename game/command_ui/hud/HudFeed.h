#pragma once

#include <deque>
#include <string>
#include <vector>

#include "game/command_ui/hud/HudBanners.h"

/// The rows of news in a corner of the view, the newest at the bottom. Most stay three seconds; when all are
/// taken the oldest gives way. Names are shown as they stand. A part of `PlayerHUDController`.
class HudFeed : public HudBanners {
public:
    static void Describe(ClassOf<HudFeed>& it);

    /// Set by the template, from the top down.
    std::vector<Ref<Text>> playerNotifications;

    void ShowPlayerConnected(const std::string& name);
    void ShowPlayerDisconnected(const std::string& name);
    void ShowTeamateDied(const std::string& name);
    void ShowTeamateRevived(const std::string& name);
    /// By this player.
    void ShowPlayerKilled(const std::string& name, bool isTeamMate = false);
    /// Who has killed this player, by the view that is credited.
    void ShowKiller(int playerId);
    /// As a banner, and for half a minute in a row: who misses that in a fight would think that a nest has
    /// come back by itself.
    void ShowNestFounded();
    /// The same, while it can still be kept from that.
    void ShowLarvaLeaves();
    /// Which this player has earned now, and gets in the end; nothing where none are paid.
    void ShowPrize(int minerals);
    void ShowPictureSaved();
    /// The match can't begin yet.
    void ShowOpponentIsMissing();
    /// Of the world editor.
    void ShowPrecisionModeState(bool state);

protected:
    /// By its view: a player's or a bot's name, or what else it is. Empty for this player, who fell or was
    /// too close to an own grenade, and when there is no such actor.
    static std::string NameOfKiller(int viewId);

private:
    struct Notice {
        std::string icon, line;
        /// In game time.
        double until = 0;
    };

    void Post(std::string icon, std::string line, float seconds = 3);
    void HideNotification();
    void ShowRows() const;

    std::deque<Notice> notices;
};
