#pragma once

#include <string>

#include "engine/objects/SceneObject.h"

class Text;

/// A row of a leaderboard; that of this player stands out.
class LeaderBoardRowController : public Component {
public:
    static void Describe(ClassOf<LeaderBoardRowController>& it);

    Ref<Text> ranking, nickName, score;

    /// The best has place 1.
    void SetPlayerParams(int playerRanking, const std::string& playerName, int playerScore);
};
