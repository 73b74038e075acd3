#pragma once

#include "engine/objects/SceneObject.h"

class MuteButton;
class Text;
struct PlayerRowData;

/// A row of the board where players fight each other. This player's own stands out.
class PlayerScoreRowControllerV2 : public Component {
public:
    static void Describe(ClassOf<PlayerScoreRowControllerV2>& it);

    /// With the sign of the rank.
    Ref<Text> nickName;
    Ref<Text> kills, deaths, score;
    /// May be none.
    Ref<MuteButton> thisToggle;

    void SetPlayerParams(const PlayerRowData& row);
};
