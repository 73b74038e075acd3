#pragma once

#include <string>
#include <vector>

#include "engine/objects/SceneObject.h"

/// Short movements that the hand makes with the item beside it for a player at a flat screen, who has no arm
/// to swing. The weapon starts them, and whatever places the hand adds `Now` to its pose.
class HandMoves : public Component {
public:
    static void Describe(ClassOf<HandMoves>& it);

    /// Away from where the hand is usually held, as seen from there.
    struct Pose {
        /// Seconds into its move.
        float time = 0;
        Vector3 shift, turn;

        static void Describe(ClassOf<Pose>& it);
    };
    /// It sets out from `rest`, and is back there at its end.
    struct Move {
        std::string name;
        float seconds = 0.5f;
        std::vector<Pose> poses;
        /// Between these times it strikes what is under the crosshair.
        float strikesFrom = 0, strikesUntil = 0;

        static void Describe(ClassOf<Move>& it);
    };

    Pose rest;
    std::vector<Move> moves;

    /// False, and nothing happens, while another one plays.
    bool Play(const std::string& name);
    bool IsPlaying() const;
    bool IsStriking() const;
    Pose Now() const;

private:
    float Elapsed() const;

    Move playing{.seconds = 0};
    double began = 0;
};
