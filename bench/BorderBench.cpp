/*
 * Sends one player through many random flights or teleports in a level and counts how many of them
 * end in or past the walls around it. An Explorer starts the game, joins the walls' colliders into
 * one box and builds things to stand on; each try then takes a place, goes from there and measures
 * where the feet are. An end in or past the walls is followed by more goes of the same means, to
 * see whether the player gets back. The random draws share one generator with a fixed seed, so
 * adding or reordering a draw changes those after it.
 */
#include <benchmark/benchmark.h>

#include <algorithm>

#include "bench/PlayedMatch.h"
#include "engine/network/Network.h"
#include "engine/paths/Paths.h"
#include "engine/physics/Collider.h"
#include "game/player/movement/ArcTeleporter.h"
#include "game/player/movement/FlyingBody.h"
#include "game/player/movement/JetPack.h"
#include "game/player/movement/RigTravel.h"
#include "game/player/movement/TeleportSnapPoint.h"
#include "game/testing/Yard.h"

// Whether the jet pack or the arc gets anybody out of a level: from its ground, from what is built there to
// stand on, and along its border, also for who leans into that.

namespace {

// The first two leave the ground by jet pack, the others by the arc. WalkersArc keeps the
// locomotion type that the game sets and may mix in the jet pack on the way home; TeleportersArc
// switches the type to Teleport and stays with the arc.
enum class Means { MouseFlight, HeadsetFlight, WalkersArc, TeleportersArc };

class Explorer {
public:
    // The order matters: the feet are read once the player lives, and Build comes last, because it
    // looks for ground inside the finished border and falls back on start.
    Explorer(const std::string& level, Means means) : means(means) {
        story.desert = "Desert";
        ann =
            &story.Add("Ann", means == Means::MouseFlight ? Story::Gear::Mouse : Story::Gear::Headset, level);
        story.peers.SetFrameRate(ann->game, 30);
        ann->game.Do([&] {
            AppSettings::instance->PrepareSoloMatch(level);
            if (means == Means::TeleportersArc)
                AppSettings::instance->locomotionType = AppSettings::LocomotionType::Teleport;
        });
        AwaitLife();
        start = Feet();
        ann->game.Do([&] {
            // Levels call the object that holds their walls by either name; Border wins where both
            // exist.
            const Ref<SceneObject> walls = FindByName("Border") ? FindByName("Border") : FindByName("Edge");
            for (const Ref<Collider>& wall : walls->GetAll<Collider>())
                border = border.Joined(wall->WorldBounds());
            Build();
        });
    }

    /// Nobody flies where the level has no jet packs.
    bool MayGo() {
        // The arcs need no jet pack, so for them the rig isn't even asked.
        return !Flies() || ann->Ask([] { return !Yard::Rig().jetPackDisabled; });
    }
    // An aim that leads nowhere costs an aim but no try. For 300 tries there are at most 30,000
    // aims, so the loop ends even where hardly any aim works, and the counter "tries" then shows
    // fewer than were asked for.
    void Try(int times, benchmark::State& state) {
        constexpr int MostRefusals = 100;
        int tries = 0, outside = 0, inBorder = 0, stranded = 0;
        for (int aims = 0; tries < times && aims < MostRefusals * times; ++aims) {
            // The try before may have ended in death, and a place is taken by a living player.
            if (ann->Ask([] { return Yard::Rig().IsDead(); }))
                AwaitLife();
            ann->game.Do([&] { TakePlace(); });
            if (!Go(Flies()))
                continue;
            ++tries;
            const Vector3 end = Feet();
            // With the border's low x at -100 and the other sides far off, feet at -101 are
            // outside, at -99 they are in the border, and at -97 they are neither.
            outside += IsBeyond(end, 0);
            inBorder += !IsBeyond(end, 0) && IsBeyond(end, Thickness);
            // A stranded end is counted a second time here, beside outside or in_border. GetsHome
            // moves the player, so the end has to be read before it.
            stranded += IsBeyond(end, Thickness) && !GetsHome();
        }
        state.counters["tries"] = tries;
        state.counters["outside"] = outside;
        state.counters["in_border"] = inBorder;
        state.counters["stranded"] = stranded;
    }

private:
    /// Of the border's walls.
    static constexpr float Thickness = 2;

    bool Flies() const { return means == Means::MouseFlight || means == Means::HeadsetFlight; }
    void AwaitLife() { Need(ann->Plays("patience 60 \n until health > 0 \n wait 1")); }
    Vector3 Feet() {
        return ann->Ask([] { return RigTravel::Feet(Yard::Rig()); });
    }
    // The smallest distance to the four sides, which is negative outside of the box. Height plays
    // no part, so flying over a wall counts like going through it.
    bool IsBeyond(Vector3 point, float inward) const {
        return std::min({point.x - border.low.x, border.high.x - point.x, point.z - border.low.z,
                         border.high.z - point.z}) < inward;
    }
    /// To the nearest wall.
    Vector3 Outward(Vector3 point) const {
        // Each side has its distance and the direction that leads out through it. For a point
        // outside, the side it has passed has a negative distance and so wins.
        const std::pair<float, Vector3> sides[] = {{point.x - border.low.x, -Vector3::Right},
                                                   {border.high.x - point.x, Vector3::Right},
                                                   {point.z - border.low.z, -Vector3::Forward},
                                                   {border.high.z - point.z, Vector3::Forward}};
        return std::ranges::min_element(sides, {}, [](const auto& side) { return side.first; })->second;
    }

    /// On ways that lead home or, along the border, on whatever one can stand.
    Vector3 Ground(bool isAtBorder) {
        // An upward part of 0.75 allows slopes of up to about 41 degrees. The ray starts at height
        // 150 and reaches down to -150.
        constexpr float Sky = 150, Standable = 0.75f;
        // Draws points until one fits; after 2000 misses the player's first place has to do.
        for (int looks = 0; looks < 2000; ++looks) {
            Vector3 point{luck.Float(border.low.x, border.high.x), Sky,
                          luck.Float(border.low.z, border.high.z)};
            if (isAtBorder) {
                // A body at the screen keeps off walls.
                const float least = means == Means::MouseFlight ? 0.3f : 0.02f;
                // Measured from the outer side of the wall, so the point lies 2.3 to 5 inside the
                // box for the mouse, and 2.02 to 5 for the others.
                const float inward = Thickness + luck.Float(least, 3);
                const bool isLow = luck.Int(0, 2);
                // One coordinate goes to the wall while the other keeps its random value, which
                // spreads the points along that side.
                if (luck.Int(0, 2))
                    point.x = isLow ? border.low.x + inward : border.high.x - inward;
                else
                    point.z = isLow ? border.low.z + inward : border.high.z - inward;
            }
            // This also drops points at the border whose other coordinate happens to lie in the
            // wall around the corner.
            if (IsBeyond(point, Thickness))
                continue;
            const auto hit =
                physics->Ray(point, -Vector3::Up, 2 * Sky, LayersNamed({"Ground"}), Triggers::Skip);
            // Away from the border it is this point on the way that is returned, not the one the
            // ray hit.
            const auto way = hit ? Paths::instance->NearestPoint(hit->point, 1) : std::nullopt;
            if (hit && (isAtBorder ? hit->normal.y > Standable : way && FlyingBody::LeadsHome(*way)))
                return isAtBorder ? hit->point : *way;
        }
        // There may be cliffs all along it.
        return start;
    }
    void Build() {
        // Four of each kind, so sixteen things, on ground that leads home and each turned at
        // random.
        for (const char* kind : {"BunkerTower", "Bunker", "Tower", "RideableTurretEditor_Networked"})
            for (int i = 0; i < 4; ++i)
                network->Create(kind, Ground(false), Quaternion::Euler(0, luck.Float(0, 360), 0));
        // Runs after the building, so that the new perches are found beside those of the level.
        // Decks holds plain positions, which would go stale on a vehicle that drives off, so
        // vehicles are left out.
        for (const Ref<TeleportSnapPoint>& point : FindAll<TeleportSnapPoint>())
            if (point->IsPerch() && !point->isVehicle)
                decks.push_back(point->teleportPoint->transform.Position());
    }
    void TakePlace() {
        constexpr float FarthestLean = 0.4f;
        ZelvorPlayerController& rig = Yard::Rig();
        // 0 stands for a deck, 1 for the ground along the border, and the rest for ground on the
        // ways.
        const int kind = luck.Int(0, 3);
        RigTravel::StandAt(rig, kind == 0 ? luck.Pick(decks) : Ground(kind == 1));
        // Leaning moves the whole rig after it has been placed. Who stands 2.02 from the border's
        // outer side and leans by 0.4 is at 1.62, and so within the wall.
        if (kind == 1 && means != Means::MouseFlight)
            rig.transform.SetPosition(rig.transform.Position() +
                                      Outward(RigTravel::Feet(rig)) * luck.Float(0, FarthestLean));
    }

    /// False when the arc leads nowhere.
    bool Go(bool flies) {
        // Aiming and starting happen within one call, so no frame passes between the check of the
        // arc and the jump or teleport.
        const bool goes = ann->Ask([&] {
            const Ref<ArcTeleporter> arc = RigTravel::TeleporterOf(Yard::Rig());
            // The turn about the vertical that faces the nearest wall, measured from Forward, so
            // that it can serve as the yaw below.
            const float outward =
                SignedAngle(Vector3::Forward, Outward(RigTravel::Feet(Yard::Rig())), Vector3::Up);
            // Either any direction at all, or one within 60 degrees of straight at the wall, which
            // makes ways out more likely to be tried.
            const float turn = luck.Int(0, 2) ? luck.Float(-180, 180) : outward + luck.Float(-60, 60);
            arc->transform.SetRotation(
                Quaternion::Euler(flies ? luck.Float(-85, -10) : luck.Float(-50, 70), turn, 0));
            // Filled up each time, so that what earlier goes have left of it doesn't decide this
            // one.
            AppSettings::instance->teleportEnergy = 1;
            arc->EnableTeleport();
            const bool canTeleport = arc->canTeleport();
            // The jet pack jumps when the arc finds no target. If it finds one, a flight does
            // nothing, isJumping stays false and the aim counts as refused.
            if (flies && !canTeleport)
                FindFirst<JetPack>()->Jump();
            else if (!flies)
                arc->Teleport();
            arc->DisableTeleport();
            return flies ? Yard::Rig().isJumping : canTeleport;
        });
        // A teleport needs no waiting here; a flight has to be followed until it lands.
        if (!goes || !flies)
            return goes;
        // Meanwhile one may step aside in one's room.
        (void)ann->Sees([] { return !Yard::Rig().isJumping; }, luck.Float(0, 3));
        // Up to half a metre to any side, after a random wait of at most three seconds, so that
        // the step falls into different parts of the flight.
        const Vector2 step = luck.InCircle() * 0.5f;
        ann->scripted->body->Glide(BodyPart::Head, {{step.x, 1.7f, step.y}, {}}, 0.3f);
        (void)ann->Sees([] { return !Yard::Rig().isJumping; }, 30);
        // Holds even if the second wait ran out before a landing; the caller then measures the
        // feet where they are.
        return true;
    }
    /// By more of the same. Who dies out there has not.
    bool GetsHome() {
        // Goes on from wherever the last go ended, without taking a new place. A refused aim uses
        // up one of the hundred turns as well.
        constexpr int Patience = 100;
        for (int tries = 0; tries < Patience; ++tries) {
            const Vector3 feet = Feet();
            // The same demand as for ground away from the border: a way close by that leads home,
            // and feet clear of the walls.
            const bool isHome = ann->Ask([&] {
                const auto way = Paths::instance->NearestPoint(feet, 1);
                return way && !IsBeyond(feet, Thickness) && FlyingBody::LeadsHome(*way);
            });
            if (isHome || ann->Ask([] { return Yard::Rig().IsDead(); }))
                return isHome;
            Go(Flies() || (means == Means::WalkersArc && luck.Int(0, 2)));
        }
        return false;
    }

    const Means means;
    Story story;
    // Belongs to story and is valid as long as that is.
    Story::Player* ann;
    Vector3 start;
    Bounds border;
    std::vector<Vector3> decks;
    Random luck{1};
};

// Where nobody may fly, the row still runs but shows no counters.
void Border(benchmark::State& state, const std::string& level, Means means) {
    constexpr int Tries = 300;
    Explorer explorer(level, means);
    for ([[maybe_unused]] auto round : state)
        if (explorer.MayGo())
            explorer.Try(Tries, state);
}

// Initialising this constant registers the rows before main runs, one for each pair of level and
// means. One iteration is enough, as Try repeats the goes itself.
const bool areListed = [] {
    for (const char* level :
         {"DesertIntro", "DesertProtect", "Desert", "DesertProtectVuxo", "SnowCaves", "SnowHill",
          "SnowProtect", "SnowRescue", "ZephyrShield", "PerovskiteMountains", "ZephyrTemple", "ZephyrCore",
          "Frontier", "Quarry", "Icefield", "f0f2e17e-c61c-4277-a6c1-40ea7f5a2d8d"})
        for (const auto& [name, means] : {std::pair{"mouse flights", Means::MouseFlight},
                                          {"headset flights", Means::HeadsetFlight},
                                          {"walkers' teleports", Means::WalkersArc},
                                          {"teleports", Means::TeleportersArc}})
            benchmark::RegisterBenchmark((std::string("Long/Border/") + level + "/" + name).c_str(), Border,
                                         level, means)
                ->Iterations(1)
                ->Unit(benchmark::kSecond);
    return true;
}();

}  // namespace
