#pragma once

#include <vector>

#include "game/weapons/parts/VRSecondHeld.h"

/// A gun's slide, pump or bolt. It rests where the template puts it; pulled all the way back by a hand, it
/// has the gun feed its chamber.
class VRGunSlide : public VRSecondHeld {
public:
    static void Describe(ClassOf<VRGunSlide>& it);

    /// From its rest.
    struct Stop {
        Vector3 shift, turn;

        static void Describe(ClassOf<Stop>& it);
    };
    /// Its way back, the last being the end: one for a slide, two for a bolt that is lifted first.
    std::vector<Stop> stops;
    /// Holding it also steadies the gun, as with a pump.
    bool useAsSecondHeld = false;
    /// It flies back and forth at every shot, in so many seconds.
    bool animateSlide = true;
    float slideAnimationTime = 0.08f;
    /// Seconds that it takes when the gun works it by itself.
    float rackTime = 0.25f;
    /// It runs home when it is let go; without a spring, only behind a cartridge.
    bool slideSpring = true;
    /// It stays back when the gun is empty; with the second flag, only behind a magazine.
    bool lockSlideBack = false, onlyLockSlideWithMag = false;

    /// No hand and no lock keeps it open.
    bool readyToFire() const;
    bool pulled() const { return isPulled; }
    bool IsRunningHome() const { return motion == Motion::Home; }
    /// How far it is from home: as a share of its way, and in metres.
    float Travel() const { return travel; }
    float Pull() const { return PlaceAt(travel).shift.Length(); }

    void Shoot(bool hasBullet);
    /// Back and forth, for the eye alone.
    void Rack();
    void Release();
    /// Stays at this share of its way, as if a hand had it there.
    void DrawTo(float share);

    bool Pickup(Ref<VRInteractor> hand) override;
    void Drop(bool addControllerVelocity, Ref<VRInteractor> hand = nullptr) override;

protected:
    void OnCreated() override;
    void Step() override;
    bool Steadies() const override { return useAsSecondHeld; }

private:
    enum class Motion { Rest, Back, Home };

    bool IsLocked() const;
    void FollowHand();
    void Swing(float seconds);
    Vector3 HandPlace() const;
    Stop StopAt(int index) const { return index == 0 ? Stop{} : stops.at(index - 1); }
    Stop PlaceAt(float share) const;
    void MoveTo(float share);

    Vector3 defaultPosition;
    Quaternion defaultRotation;
    /// From 0 at home to 1 at the end; each leg of the way has the same share.
    float travel = 0;
    bool isPulled = false;
    Motion motion = Motion::Rest;
    float swingTime = 1;
    /// The swing is only for the eye, and doesn't hold up a shot.
    bool isShowing = false;
    /// Where the hand would be with the slide at home.
    Vector3 handAtHome;
};
