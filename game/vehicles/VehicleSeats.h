#pragma once

#include "engine/objects/Event.h"
#include "engine/objects/SceneObject.h"
#include "game/vehicles/RigCarrier.h"

class Drawn;
class GunHandles;
class TeleportSnapPoint;
class ZelvorActor;
class ZelvorCharacter;

/// The seats of a vehicle or a mech, beside its actor. A player who has teleported onto the boarding point
/// asks for one, and the owner grants it: the driver's first, with which goes the view.
///
/// Riders can't be hurt, and die with what they ride. They are moved along and never hung on it, so that they
/// keep their size, are found at their own root, and outlast it.
class VehicleSeats : public Component {
public:
    static void Describe(ClassOf<VehicleSeats>& it);

    struct VehicleSeat {
        /// The floor below the rider's head.
        Ref<SceneObject> seatPosition;
        /// Its rider sees `vehicleCabin`.
        bool isInCabin = true;
        /// The others don't see its rider.
        bool hidePlayer = false;

        Ref<ZelvorCharacter> seatedActor;
        /// Stays set when the rider's character is gone, until that has been noticed.
        bool isTaken = false;

        static void Describe(ClassOf<VehicleSeat>& it);
    };

    // ---- Set by the template

    VehicleSeat driverSeat;
    std::vector<VehicleSeat> passengersSeat;
    bool rideable = true;
    /// The driver's seat is never given out.
    bool onlyPassangers = false;
    Ref<TeleportSnapPoint> teleportPoint;
    /// Where one is put who gets off without a teleport.
    Ref<SceneObject> exit;
    // Each may be none.
    Ref<SceneObject> vehicleCabin;
    /// Whoever sees the cabin doesn't see this: it leans and turns apart from that, and would cut through it.
    Ref<Drawn> hull;
    Ref<GunHandles> handles;

    /// On every peer: a driver has come, or is gone.
    Event<> DriverChanged;
    /// This player has taken a passenger's seat.
    Event<> keltarBoarded;

    /// May be none.
    Ref<ZelvorCharacter> Driver() const { return driverSeat.seatedActor; }
    bool IsDrivenHere() const;
    /// The rig has arrived here, and has not left.
    bool IsRigAboard() const;
    bool VehicleHasEmptySeats() const;
    /// It can be driven, and nobody is aboard. Aliens leave such a one alone, so that it is there when it is
    /// needed.
    bool IsDeserted() const;
    void SetRideable(bool is);

    // For the rig, with the view of its character.
    void RideVehicle(int playerId);
    void GetOffVehicle(int playerId);

private:
    void OnCreated() override;
    void OnFirstFrame() override { SetTeleportState(); }
    void OnFrame() override;
    void OnLateFrame() override;
    void OnDisabled() override;

    std::vector<VehicleSeat*> AllSeats();
    VehicleSeat* SeatOf(Ref<ZelvorCharacter> rider);
    void SetTeleportState();
    void DropVehicle();
    /// This player, out of what is no more.
    void PutRiderDown();
    /// Who aims at the cabin's floor arrives on the ground below it, within the hull.
    bool HasLandedInside() const;
    /// Ground on which one can stand: near the exit, else on the other side, else where the vehicle is. In
    /// the air it is the exit.
    Vector3 WayOut() const;

    // The owner.
    void GrantSeats();
    void TellSeats(const Receivers& to);

    // On every peer.
    void RideVehicleNetworked(int viewId);
    void SetDriverSeatStateNetworked(int viewId);
    void SetPassengerSeatStateNetworked(int viewId, int seatIndex);
    void GetOffVehicleNetworked(int viewId);
    void Seat(VehicleSeat& seat, Ref<ZelvorCharacter> rider);
    void Free(VehicleSeat& seat);
    void ShowInside(const VehicleSeat* seat) const;

    Ref<ZelvorActor> actor;
    /// Who has asked for a seat. Every peer keeps them, since the view may pass on before all are served.
    std::vector<Ref<ZelvorCharacter>> waiting;
    RigCarrier carrier;
};
