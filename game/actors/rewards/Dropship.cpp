/*
 * Flies a ship level and straight over a point and lets go of a crate or a bomb shortly before it.
 * `Send` creates the ship with its point and cargo, each peer reads these in `OnNetworkCreated`,
 * and `OnFrame` then moves each peer's own copy. Only the owner measures the distance, decides on
 * the drop and destroys the ship; remote calls tell the others.
 */
#include "game/actors/rewards/Dropship.h"

#include "engine/network/Network.h"
#include "engine/objects/Create.h"
#include "game/actors/AskMatch.h"
#include "game/actors/turrets/HomingMissile.h"

namespace {

struct FlightPlan {
    /// Metres a second.
    float speed;
    /// How far before its point it lets go.
    float lead;
};
// A crate leaves 30 metres ahead, a sixth of a second at 180 metres a second; a bomb leaves 180
// metres ahead, 0.8 seconds at 225.
constexpr FlightPlan CrateFlight{180, 30}, BombFlight{225, 180};
constexpr float GoneBeyond = 500;
constexpr int BombDamage = 500;

}  // namespace

void Dropship::Describe(ClassOf<Dropship>& it) {
    it.Inherits<ZelvorActor>();
    it.Field("parachute", &Dropship::parachute);
    it.Field("physicalBullet", &Dropship::physicalBullet);
    it.Field("shootOrigin", &Dropship::shootOrigin);
    it.Remote("CloseDropShipDoor", &Dropship::CloseDropShipDoor, From::Master);
    it.Remote("DropShipDropBomb", &Dropship::DropShipDropBomb, From::Master);
    it.Remote("NetworkShipAt", &Dropship::NetworkShipAt, From::Owner);
}

void Dropship::Send(const SceneObject& original, Vector3 from, Vector3 point, bool bombs) {
    // Flattening the direction keeps the nose level, so the ship holds its starting height even if
    // the point lies far below.
    network->Create(original.Name(), from, Quaternion::Look((point - from).Flat()), OwnedBy::Room,
                    {point, bombs});
}

void Dropship::OnNetworkCreated(const ValueList& data) {
    const Vector3* point = data.size() == 2 ? std::get_if<Vector3>(&data[0]) : nullptr;
    const bool* bombs = point ? std::get_if<bool>(&data[1]) : nullptr;
    // A refused order leaves `mainSpeed` at 0, and the ship stays where it is.
    if (!bombs || !point->IsFinite() || ownerId != 0)
        return;
    goingToDropBombs = *bombs;
    missileTarget = *point;
    destination = {point->x, transform.Position().y, point->z};
    mainSpeed = (goingToDropBombs ? BombFlight : CrateFlight).speed;
    if (!goingToDropBombs)
        AskMatch::AnnounceDropship();
}

void Dropship::OnFrame() {
    transform.SetPosition(transform.Position() + transform.Forward() * (mainSpeed * FrameTime()));
    if (mainSpeed == 0 || !IsMine())
        return;
    // Positive before the point and negative past it: a bomber drops once this is under 180, and
    // is destroyed once it is under -500.
    const float ahead = Dot(destination - transform.Position(), transform.Forward());
    if (!rewardDroped && ahead < (goingToDropBombs ? BombFlight : CrateFlight).lead)
        Drop();
    if (ahead < -GoneBeyond)
        network->Destroy(object);
}

void Dropship::Drop() {
    if (goingToDropBombs) {
        Call(To::All, &Dropship::DropShipDropBomb, BombDamage);
        return;
    }
    // From where it was due, however far this frame has carried the ship.
    network->Create(parachute->Name(), destination - transform.Forward() * CrateFlight.lead,
                    transform.Rotation(), OwnedBy::Room);
    Call(To::All, &Dropship::CloseDropShipDoor);
}

void Dropship::DropShipDropBomb(int damage) {
    // The flag is set even without a bomb template, and a repeated call makes no second bomb.
    if (std::exchange(rewardDroped, true) || !physicalBullet)
        return;
    const Vector3 from = shootOrigin->transform.Position();
    const Ref<HomingMissile> bomb =
        Create(*physicalBullet, {.position = from, .rotation = Quaternion::Look(missileTarget - from)})
            ->Get<HomingMissile>();
    bomb->launcher = *this;
    // Each peer flies a bomb of its own, but only the owner's does damage; otherwise one bomb
    // would count once for each peer.
    bomb->damage = IsMine() ? damage : 0;
}

void Dropship::TellNewcomer(int player) {
    // The creation data hold neither how far the ship has come nor whether it has dropped.
    Call(Receivers::Player(player), &Dropship::NetworkShipAt, transform.Position(), rewardDroped);
}

void Dropship::NetworkShipAt(Vector3 place, bool hasDropped) {
    if (place.IsFinite())
        transform.SetPosition(place);
    rewardDroped = hasDropped;
}
