#pragma once

#include "game/units/TalvecAISystem.h"

/// Takes a unit where it is to go while it doesn't fight, and sets the pace of its agent and the height of
/// its flight at all times. What chance decides, the owner draws and tells the others.
class UnitMovement : public Component {
public:
    static void Describe(ClassOf<UnitMovement>&) {}

    /// Off where a player is to look at it.
    bool makesWay = true;

    bool IsMoving() const;
    /// Its agent has no way left to go.
    bool HasArrived() const;
    /// It knows of a base to head for.
    bool HasBase() const;

    /// For a goal that may move: the way is sought anew only when it has.
    void HeadFor(Vector3 goal);
    /// For one that has to get at that edge: while others stand in its way it steps around them, and says so.
    bool MakesDetour(Vector3 edge);
    /// Before the eyes of a player on its side it runs out of his way, and says so until it is done.
    bool MakesWay();
    /// Large ones that shoot at a person back away from him, and say so while they are too near: he has to
    /// see what it is, and to hit it.
    bool GivesRoom();
    /// On every peer, to the ground nearest to the point.
    void SendToGround(Vector3 point);
    /// Back to what it was about before a fight.
    void Return();
    /// It has done something, so it isn't stuck.
    void RefreshStanding();

    // One frame, for `TalvecAISystem`.
    void CheckStanding();
    void Roam();
    void Drive();

private:
    void OnCreated() override;

    void Follow();
    /// By a player who looks over it, as of a moment ago.
    bool IsPostTaken(Vector3 post);
    void LookOut(Vector3 leader);
    void Wander();
    void Patrol();
    void Travel();
    bool IsMakingWay() const { return wayLeft > 0; }
    /// Whether it has stood at its goal for long enough.
    bool HasRested();
    /// Others have kept it from the last steps to its goal for so long that it may as well stop.
    bool IsJammed() const { return jammedSeconds > 1; }
    void StayBecause(const std::string& what);
    void Fly();
    /// The crowd behind a biter would push it into the turret that it bites.
    void StandClear();
    /// One that bites a player backs away when he walks into it, as far as it still reaches him.
    void KeepFromEyes();
    /// Flyers and large aliens would come through the windscreen of a tank that drives at them.
    void KeepFromCabins();
    /// Large aliens overhang their agents: they keep out of buildings, and out of the eyes of players.
    void KeepBodyClear();

    Ref<TalvecAISystem> unit;
    /// What it last asked its agent for, and what that made of it.
    Vector3 askedGoal, givenGoal;
    float restSeconds = -1;
    int waypointStep = 1;
    float jammedSeconds = 0;
    float blockedSeconds = 0, detourSeconds = 0;
    /// Until it looks again whether it is in the way, and how long it may take to step out of it.
    float untilLook = 0, wayLeft = 0;
    int timesInTheWay = 0;
    float keptDistance = 0;
    /// How much further than it should it stays from whom it follows, since others stand there.
    float crowdRadius = 0;

    Vector3 askedPost;
    double nextAskAtPost = 0;
    bool isPostTaken = false;

    /// For so long it has been on its way beside a parked vehicle.
    float secondsHeld = 0;

    /// How long it has stayed near that place, and done nothing.
    float standingSeconds = 0;
    Vector3 lastLeft;
};
