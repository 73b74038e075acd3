#pragma once

#include <optional>
#include <set>
#include <string>

#include "engine/objects/SceneObject.h"
#include "engine/time/Routine.h"

class LeaderBoardUIController;
class NameNeeded;

/// Tells the web service how a match went. Nothing waits for it, and it goes on when the level is left. All is
/// told again while the service doesn't answer, and what it refuses comes to the player by `Refusals`.
class MatchUploads : public Component {
public:
    static void Describe(ClassOf<MatchUploads>& it);

    /// Shows how the level's board stands once the score is there.
    Ref<LeaderBoardUIController> leaderBoardPanel;
    /// For who has no name yet: the score follows once there is one.
    Ref<NameNeeded> nameNeeded;

    /// The report, and the score of a match that was played alone. A new best comes to the `RewardQueue`
    /// beside it.
    void ReportEnd(bool hasWon);
    /// With a cause, the match has ended for this player because the connection did. What it returns is done
    /// once the service has the report. `influence` was paid for the match, and goes back if it is refused.
    static RoutineHandle SaveLogToCloud(bool hasWon, const std::string& disconnectedCause = "",
                                        int influence = 0);
    static void SendRating(const std::string& mapId, int stars);

private:
    void OnFirstFrame() override;
    void SaveHighScore(const std::string& board);
    /// The war moves with the report, and its new state is shown beside what the match has brought.
    Routine HearOfWar(RoutineHandle report);

    /// Nobody else was in the match when it ended; none before that. What counts is how it was played, and
    /// somebody may enter before the board is there.
    std::optional<bool> wasAlone;
    /// Friends whose report has arrived. Each is believed once in a match.
    std::set<int> heardOf;
};
