#pragma once

#include <string>

#include "engine/PerGame.h"
#include "engine/objects/SceneObject.h"
#include "game/match/results/MatchRewards.h"

class EndButtons;
class PlayerScoreRowController;
class RewardsPanelController;
class SinglePlayerScorePanel;
class SoundSource;
class TeamsScoreBoardController;
class Text;

/// The board at the end of every match, on each peer for its own player: it tells the result and what that
/// has brought, and offers the ways on. Beside it are the `MatchPayment`, a `RewardQueue`, the `MatchUploads`
/// and a `WallInView`.
class MultiplayerScoreBoardController : public Component {
public:
    static void Describe(ClassOf<MultiplayerScoreBoardController>& it);

    /// None outside of levels.
    static inline Instance<MultiplayerScoreBoardController> instance;

    // ---- Set by the template

    /// The wall of panels.
    Ref<SceneObject> InternalCanvas;
    Ref<SoundSource> WinSound, DefeatSound;
    Ref<RewardsPanelController> rewardsPanel;
    /// One of the three is shown.
    Ref<SinglePlayerScorePanel> singlePlayerPanel;
    Ref<SceneObject> multiPlayerPanel;
    Ref<TeamsScoreBoardController> teamsScoreboardPanel;
    /// Hidden on the second of those, and copied for each player.
    Ref<PlayerScoreRowController> coopRow;
    Ref<Text> lblVictory, defeatedWhy, advice, levelName, difficulty, duration;
    Ref<EndButtons> buttons;

    /// It comes by itself when the match ends. Only the first call counts.
    void ShowScoreBoard(bool hasWon);
    /// The same for who has come when all was over, and earns nothing by it; with what the match has brought
    /// those who were paid before.
    void ShowToLatecomer(bool hasWon, const MatchRewards& paid);
    /// To a player who was cut off before the end, and is paid now.
    void ShowToReturned(bool hasWon);
    bool IsScoreBoardOpened() const { return InternalCanvas->IsActive(); }
    /// The match is over, and this is about to report it.
    bool IsOnItsWay() const { return hasEnded && !IsScoreBoardOpened(); }

private:
    void OnCreated() override { instance = *this; }
    void OnFirstFrame() override;

    void ShowBoard();
    void TellNews();
    void ShowResult() const;
    std::string Headline() const;
    /// The key of a text; empty when there is no more to say.
    std::string Reason() const;
    void ShowPanel() const;

    bool hasEnded = false, gameWon = false, isLate = false;
    /// They know of the end only what they were told.
    bool hasMissedEnd = false;
    /// Where everybody fights alone. They may leave while others still read it.
    std::string winner;
    /// As it was at the end: clocks begin anew before the board is shown.
    std::string reason;
    MatchRewards rewards;
};
