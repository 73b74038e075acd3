/*
 * On the death of a character that this player doesn't steer, each shown weapon in its two grips
 * gets a `Fall`: its place in the hand, where it was in the world, and where it will lie. From
 * then on `OnLateFrame` sets the weapon's world place in each frame, though it remains a child of
 * its grip. A respawn puts it back by its place in the hand and empties the list; a weapon that is
 * gone or has changed its parent leaves the list sooner.
 */
#include "game/player/avatar/FallenWeapons.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/animation/TrackedBody.h"
#include "engine/maths/Numbers.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/player/avatar/AvatarModel.h"
#include "game/player/avatar/VisualStatus.h"
#include "game/weapons/carrying/WeaponNetManager.h"

namespace {

/// On its side, as it was turned, with its middle so far above the ground.
BonePlace Lying(const BonePlace& from, const Ground::Footing& ground) {
    constexpr float HalfWidth = 0.035f;
    // Takes away the share along the normal, so that what is left lies in the plane of the ground.
    // The normal has to be of length one for that.
    const auto along = [&](Vector3 way) { return way - ground.normal * Dot(way, ground.normal); };
    const Vector3 barrel = along(from.rotation * Vector3::Forward);
    // The roll it had decides on which flank it will lie.
    const float side = Dot(from.rotation * Vector3::Right, ground.normal) < 0 ? -1 : 1;
    // One that points straight down has no way to go by.
    const Vector3 forward =
        (barrel.Length() > 0.1f ? barrel : along(from.rotation * Vector3::Up)).Normalized();
    return {ground.point + ground.normal * HalfWidth,
            Quaternion::Look(forward, Cross(forward, ground.normal * side))};
}

}  // namespace

void FallenWeapons::Describe(ClassOf<FallenWeapons>& it) {
    it.Field("leftGrip", &FallenWeapons::leftGrip);
    it.Field("rightGrip", &FallenWeapons::rightGrip);
}

void FallenWeapons::OnCreated() {
    ZelvorCharacter& character = *object.Get<ZelvorCharacter>();
    character.DeathEvent.Add(*this, &FallenWeapons::DropAll);
    character.RespawnEvent.Add(*this, &FallenWeapons::TakeUp);
}

void FallenWeapons::DropAll() {
    // One's own stay in the hands of the ghost that one is.
    if (object.Get<ZelvorCharacter>()->myPlayerController)
        return;
    // A weapon that already falls is passed over. `OnLateFrame` calls this in each frame while the
    // character is dead, and would otherwise start the fall anew each time.
    for (const Ref<SceneObject>& grip : {leftGrip, rightGrip})
        for (const Ref<SceneObject>& thing : grip->Children())
            if (const Ref<WeaponNetManager> weapon = thing->Get<WeaponNetManager>();
                weapon && std::ranges::find(falls, weapon, &Fall::weapon) == falls.end())
                Drop(*weapon);
}

void FallenWeapons::Drop(WeaponNetManager& weapon) {
    constexpr float Deepest = 20;
    const Ref<SceneObject> body = object.Get<VisualStatus>()->avatar;
    const Transform& place = weapon.transform;
    // Without a body, for a hidden weapon, or with no ground within 20 m, there is no fall. The
    // weapon stays in the hand, and is tried again in the next frame.
    const auto ground = body && weapon.IsShown()
                            ? body->Get<AvatarModel>()->ik->ground->Below(place.Position(), Deepest)
                            : std::nullopt;
    if (!ground)
        return;
    const BonePlace from{place.Position(), place.Rotation()};
    // The place in the hand has to be read before the weapon is first moved in the world, as
    // `TakeUp` returns it there.
    falls.push_back({weapon,
                     weapon.object.Parent(),
                     {place.LocalPosition(), place.LocalRotation()},
                     from,
                     Lying(from, *ground)});
    weapon.LieWithBody(true);
}

BonePlace FallenWeapons::Fall::Now() const {
    constexpr float Gravity = 9.81f;
    // At least 1 cm, since a weapon at or below its goal would lead to a division by zero or the
    // root of a negative number.
    const float height = std::max(from.position.y - to.position.y, 0.01f);
    // From height = g t² / 2: a drop of 1.1 m takes about 0.47 s. Way and turn go evenly with that
    // time, the height with its square, so after half of it only a quarter of the drop is done.
    const float share = Clamp01(seconds / std::sqrt(2 * height / Gravity));
    BonePlace now = Blend(from, to, share);
    now.position.y = Blend(from.position.y, to.position.y, share * share);
    return now;
}

// The hands go on moving, since their player does.
void FallenWeapons::OnLateFrame() {
    // Comes before `DropAll`, so that a weapon that went from one hand to the other is recorded
    // anew with its new grip.
    std::erase_if(falls, [](const Fall& fall) {
        const bool isAway = !fall.weapon || fall.weapon->object.Parent() != fall.grip;
        if (isAway && fall.weapon)
            fall.weapon->LieWithBody(false);
        return isAway;
    });
    // A newcomer hears of the death before the body is there, and what it holds.
    if (object.Get<ZelvorCharacter>()->IsDead)
        DropAll();
    for (Fall& fall : falls) {
        fall.seconds += FrameTime();
        const BonePlace now = fall.Now();
        fall.weapon->transform.SetPlace(now.position, now.rotation);
    }
}

void FallenWeapons::TakeUp() {
    for (const Fall& fall : std::exchange(falls, {})) {
        if (!fall.weapon)
            continue;
        // One that hangs elsewhere by now keeps its place there, but still has to be told that it
        // no longer lies.
        if (fall.weapon->object.Parent() == fall.grip)
            fall.weapon->transform.SetLocalPlace(fall.held.position, fall.held.rotation, Vector3::One);
        fall.weapon->LieWithBody(false);
    }
}
