/*
 * Places the player's rig, walks it, and answers the questions that the ways of travelling share.
 * The head may be anywhere in the tracked room, so moves are worked out from the point below it
 * and the rig is shifted by the difference. `Walk` brings the agent to the feet, lets it try the
 * way, and falls back on stepping over a notch or on walking beside the baked ground; a stride
 * that succeeds ends in `MoveFeet`. `StandFacing` records the head's heading in `ahead`, which
 * `StandFacingAhead` reads before it is overwritten.
 */
#include "game/player/movement/RigTravel.h"

#include <algorithm>

#include "engine/PerGame.h"
#include "engine/network/Network.h"
#include "engine/network/NetworkView.h"
#include "engine/objects/Create.h"
#include "engine/paths/Agent.h"
#include "engine/paths/Paths.h"
#include "engine/physics/Physics.h"
#include "game/command_ui/hud/PlayerHUDController.h"
#include "game/foundation/platform/PlayerGear.h"
#include "game/foundation/travel/LoadingCompositorManager.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/interaction/VRInteractor.h"
#include "game/match/GameControllerBase.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/movement/ArcTeleporter.h"
#include "game/player/movement/TunnelVisionController.h"
#include "game/weapons/ammunition/VisualAmmo.h"
#include "game/weapons/guns/VRGunHandler.h"

namespace {

/// As seen from the rig, of which a player has one: where the head looked when it was last stood somewhere.
PerGame<Quaternion> ahead;

/// So far a stride was to lead. What rises more than a slope would is a step.
void MoveFeet(ZelvorPlayerController& rig, Vector3 feet, Vector3 to, float stride) {
    constexpr float SteepestSlope = 0.7f;
    const float rise = to.y - feet.y, slope = stride * SteepestSlope;
    // Shifts by the difference and doesn't set `to` itself, since the rig's origin is seldom below
    // the head.
    rig.transform.SetPosition(rig.transform.Position() + to - feet);
    // Passes on just the part that a slope can't explain. With a stride of 0.1 the slope accounts
    // for 0.07, so a rise of 0.3 is felt as 0.23, a drop of 0.3 as -0.23, and a rise of 0.05 as 0.
    rig.FeelStep(rise - std::clamp(rise, -slope, slope));
}

/// A flight can end beside the baked ground. Without this, only another one would lead back.
bool WalkBesideWays(ZelvorPlayerController& rig, Vector3 feet, Vector3 way) {
    // In metres.
    constexpr float FarthestAside = 40, HighestStep = 0.5f, DeepestStep = 1.5f, Toes = 0.3f;
    constexpr float SteepestRise = 0.7f;
    // Keeps the walk within 40 m of baked ground, so that nobody strays over the whole landscape.
    if (!Paths::instance->NearestPoint(feet, FarthestAside))
        return false;
    const Vector3 knee = feet + Vector3::Up * HighestStep;
    const LayerMask walls = LayersNamed({"Ground", "NotWalkable", "Minerals", "Ignore Raycast"});
    // Starts at knee height and looks 2 m down. For a level way it thus finds ground from 0.5 m
    // above the feet to 1.5 m below them.
    const auto ground = physics->Ray(knee + way, -Vector3::Up, HighestStep + DeepestStep,
                                     LayersNamed({"Ground"}), Triggers::Skip);
    // A normal with a `y` below 0.7 leans more than about 45 degrees. That bars the way up but not
    // the way down. The second ray reaches 0.3 m past the stride, so that the player stops short
    // of a wall and not in it.
    if (!ground || (ground->point.y > feet.y && ground->normal.y < SteepestRise) ||
        physics->Ray(knee, way.Normalized(), way.Length() + Toes, walls, Triggers::Skip))
        return false;
    MoveFeet(rig, feet, ground->point, way.Length());
    return true;
}

/// The baked ground has notches between stones, in which one would stick fast. What is no wider than a step,
/// and holds nothing solid, is stepped over, straight ahead or a little aside.
std::optional<Vector3> GroundBeyondNotch(Vector3 feet, Vector3 way) {
    // In metres.
    constexpr float Exact = 0.15f, HighestStep = 0.5f, Shin = 0.4f, Chest = 1.2f;
    // Looks a little past the end of the step, so that the landing isn't right against something
    // solid.
    const auto isBarred = [&](Vector3 step, float height) {
        return bool(physics->Ray(feet + Vector3::Up * height, step.Normalized(), step.Length() + Exact,
                                 LayersForRays, Triggers::Skip));
    };
    // The first fit wins, so the order is the preference: straight ahead before aside, and in each
    // direction the shorter step before the longer.
    for (const float turn : {0, 30, -30, 60, -60})
        for (const float length : {0.5f, 0.75f}) {
            // The way gives the direction alone. One frame's stride would be too short to cross
            // anything.
            const Vector3 step = Quaternion::Euler(0, turn, 0) * way.Flat().Normalized() * length;
            const std::optional<Vector3> ground = Paths::instance->NearestPoint(feet + step, HighestStep);
            // The nearest ground may be the rim that the player already stands on. A point 0.3 m
            // short of the step's end is within reach of the search but is refused here, as it
            // doesn't lie beyond the notch.
            if (ground && (*ground - feet - step).Flat().Length() < Exact && !isBarred(step, Shin) &&
                !isBarred(step, Chest))
                return ground;
        }
    return std::nullopt;
}

}  // namespace

namespace RigTravel {

// The height comes from the rig and not from the head, so crouching doesn't alter the result.
Vector3 Feet(const ZelvorPlayerController& rig) {
    return rig.centerEyeAnchor->transform.Position().Flat() + Vector3::Up * rig.transform.Position().y;
}

// Afterwards `Feet` gives `point`. The agent has to follow, or it would stay behind at the old
// place.
void StandAt(ZelvorPlayerController& rig, Vector3 point) {
    rig.transform.SetPosition(rig.transform.Position() + point - Feet(rig));
    if (const Ref<Agent> agent = rig.object.Get<Agent>()) {
        agent->SetEnabled(true);
        agent->Warp(point);
    }
}

Quaternion Heading(const ZelvorPlayerController& rig) {
    const Quaternion head = rig.transform.Rotation().Inverse() * rig.centerEyeAnchor->transform.Rotation();
    // Built from the head's right axis, which stays level when the player nods. The forward axis
    // would have no level part when they look straight up or down.
    return Quaternion::Look(Cross(head.Right(), Vector3::Up));
}

void StandFacing(ZelvorPlayerController& rig, Vector3 point, Quaternion heading) {
    Transform& floor = rig.transform;
    *ahead = Heading(rig);
    // Turns the rig by what the head doesn't contribute itself: for a heading of 90 degrees and a
    // head turned 30 in the room, the rig gets 60.
    floor.SetRotation((heading * ahead->Inverse()).Normalized());
    const Vector3 feet = floor.PointToLocal(rig.centerEyeAnchor->transform.Position()).Flat();
    // Has to come after the turn, which swings the head about the rig's origin and so moves the
    // feet.
    floor.SetPosition(floor.Position() + point - floor.PointToWorld(feet));
}

// If the head has since turned 40 degrees in the room and the controls have turned the rig by 90,
// the rig goes back to 50 and the view is at 90 again.
void StandFacingAhead(ZelvorPlayerController& rig, Vector3 point) {
    StandFacing(rig, point, rig.transform.Rotation() * *ahead);
}

bool Walk(ZelvorPlayerController& rig, Vector3 way) {
    const Ref<Agent> agent = rig.object.Get<Agent>();
    if (!agent)
        return false;
    const Vector3 feet = Feet(rig);
    // The player also moves by walking about the room, of which the agent knows nothing until it
    // is told here.
    agent->SetPosition(feet);
    if (!agent->IsOnGround())
        return WalkBesideWays(rig, feet, way);
    agent->Move(way);
    constexpr float StuckShare = 0.05f;
    // Less than a twentieth of the way counts as stuck; sliding along an edge usually gets
    // further. A way of zero is never stuck, as no distance is below zero.
    if (Distance(agent->Position(), feet) < way.Length() * StuckShare) {
        const std::optional<Vector3> beyond = GroundBeyondNotch(feet, way);
        if (!beyond)
            return false;
        // The agent must be across before its position is read below.
        agent->Warp(*beyond);
    }
    MoveFeet(rig, feet, agent->Position(), way.Length());
    return true;
}

bool IsBehindLoadingScreen() {
    const Ref<LoadingCompositorManager> screen = LoadingCompositorManager::instance;
    return screen && screen->IsVisible();
}

Vector3 WayToBody(const ZelvorPlayerController& rig) {
    return rig.LocalAvatar ? (rig.LocalAvatar->transform.Position() - Feet(rig)).Flat() : Vector3::Zero;
}

// Without a game controller the limit is 200.
float TacticalViewLimit() {
    return GameControllerBase::instance ? GameControllerBase::instance->tacticalViewMaxDistance : 200;
}

Ref<ArcTeleporter> TeleporterOf(const ZelvorPlayerController& rig) {
    const Ref<ArcTeleporter> right = rig.rightHandAnchor->Get<ArcTeleporter>();
    return right ? right : rig.leftHandAnchor->Get<ArcTeleporter>();
}

bool Teleports() {
    return playerGear->Uses(&AppSettings::locomotionType) == AppSettings::LocomotionType::Teleport;
}

bool StartsSoftly() {
    return playerGear->Uses(&AppSettings::softStart);
}

void NarrowView(const ZelvorPlayerController& rig, bool on) {
    const Ref<TunnelVisionController> tunnel = rig.trackingSpaceRoot->GetBelow<TunnelVisionController>();
    // Switching on needs no setting, but switching off is skipped for players who always want the
    // tunnel, or it would take theirs away.
    if (tunnel && on)
        tunnel->ActivateTunnel();
    else if (tunnel && !playerGear->Uses(&AppSettings::TunnelVision))
        tunnel->DisableTunnel();
}

bool WorkMagazines(const ZelvorPlayerController& rig) {
    bool hasAny = false;
    for (const Ref<VRInteractor>& hand : {rig.RightHand, rig.LeftHand}) {
        const Ref<VisualAmmo> ammo = hand->heldItem ? hand->heldItem->object.GetBelow<VisualAmmo>() : nullptr;
        if (!ammo || !ammo->manualAllowed)
            continue;
        hasAny = true;
        // The slide goes first, since ejecting would throw out the fresh magazine. It counts on a
        // gun handler on the same object as the ammo.
        if (const Ref<VRGunHandler> gun = ammo->object.Get<VRGunHandler>(); gun->CanReleaseSlide())
            gun->SlideRelease(hand);
        else
            ammo->EjectMagazine();
    }
    return hasAny;
}

bool CarriesPayload(const ZelvorPlayerController& rig) {
    const auto holdsIt = [](const VRInteractor& hand) {
        return hand.heldItem && hand.heldItem->itemId == "Payload";
    };
    return holdsIt(*rig.LeftHand) || holdsIt(*rig.RightHand);
}

void ShowEffect(const SceneObject& effect, Vector3 place, Quaternion rotation) {
    // A template with a view is created by its name through the network, any other one just here.
    if (effect.Get<NetworkView>())
        network->Create(effect.Name(), place, rotation);
    else
        Create(effect, {.position = place, .rotation = rotation});
}

void TellPlayer(const ZelvorPlayerController& rig, const std::string& text) {
    if (const Ref<PlayerHUDController> hud = rig.object.GetBelow<PlayerHUDController>())
        hud->ShowJetPackTrajectory(text);
}

}  // namespace RigTravel
