#pragma once

#include "engine/objects/SceneObject.h"

class Text;
struct PlayerRowData;

/// A row of the ranking after a match among friends: a `PlayerScoreController` with a place. The rows come
/// one after the other, each with the sound on its object.
class PlayerScoreRowController : public Component {
public:
    static void Describe(ClassOf<PlayerScoreRowController>& it);

    Ref<Text> ranking;

    /// The best has place 1.
    void SetPlayerParams(int playerRanking, const PlayerRowData& row);

private:
    void Reveal();
};
