/*
 * Shows the board at the end of a match. A player who saw the end comes in by the GameEnded event,
 * others by ShowToLatecomer or ShowToReturned, and a shared flag lets only the first of these
 * through. Each settles the result, the reason and the rewards before ShowBoard opens the canvas,
 * at once or after a delay. ShowBoard then fills the panels, and unless the player is a latecomer
 * it also queues the news and has MatchUploads report the match.
 */
#include "game/match/results/MultiplayerScoreBoardController.h"

#include <algorithm>

#include "engine/objects/Contain.h"
#include "engine/panels/Text.h"
#include "engine/sound/SoundSource.h"
#include "game/actors/StartCountdown.h"
#include "game/actors/ZelvorActor.h"
#include "game/command_ui/boards/PlayerScoreRowController.h"
#include "game/command_ui/boards/TeamsScoreBoardController.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/match/GameControllerBase.h"
#include "game/match/MatchMemory.h"
#include "game/match/modes/GameControllerCTF.h"
#include "game/match/modes/MatchMode.h"
#include "game/match/modes/objects/VictorySight.h"
#include "game/match/results/DefeatAdvice.h"
#include "game/match/results/EndButtons.h"
#include "game/match/results/MatchPayment.h"
#include "game/match/results/MatchUploads.h"
#include "game/match/results/PlayedLevel.h"
#include "game/match/results/RewardQueue.h"
#include "game/match/results/RewardsPanelController.h"
#include "game/match/results/SinglePlayerScorePanel.h"
#include "game/match/results/WallInView.h"
#include "game/player/ZelvorPlayerController.h"

namespace {

/// Nobody of a team that has lost is in the room any more.
bool HaveRivalsLeft() {
    // Both must hold: the match memory has noted that the rivals left, and no row in the room
    // belongs to another team. One rival who stayed is enough to make this false.
    const GameControllerBase& hub = *GameControllerBase::instance;
    return hub.object.Get<MatchMemory>()->WhenRivalsLeft(hub.WinnerTeam) &&
           std::ranges::none_of(PlayerRowData::OfRoom(),
                                [&](const PlayerRowData& row) { return row.teamID != hub.WinnerTeam; });
}

}  // namespace

void MultiplayerScoreBoardController::Describe(ClassOf<MultiplayerScoreBoardController>& it) {
    using Board = MultiplayerScoreBoardController;
    // It shows what has been paid, to players who stand again.
    it.RunsAfter<MatchPayment>();
    it.RunsAfter<ZelvorPlayerController>();
    it.Field("InternalCanvas", &Board::InternalCanvas);
    it.Field("WinSound", &Board::WinSound);
    it.Field("DefeatSound", &Board::DefeatSound);
    it.Field("rewardsPanel", &Board::rewardsPanel);
    it.Field("singlePlayerPanel", &Board::singlePlayerPanel);
    it.Field("multiPlayerPanel", &Board::multiPlayerPanel);
    it.Field("teamsScoreboardPanel", &Board::teamsScoreboardPanel);
    it.Field("coopRow", &Board::coopRow);
    it.Field("lblVictory", &Board::lblVictory);
    it.Field("defeatedWhy", &Board::defeatedWhy);
    it.Field("advice", &Board::advice);
    it.Field("levelName", &Board::levelName);
    it.Field("difficulty", &Board::difficulty);
    it.Field("duration", &Board::duration);
    it.Field("buttons", &Board::buttons);
}

void MultiplayerScoreBoardController::OnFirstFrame() {
    if (const Ref<GameControllerBase> hub = GameControllerBase::instance)
        hub->GameEnded.Add(*this, [this] { ShowScoreBoard(GameControllerBase::instance->LastGameWon); });
}

void MultiplayerScoreBoardController::ShowScoreBoard(bool hasWon) {
    if (std::exchange(hasEnded, true))
        return;
    gameWon = hasWon;
    // Settled now and not when the board opens, because the clock, the gates and the players in
    // the room may change during the wait. It needs gameWon, which is set just before.
    reason = Reason();
    CountDefeat(!gameWon);
    // Describe puts this class after MatchPayment, so the rewards are filled in by now. Read any
    // earlier, they would be zeros.
    rewards = object.Get<MatchPayment>()->Rewards();

    // A win sets the checkpoint back to 0, while a defeat leaves it as it is.
    if (gameWon)
        *GameControllerBase::checkpoint = 0;
    else if (ModeNow().isDefeatToldByBoard)
        return Delay(5, &MultiplayerScoreBoardController::ShowBoard);
    if (!GameControllerBase::instance->IsDrawn())
        (gameWon ? WinSound : DefeatSound)->Play();
    // All count until the end has reached them, and the word of that is on its way.
    constexpr float SecondsToHearAll = 0.5f;
    // The longer of the two waits counts. If the sight takes 2 seconds, friends wait 2 and not
    // 2.5; alone and with nothing to see, the board opens at once.
    if (const float wait = std::max(VictorySight::SecondsToSeeTheEnd(), IsSoloMatch() ? 0 : SecondsToHearAll);
        wait > 0)
        return Delay(wait, &MultiplayerScoreBoardController::ShowBoard);
    ShowBoard();
}

// Nothing is counted, paid or played here; the rewards are handed in by the caller. With isLate
// set, ShowBoard stops before the news and the report.
void MultiplayerScoreBoardController::ShowToLatecomer(bool hasWon, const MatchRewards& paid) {
    if (std::exchange(hasEnded, true))
        return;
    gameWon = hasWon;
    isLate = hasMissedEnd = true;
    reason = Reason();
    rewards = paid;
    ShowBoard();
}

void MultiplayerScoreBoardController::ShowToReturned(bool hasWon) {
    // Set before the call, since ShowScoreBoard asks for the reason at once and this flag changes
    // how the time left is worked out. Otherwise this is an ordinary end, with its report and
    // news.
    hasMissedEnd = true;
    ShowScoreBoard(hasWon);
}

void MultiplayerScoreBoardController::ShowBoard() {
    if (ModeNow().isDefeatToldByBoard && !gameWon)
        SoundManager::instance->PlayVoice("Defeat");
    SoundManager::instance->PlayOpenMenu();
    object.Get<WallInView>()->SetEnabled(true);
    InternalCanvas->SetActive(true);
    buttons->ShowButtons();

    // The name is needed before ShowResult, which puts it in the headline. If no row belongs to
    // the winning team, it stays empty and the general wording is used.
    if (ModeNow().IsFreeForAll())
        for (const PlayerRowData& row : PlayerRowData::Ranked())
            if (row.teamID == GameControllerBase::instance->WinnerTeam)
                winner = row.name;
    Contain(*this, "showing the results", [&] { ShowPanel(); });
    ShowResult();
    // Only the texts of the result are set again in the new language; the panel and its rows are
    // not built a second time.
    LocalizationManager::OnLanguageChanged->Add(*this, [this] { ShowResult(); });
    rewardsPanel->InitPanel(rewards);
    if (isLate)
        return;
    // The rewards wait in the queue until TellNews starts it 1.5 seconds later. A new record joins
    // the same queue whenever the service answers.
    object.Get<RewardQueue>()->Add(rewards);
    // Before the buttons, or who goes on at once would miss what is new.
    Delay(1.5f, &MultiplayerScoreBoardController::TellNews);
    object.Get<MatchUploads>()->ReportEnd(gameWon);
}

void MultiplayerScoreBoardController::TellNews() {
    object.Get<RewardQueue>()->Begin();
}

void MultiplayerScoreBoardController::ShowPanel() const {
    if (AppSettings::instance->IsPlayingInVersusMode()) {
        teamsScoreboardPanel->object.SetActive(true);
        teamsScoreboardPanel->SetWinnerTeam(GameControllerBase::instance->WinnerTeam);
    } else if (IsSoloMatch()) {
        singlePlayerPanel->object.SetActive(true);
        singlePlayerPanel->SetPlayerInfo();
    } else {
        multiPlayerPanel->SetActive(true);
        RowCopies<PlayerScoreRowController> rows;
        // The place goes up only for rows that are shown. If the second of three players is still
        // joining, the others get places 1 and 2.
        for (int place = 0; const PlayerRowData& row : PlayerRowData::Ranked())
            if (!row.isJoining)
                rows.Add(coopRow).SetPlayerParams(++place, row);
    }
}

// May run more than once, so it sets each value anew and adds nothing. The reason is kept as a key
// and translated here, which lets it follow a change of language.
void MultiplayerScoreBoardController::ShowResult() const {
    const AppSettings& settings = *AppSettings::instance;
    lblVictory->SetPlainText(Headline());
    const bool isDrawn = GameControllerBase::instance->IsDrawn();
    // A draw is tested first, here and for the icon, so that it looks like neither a win nor a
    // defeat whatever gameWon says.
    lblVictory->SetColour(isDrawn ? "text" : gameWon ? "own" : "danger");
    lblVictory->SetIcon(isDrawn ? "scoreboard" : gameWon ? "star" : "warning");
    defeatedWhy->object.SetActive(!reason.empty());
    defeatedWhy->SetText(LocalizationManager::GetText(reason));
    const bool isLostAlone = !gameWon && !settings.IsPlayingInVersusMode() && IsSoloMatch();
    const std::string omission = isLostAlone ? DefeatAdvice(reason) : "";
    advice->object.SetActive(!omission.empty());
    advice->SetText(omission);
    if (!omission.empty() || !winner.empty()) {
        // All the buttons need the room of the large sign.
        constexpr float TitleSize = 84;
        // Has to come after the icon was set above, or the sign would be back after each run.
        lblVictory->SetIcon("");
        lblVictory->SetSize(TitleSize);
    }

    levelName->SetPlainText(PlayedLevelTitle());
    difficulty->object.SetActive(!settings.IsPlayingInVersusMode());
    difficulty->SetText(LocalizationManager::GetText(std::string(NameOf(settings.difficulty))));
    duration->SetText(GameControllerBase::instance->GetGameDuration());
}

// The order decides: a draw comes before everything, then the wording for teams, then the winner's
// name in a free-for-all. What remains gets the general victory or defeat.
std::string MultiplayerScoreBoardController::Headline() const {
    const AppSettings& settings = *AppSettings::instance;
    if (GameControllerBase::instance->IsDrawn())
        return LocalizationManager::GetText("Draw");
    if (settings.IsPlayingInTeams())
        return LocalizationManager::GetText(gameWon ? "VICTORY!" : "DEFEATED");
    if (!winner.empty())
        return winner + LocalizationManager::GetText(" wins!");
    return LocalizationManager::GetText(gameWon ? "Victory !" : "Defeated !");
}

// Gives the key of the text that says why the match ended, or an empty one, which hides that line.
// The first case that fits wins, so a reason known to the mode itself goes before those worked out
// here.
std::string MultiplayerScoreBoardController::Reason() const {
    const GameControllerBase& hub = *GameControllerBase::instance;
    const AppSettings& settings = *AppSettings::instance;
    const ModeTraits& mode = ModeNow();
    if (const std::string why = MatchMode::played ? MatchMode::played->WhyItEnded() : ""; !why.empty())
        return why;
    if (settings.IsPlayingInVersusMode() && gameWon && HaveRivalsLeft())
        return "Team2Left";
    const Ref<GameControllerCTF> gates = hub.object.Get<GameControllerCTF>();
    // The mode is tested first, so the gate controller is touched only in modes that are played
    // for a gate. Either gate will do, and the result then tells whose it was.
    if (mode.isForRivalGate && (gates->HasGateFallen(0) || gates->HasGateFallen(1)))
        return hub.IsDrawn() ? "BothGatesFell" : gameWon ? "The rival gate has fallen" : "OwnGateFell";
    // A guest's clock is a little behind the master's, and who comes after the end knows only how long it
    // took.
    const WaveManager& director = *hub.waveManager;
    // With 10 minutes, a start of 5 seconds and a duration of 605, this gives 600 + 5 - 605 = 0,
    // so time was up. A duration of 300 leaves 305, and the search for a reason goes on.
    const float secondsLeft = hasMissedEnd
                                  ? director.totalDurationMins * 60 + SecondsOfStart() - hub.gameDuration
                                  : director.gameCountDown;
    if (settings.durationType == DurationType::FixedTime && secondsLeft <= 1)
        return "Time is up";
    // Versus matches end here, so what follows is about matches against the game alone. Who missed
    // the end gets no reason, and neither does a free-for-all.
    if (settings.IsPlayingInVersusMode())
        return hasMissedEnd || !settings.IsPlayingInTeams() ? ""
               : hub.IsDrawn()                              ? "BothDead"
               : gameWon                                    ? "Team2Dead"
                                                            : "Team1Dead";
    if (gameWon)
        return mode.victory;
    // Reached only after a defeat. An objective that is gone counts as destroyed, just like a dead
    // one, but only in modes that have a base.
    const Ref<ZelvorActor> objective = ZelvorActor::Of(hub.MainObjective);
    if (mode.hasBase && (!objective || objective->IsDead))
        return "Your base has been destroyed";
    // A negative respawn limit gives no reason. From 0 upwards the defeat is put down to deaths,
    // with one wording for a single player and another for a team.
    return hub.GetRespawnLimit(false) < 0 ? "" : IsSinglePlayerMode() ? "YouDead" : "TeamDead";
}
