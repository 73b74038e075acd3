#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"
#include "game/player/movement/FlyingBody.h"

class ArcTeleporter;
class ZelvorPlayerController;

/// Throws the rig along the arc when that is held where no teleport can go. Spread arms glide. It belongs on
/// the rig's object, whose `isJumping` tells whether it flies.
class JetPack : public Component {
public:
    static void Describe(ClassOf<JetPack>& it);

    // The speed of a launch, in metres a second: of the next one, and of the two kinds.
    float force = 15;
    float bigJumpForce = 15;
    float smallJumpForce = 9;
    /// What each metre between the hands takes off gravity.
    float liftForce = 5.5f;
    bool onlyLiftWhenFalling = true;
    /// How long the arc has to be held.
    float secondsToJump = 0.7f;
    /// Says what stands in the way of a launch.
    bool showTrajectoryBlocked = false;
    /// A landing beside the baked ground has failed; set in maps that players have built.
    bool checkNavmesh = false;
    /// The way that a lesson shows; who sets out toward about there flies just that. Zero without one.
    Vector3 shownWay;
    /// Shown to all where it lands.
    Ref<SceneObject> landingEffect;

    /// Launches along the arc, or tells why not.
    void Jump();
    /// Whether the arc's aim and the room around would allow that.
    bool CanJump() const;
    /// The key of why it doesn't fly along that arc at that speed. Null when it would.
    const char* WhyNotAlong(const ArcTeleporter& arc, float speed) const;
    /// Where a launch along that arc would take the feet, up to where one would stand; in flight, where that
    /// leads. Empty when it doesn't fly there.
    std::vector<Vector3> WayAlong(const ArcTeleporter& arc, float speed) const;
    /// A flight without a launch.
    void Fall();
    /// Drops over an edge that way. False when that would lead nowhere.
    bool StepOff(Vector3 way);
    /// Ends the flight where it is.
    void ForceLand();
    /// In flight, along the arc.
    void AddImpulse(float impulse);
    Vector3 Velocity() const { return flight.velocity; }

    /// The arc opens or closes. A flick of the stick is a small jump.
    void GetTeleport(bool teleportState);
    /// Once they are researched; so is a double press.
    void EnableSmallJump();

private:
    /// Where a flight has come to, and how it goes on.
    struct Flight {
        Vector3 feet, velocity;
        float time = 0;
        /// The way into the last wall that it met; zero without one.
        Vector3 wall;
        /// Where it last got on, and for how long it has been there.
        Vector3 lastPlace;
        float secondsHere = 0;
        bool hasLanded = false;

        /// It has been held up in one place for a while.
        bool GetsNowhere() const;
    };

    void OnCreated() override;
    void OnFirstFrame() override;
    void OnFrame() override;

    void ShouldFireJetPack();
    void Clicked();
    /// Rocks can hold players whom neither a jump nor a flight gets out. An attempt that is blocked, or the
    /// third from one place, brings them to nearby ground from which ways lead on, or to the start.
    bool FreeFromCrevice(bool isBlocked);
    void Refuse() const;
    /// In a headset one can lean into a wall. A flight from there would not meet it any more, and starts
    /// where the feet are before it.
    Vector3 BeforeWall() const;
    bool IsAimTooStraight(const ArcTeleporter& arc) const;
    /// The key of what stands in the way of a launch; null when nothing does.
    const char* ObstacleTo(const ArcTeleporter& arc) const;
    /// By its setting, the place or a lesson.
    bool IsOff() const;
    /// Along the arc, or the way that a lesson shows.
    Vector3 LaunchWay(const ArcTeleporter& arc) const;
    bool IsUnderWay() const;
    /// There is nowhere to land. Keys can walk, or fall, out of there; sticks are brought to where they walk.
    void EndBetweenRocks();

    /// How fast time passes in a flight: slowly at first, for who starts softly, along the same curve.
    float Ease() const;
    void Fly(float seconds);
    void Accelerate(Flight& flight, float seconds) const;
    /// Past walls and onto the ground. It moves nobody, and so can also foretell a flight.
    void Proceed(Flight& flight, float seconds) const;
    /// Whoever misses the rim of a wall by little is pulled over it. False without one.
    bool PullOver(Flight& flight, float seconds) const;
    Vector3 Lift(Vector3 velocity) const;
    bool IsLanding(const Hit& ground, float time) const;
    void Land(Vector3 point);

    const FlyingBody body{object};
    Ref<ZelvorPlayerController> rig;
    Flight flight;
    /// Where the step before has left the feet, by how much the last one is ahead of this frame, and where
    /// that frame shows them.
    Vector3 stepBefore, shown;
    float ahead = 0;
    /// How long the arc has been held.
    float counter = 0;
    /// Where the last attempt to launch was made, and how many there have been.
    Vector3 lastAttempt;
    int attempts = 0;

    bool smallJumpEnabled = false;
    /// The attempt is a flick, whose refusal makes no sound.
    bool smallJumping = false;
    /// What is left of the time for a second press, and for a flick.
    float clickTimer = 0, tapTimer = 0;
};
