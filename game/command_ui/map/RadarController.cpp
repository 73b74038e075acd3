/*
 * Draws what surrounds the player as blips, turned so that ahead is up. OnFrame decides whether
 * the radar shows, and about twenty times a second Sweep builds the whole list anew from
 * Sightings, the guarded actors, the omens and the match's task, then hands it to blipsRoot with
 * the reach. Places come in as east and north in metres, and are shifted and turned around the
 * player before they are measured. The order of the list counts, as later blips may cover earlier
 * ones.
 */
#include "game/command_ui/map/RadarController.h"

#include <algorithm>
#include <optional>

#include "game/actors/ZelvorActor.h"
#include "game/command_ui/hud/Guarded.h"
#include "game/command_ui/hud/MainObjectiveAttackAlert.h"
#include "game/command_ui/map/Sightings.h"
#include "game/foundation/PlaceRules.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/match/GameControllerBase.h"
#include "game/match/modes/MatchMode.h"
#include "game/match/waves/WaveOmens.h"

void RadarController::Describe(ClassOf<RadarController>& it) {
    it.Field("blipsRoot", &RadarController::blipsRoot);
    it.Field("permanentHud", &RadarController::permanentHud);
    it.Field("detectionRadius", &RadarController::detectionRadius);
}

void RadarController::OnFrame() {
    constexpr double Interval = 0.05;
    const bool shows = GameControllerBase::instance && PlaceRules::Here().hasMatch &&
                       (!permanentHud || permanentHud->IsActive());
    blipsRoot->object.SetActive(shows);
    // While the radar is hidden nextSweep stays as it was, so once that time has passed the first
    // frame that shows it again sweeps at once.
    if (const Clock& clock = Game::Current()->clock; shows && clock.HasReachedReal(nextSweep)) {
        nextSweep = clock.RealNow() + Interval;
        Sweep();
    }
}

void RadarController::Sweep() {
    constexpr float ShareInsideRim = 0.95f, ShareForLetters = 0.86f, WithinWalls = 35;
    // In the rooms of a ship all would crowd around the middle.
    const float reach = ModeNow().isThroughRooms ? WithinWalls : detectionRadius;
    const Blips::Blip self = Sightings::Self();
    // Relative to the player, with the heading of the eyes taken out: what is 10 m straight ahead
    // comes out as (0, 10).
    const auto seen = [&, turn = Quaternion::Euler(0, -self.measure, 0)](Vector2 place) {
        const Vector2 way = place - self.place;
        return Sightings::OnGround(turn * Vector3{way.x, 0, way.y});
    };

    // With a reach of 75 the arrow sits at 71.25 m, however far its target is. A way of length
    // zero would divide by zero, so callers rule it out first.
    const auto arrowAtRim = [&](Vector2 way, const char* colour) {
        return Blips::Blip{Blips::Blip::Form::Arrow, way * (reach * ShareInsideRim / way.Length()), colour,
                           "", Quaternion::Look({way.x, 0, way.y}).ToEuler().y};
    };

    std::vector<Blips::Blip> blips;
    const std::optional<Vector3> task = MatchMode::played ? MatchMode::played->PlaceOfTask() : std::nullopt;
    // They come first, so that they cover none of those who attack them. Of the bases all show at every
    // moment: no sign before the eyes tells of one behind the player.
    std::vector<Blips::Blip> bases = Sightings::Bases();
    for (Blips::Blip& base : bases) {
        const Vector2 way = seen(base.place);
        // With a reach of 75, a base 129 m away is halved to 64.5 m, while one at 30 m keeps its
        // place. The lower bound of 1 avoids a division by zero.
        base.place = way * std::min(1.0f, reach * ShareForLetters / std::max(way.Length(), 1.0f));
        base.icon.clear();
        blips.push_back(std::move(base));
    }
    for (const Ref<ZelvorActor>& guarded : GuardedActors()) {
        // A payload that is to be taken has an arrow of its own, and each of several bases its letter.
        const bool hasLetter = !bases.empty() && guarded->actorNameId == ZelvorActor::ActorNameId::WarpGate;
        // Without a task nothing is equal to it, so then only lettered gates are skipped.
        if (guarded->transform.Position() == task || hasLetter)
            continue;
        const char* const colour = MainObjectiveAttackAlert::CallsForHelp(guarded->object) ? "danger" : "own";
        const Vector2 way = seen(Sightings::OnGround(guarded->transform.Position()));
        if (way.Length() <= reach)
            blips.push_back({Blips::Blip::Form::Square, way, colour});
        else
            blips.push_back(arrowAtRim(way, colour));
    }
    std::optional<Vector2> nearestNest;
    for (const Ref<ZelvorActor>& actor : Sightings::Others()) {
        if (actor->IsOnLocalTeam() && actor->actorType != ZelvorActor::ActorType::Player &&
            !Sightings::AwaitsDriver(*actor))
            continue;
        Blips::Blip blip = Sightings::BlipOf(*actor);
        blip.place = seen(blip.place);
        // Found before the test of reach below, so that a nest outside of it can still get an
        // arrow.
        if (actor->actorNameId == ZelvorActor::ActorNameId::Spawner &&
            (!nearestNest || blip.place.Length() < nearestNest->Length()))
            nearestNest = blip.place;
        // A tank that was left behind would help at the next nests.
        const float away = blip.place.Length();
        if (away > reach && Sightings::AwaitsDriver(*actor))
            blip.place *= reach * ShareForLetters / away;
        // A deserted vehicle was just pulled inside and passes; others beyond the reach are
        // dropped.
        if (blip.place.Length() <= reach)
            blips.push_back(std::move(blip));
    }
    // Nobody has to search for the next one.
    if (nearestNest && nearestNest->Length() > reach)
        blips.push_back(arrowAtRim(*nearestNest, "alien"));
    const auto pointTo = [&](Vector3 place, const char* colour) {
        if (const Vector2 way = seen(Sightings::OnGround(place)); way.Length() > 0)
            blips.push_back(arrowAtRim(way, colour));
    };
    if (const Ref<WaveOmens> omens = GameControllerBase::instance->object.Get<WaveOmens>())
        for (const Ref<SceneObject>& omen : omens->Shown())
            pointTo(omen->transform.Position(), "alien");
    if (task && seen(Sightings::OnGround(*task)).Length() <= reach)
        blips.push_back({Blips::Blip::Form::Icon, seen(Sightings::OnGround(*task)), "warning", "pin"});
    else if (task)
        pointTo(*task, "warning");
    // Without a heading, since everything else was turned instead.
    blips.push_back({self.form, {}, self.colour});
    blipsRoot->Show(std::move(blips), reach);
}
