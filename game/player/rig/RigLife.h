#pragma once

#include "engine/time/Routine.h"
#include "game/player/rig/RigSelection.h"

/// What becomes of the rig when its character is hurt, dies and returns, and where it is put. A part of
/// `ZelvorPlayerController`.
class RigLife : public RigSelection {
public:
    /// From a death that will be followed by a respawn until a second after that.
    bool respawning = false;

    /// Alive again where it is, whatever respawns are left.
    void RevivePlayer();
    /// Stands there at once, or beside another player or a unit that does.
    void MovePlayerToPosition(Vector3 position);
    /// Stands exactly there, turned that way.
    void MovePlayerTo(const Transform& place);
    /// Out of the air to the ground below. Keys fall there; a headset gets there in the dark, at once. For
    /// who `isTurned` in this frame, it is dark from now on.
    void PutDown(bool isTurned = false);
    /// To be called in each frame of a fall that the player is only taken along by: a headset is dark for so
    /// long.
    void LookAway();

protected:
    void CharacterDamaged();
    void CharacterDied();
    /// Who has fallen out of the world dies at a starting place, where others can find the body.
    void CatchFallOutOfWorld();
    /// Puts the player before the menu of a map that has just been built.
    void OnWorldBuilt();
    /// Out of whoever has come to stand in the same place.
    void MovePlayerToPositionDelayed();

private:
    /// Turns the rig until the player looks that way.
    void Face(Quaternion heading);
    /// Of the feet. None for who flies, rides or looks down as a giant, and on a step.
    float HeightInTheAir() const;
    Routine Blink(bool isTurned);
    void TellOfDeath();
    /// False when it was the last that the match allows.
    bool CountDeath();
    void StayDead();
    Routine ReSpawn();
    void Awaken();
    void Welcome();
    void RespawnCompleted();

    RoutineHandle respawn, blink;
    bool looksAway = false;
};
