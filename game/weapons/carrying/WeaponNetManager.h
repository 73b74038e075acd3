#pragma once

#include <vector>

#include "engine/objects/Event.h"
#include "engine/objects/SceneObject.h"
#include "engine/time/Routine.h"

class NetworkTransform;
class NetworkView;
class VRGunHandler;
class VRInteractableItem;
class VRInteractor;

/// On the root of a weapon: shows the other players in which hand it is, whether it is seen, and its shots.
/// Only the owner's word counts; a weapon of the room passes to whoever takes it first. One that lies about
/// rises and floats, so that it is found.
class WeaponNetManager : public Component {
public:
    static void Describe(ClassOf<WeaponNetManager>& it);

    // ---- Set by the template
    bool shouldFloat = true;
    /// The mark around it while it floats; without one it never does.
    Ref<SceneObject> floatingVis;
    /// Parts that stay hidden when it is shown.
    std::vector<Ref<SceneObject>> toInactivate;
    /// Its pitch in the hand of another player's avatar.
    float clientsXRotation = 0;

    /// It belongs to the loadout, and goes back to the body when it has floated for a while.
    bool initialInventory = false;
    bool isFloating = false;
    /// None for a weapon that is no gun.
    Ref<VRGunHandler> myGun;
    Ref<VRInteractableItem> item;
    /// On the other peers, before they see the first shots of a string: who carries it has to aim it.
    Event<> AboutToShoot;
    /// What its holder does with it, also on the other peers. Only at a flat screen it is loaded without
    /// hands that do so.
    enum class Use { None, Trigger, Loading };
    Use use = Use::None;
    /// On all peers: a beam comes out of it, so it has to be aimed.
    bool hasBeam = false;

    /// It has gone into a slot, which takes it out of the hand, or it has come into that hand.
    void SetWeaponStored(bool stored, Ref<VRInteractor> hand = nullptr);
    bool IsStored() const { return isStored; }
    /// On this peer alone. That of a giant stays hidden.
    void SetWeaponVisbilityNetwork(bool visible);
    bool IsShown() const { return isShown; }
    /// On this peer alone: it is seen beside its fallen holder, whatever is told until that ends.
    void LieWithBody(bool lies);
    /// For the others, as its owner. One that is stored stays hidden.
    void SetWeaponsVisibilityOnClients(bool visible);
    /// It has left the hands: the others follow its place from now on.
    void ActivateTransformView();
    /// A unit or a bot carries it from now on, on this peer; nobody can take it.
    void Mount(SceneObject& carrier);
    /// For all, by its owner; one of the room's by anybody.
    void DestroyWeapon();

    void WeaponDropped();
    Routine FloatWeapon();
    /// At once, rising to this place.
    void FloatTo(Vector3 place);
    /// Ends its floating.
    void WeaponPickedup();

private:
    void OnCreated() override;
    void OnFrame() override;

    void OnShoot();
    void StopShooting();
    void ShootRPC(bool hasBullet, float force);
    void StopShootingRPC() { timeLeftFiring = 0; }
    void ReplayString();
    Use UseNow() const;
    void SetUseNetworked(int told);

    bool IsUpForGrabs() const;
    void OnOwnerChanged();
    void ClaimWeaponNetworked();
    void DestroyWeaponNetworked();
    void SetWeaponParent(bool stored, int viewId, bool rightHand, bool changePhotonState);
    void RepositionWeaponFailSafe();
    void Stream(bool on) const;

    void SetFloatingVisNetworked(bool activate);
    void Float();

    Ref<NetworkView> photonView;
    bool isStored = false, isMounted = false;
    /// As it was told last.
    bool isShown = true;
    bool isLying = false;
    /// On the other peers: it belongs in the owner's hand, and in which.
    bool isInHand = false, isInRightHand = false;

    /// Seconds of an automatic's shots that may still be shown without further word.
    float timeLeftFiring = 0;
    float untilNextShot = 0;
    double lastToldShot = 0;

    Vector3 droppedPos;
    float timeFloating = 0;
};
