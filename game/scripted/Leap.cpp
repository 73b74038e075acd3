/*
 * Lets the scripted player teleport toward a place by the controls: it holds the control, steers
 * the arc, lets go and waits for the dash to end. `LandingToward` picks the spot and `AimArc`
 * raises or lowers the aim until the arc ends there. The control is let go whether or not the aim
 * was found, and the caller isn't told which.
 */
#include "game/scripted/Leap.h"

#include <algorithm>

#include "engine/paths/Paths.h"
#include "engine/physics/Physics.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/player/Controls.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/movement/ArcTeleporter.h"
#include "game/player/movement/RigTravel.h"
#include "game/scripted/ScriptedPlayer.h"

namespace {

Vector3 WayFromFeet(Vector3 point) {
    return (point - Senses::Feet()).Flat();
}

/// The farthest place on the way there that is in sight, and no farther than that.
Vector3 LandingToward(Vector3 place, float reach) {
    constexpr float Step = 0.5f, Ankles = 0.3f;
    // Follows the path in steps of half a metre and keeps the last point that is within reach and
    // visible just above the ground. When no step qualifies, the point straight toward the place
    // remains.
    const Vector3 eyes = Senses::Eyes().Position();
    Vector3 at = Senses::Feet(), landing = MoveToward(at, place, reach);
    for (const Vector3 corner : Paths::instance->Find(at, place).corners)
        while (Distance(at, corner) > 0.01f) {
            at = MoveToward(at, corner, Step);
            const Vector3 sight = at + Vector3::Up * Ankles - eyes;
            if (WayFromFeet(at).Length() < reach &&
                !physics->Ray(eyes, sight, sight.Length(), LayersNamed({"Ground"}), Triggers::Skip))
                landing = at;
        }
    return landing;
}

/// Points the arc until it ends near that place, over what is low enough; false when it can't.
Routine AimArc(ScriptedPlayer& player, Ref<ArcTeleporter> arc, Vector3 place, bool& isAimed) {
    constexpr float Patience = 0.8f, Chest = 1.2f, Precise = 0.15f, Unsteadiness = 0.05f, Farthest = 4;
    const Clock& clock = Game::Current()->clock;
    const Side side = Controls::For(Controls::Deed::Fly).hand;
    const float way = WayFromFeet(place).Length();
    float above = 0;
    for (const double end = clock.RealNow() + Patience; arc && !clock.HasReachedReal(end);
         co_await NextFrame()) {
        if (!player.PointToward(place + Vector3::Up * above, side, Senses::Toward::Ground))
            continue;
        const Vector3 met = arc->ArcHit.point;
        // Below a ceiling, higher is no farther.
        const bool isOverhead = met.y > Senses::Eyes().Position().y;
        // Falling short is positive and raises the aim. With 10 m to go and the arc ending at 8 m,
        // it is 2 short, more than the 0.65 m allowed, so the aim rises by 2 * 1.2 / 10 = 0.24 m.
        // An end above the eyes counts as 4 m too far and lowers it.
        const float isShort = isOverhead ? -Farthest : way - WayFromFeet(met).Length();
        isAimed = arc->canTeleport() && std::abs(isShort) < Precise + Unsteadiness * way;
        if (isAimed)
            co_return;
        above += std::clamp(isShort, -Farthest, Farthest) * Chest / std::max(way, 1.0f);
    }
}

}  // namespace

Routine LeapToward(ScriptedPlayer& player, Vector3 place) {
    // Of what the energy allows.
    constexpr float Share = 0.9f;
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    const Ref<ArcTeleporter> arc = rig ? RigTravel::TeleporterOf(*rig) : nullptr;
    if (!arc || rig->IsDead()) {
        co_await NextFrame();
        co_return;
    }
    const AppSettings& settings = *AppSettings::instance;
    const float reach = settings.teleportMaxDistance * settings.teleportEnergy * Share;
    const Controls::Control control = Controls::For(Controls::Deed::Fly);
    player.Hold(control);
    // The hold needs a frame to take effect before the arc is read.
    co_await NextFrame();
    bool isAimed = false;
    // Something may hide the ground farther off.
    for (const float part : {1.0f, 0.6f, 0.3f})
        if (!isAimed)
            co_await AimArc(player, arc, LandingToward(place, reach * part), isAimed);
    player.Hold(control, false);
    // The dash begins only after the release. Without this frame the wait below could find no dash
    // yet and end at once.
    co_await NextFrame();
    co_await Until([&] { return !arc || !arc->dashActive; });
    co_await NextFrame();
}
