#include "engine/paths/Crowd.h"

#include <recastnavigation/DetourObstacleAvoidance.h>

#include <algorithm>
#include <cmath>
#include <tuple>

#include "engine/paths/Walker.h"
#include "engine/paths/Workers.h"

namespace {

/// Others further away than this don't matter yet. It is also the width of the squares by which they are
/// found.
constexpr float Sight = 5;
constexpr int MostWalls = 8;
/// Every so many frames a way is improved.
constexpr std::size_t ImprovingTurns = 16;
/// Those who look for a whole new way in one frame; more would be felt.
constexpr std::size_t MostPlanners = 32;
constexpr int PushRounds = 3;
/// Fewer have chosen before other threads are awake, and each of those takes so many at a time.
constexpr std::size_t FewestToShare = 100, ChoosersTogether = 16;
/// Who gets nowhere for this many seconds walks through those in its way for a while.
constexpr float Patience = 1, Squeezing = 1.5f;
/// How much wider a crowd is than a disc with the area of its members.
constexpr float LooseStanding = 1.3f;
/// How fast those who stand too close to each other move apart, in each round of pushes.
constexpr float Shuffling = 0.4f;
/// For so many seconds they do, or a large crowd would shuffle for minutes.
constexpr float Settling = 3;
/// In metres a second. Those who stand in one another part no faster than one can step aside.
constexpr float SteppingAside = 3;
/// Of all that pushes one. When less is left of it, the others are on all sides.
constexpr float LeastShare = 0.3f;

constexpr dtObstacleAvoidanceParams Caution{
    .velBias = 0.4f,
    .weightDesVel = 2,
    .weightCurVel = 0.75f,
    .weightSide = 0.75f,
    .weightToi = 2.5f,
    .horizTime = 2.5f,
    .gridSize = 33,
    .adaptiveDivs = 7,
    .adaptiveRings = 2,
    .adaptiveDepth = 3,
};

std::int64_t SquareOf(std::int64_t x, std::int64_t z) {
    return (x << 32) + z;
}

std::int64_t SquareAlong(float place) {
    return static_cast<std::int64_t>(std::floor(place / Sight));
}

}  // namespace

Crowd::Crowd(Workers& workers) : workers(workers) {
    for (int worker = 0; worker < workers.Count(); ++worker)
        avoidance.emplace_back(std::make_unique<dtObstacleAvoidanceQuery>())->init(MostNeighbours, MostWalls);
}

Crowd::~Crowd() = default;

void Crowd::Steer(std::span<Walker* const> all, float time) {
    if (time <= 0)
        return;
    seconds = time;
    ++frame;
    bodies.clear();
    for (Walker* walker : all)
        if (walker->Mesh())
            bodies.push_back({.walker = walker});
    steps.assign(bodies.size(), {});

    FindWays();
    for (std::size_t i = 0; i < bodies.size(); ++i) {
        if ((i + frame) % ImprovingTurns == 0)
            bodies[i].walker->Improve();
        bodies[i].walker->Aim(seconds);
    }
    Look();
    const std::size_t together = bodies.size() < FewestToShare ? FewestToShare : ChoosersTogether;
    workers.Share(static_cast<int>((bodies.size() + together - 1) / together), [&](int piece, int worker) {
        const std::size_t first = static_cast<std::size_t>(piece) * together;
        for (std::size_t i = first; i < std::min(first + together, bodies.size()); ++i)
            Choose(i, worker);
    });
    for (int round = 0; round < PushRounds; ++round) {
        for (std::size_t i = 0; i < bodies.size(); ++i)
            Push(i);
        for (Step& step : steps)
            step.place += step.push;
    }
    for (std::size_t i = 0; i < bodies.size(); ++i)
        Move(i);
}

void Crowd::FindWays() {
    std::vector<Walker*> planners;
    for (std::size_t k = 0; k < bodies.size(); ++k) {
        const std::size_t i = (firstPlanner + k) % bodies.size();
        if (!bodies[i].walker->NeedsWay())
            continue;
        if (planners.size() == MostPlanners) {
            // It is the first in the next frame.
            firstPlanner = i;
            break;
        }
        planners.push_back(bodies[i].walker);
    }
    workers.Share(static_cast<int>(planners.size()),
                  [&](int piece, int worker) { planners[static_cast<std::size_t>(piece)]->FindWay(worker); });
}

void Crowd::Look() {
    spots.clear();
    for (std::size_t i = 0; i < bodies.size(); ++i) {
        Body& body = bodies[i];
        const Walker& walker = *body.walker;
        body = {.walker = body.walker,
                .position = walker.Position(),
                .velocity = walker.velocity,
                .desired = walker.desiredVelocity,
                .goal = walker.HasGoal() ? walker.Goal() : walker.Position(),
                .radius = walker.gait.radius,
                .height = walker.gait.height,
                .elbowRoom = walker.gait.elbowRoom,
                .rests = walker.HasArrived() || !walker.HasGoal() || walker.gait.isStopped,
                .squeezes = walker.squeezes > 0,
                .avoids = walker.gait.avoids,
                .remaining = walker.Remaining()};
        spots.push_back({SquareOf(SquareAlong(body.position.x), SquareAlong(body.position.z)), i});
    }
    std::ranges::sort(spots);
    MeasureCrowds();
}

void Crowd::MeasureCrowds() {
    std::vector<Body*> all;
    for (Body& body : bodies)
        if (body.walker->HasGoal())
            all.push_back(&body);
    const auto goalOf = [](const Body* body) { return std::tuple(body->goal.x, body->goal.y, body->goal.z); };
    std::ranges::stable_sort(all, {},
                             [&](const Body* body) { return std::tuple(goalOf(body), body->remaining); });
    float area = 0;
    for (std::size_t i = 1; i < all.size(); ++i) {
        area = goalOf(all[i]) == goalOf(all[i - 1]) ? area + all[i - 1]->radius * all[i - 1]->radius : 0;
        if (area > 0)
            all[i]->crowdRadius = std::sqrt(area) * LooseStanding + all[i]->radius;
    }
}

void Crowd::Choose(std::size_t i, int worker) {
    const Body& body = bodies[i];
    Step& step = steps[i];
    FindNeighbours(i);
    const Vector3 wanted = body.avoids ? Avoid(i, worker) : body.desired;
    step.velocity = MoveToward(body.velocity, wanted, body.walker->gait.acceleration * seconds);
    step.place = step.way = body.position + step.velocity * seconds;
    step.arrives = IsThere(i);
}

void Crowd::FindNeighbours(std::size_t i) {
    const Body& body = bodies[i];
    Step& step = steps[i];
    float distances[MostNeighbours];
    const std::int64_t x = SquareAlong(body.position.x), z = SquareAlong(body.position.z);
    for (std::int64_t column = x - 1; column <= x + 1; ++column) {
        auto spot = std::ranges::lower_bound(spots, Spot{SquareOf(column, z - 1), 0});
        for (; spot != spots.end() && spot->square <= SquareOf(column, z + 1); ++spot) {
            const Body& other = bodies[spot->body];
            const float distance = (other.position - body.position).Flat().LengthSquared();
            if (spot->body == i || distance > Sight * Sight || !HeedEachOther(body, other))
                continue;
            // The nearest ones stay, in their order.
            std::size_t place = step.neighbourCount;
            if (place == MostNeighbours && distance >= distances[--place])
                continue;
            for (; place > 0 && distances[place - 1] > distance; --place) {
                distances[place] = distances[place - 1];
                step.neighbours[place] = step.neighbours[place - 1];
            }
            distances[place] = distance;
            step.neighbours[place] = spot->body;
            step.neighbourCount = std::min(step.neighbourCount + 1, MostNeighbours);
        }
    }
}

bool Crowd::HeedEachOther(const Body& a, const Body& b) {
    if (std::abs(a.position.y - b.position.y) > (a.height + b.height) / 2)
        return false;
    // Where two block each other's way, as in a door, neither would ever get on.
    const bool areOpposed = Dot(a.desired, b.desired) <= 0 && Distance(a.goal, b.goal) > a.radius + b.radius;
    return !areOpposed || !(a.squeezes || b.squeezes);
}

Vector3 Crowd::Avoid(std::size_t i, int worker) const {
    const Body& body = bodies[i];
    const Step& step = steps[i];
    if (body.desired == Vector3::Zero || step.neighbourCount == 0)
        return body.desired;
    dtObstacleAvoidanceQuery& query = *avoidance[static_cast<std::size_t>(worker)];
    query.reset();
    for (std::size_t j = 0; j < step.neighbourCount; ++j) {
        const Body& other = bodies[step.neighbours[j]];
        query.addCircle(&other.position.x, other.radius, &other.velocity.x, &other.desired.x);
    }
    body.walker->AddWalls(query, worker);
    Vector3 chosen;
    query.sampleVelocityAdaptive(&body.position.x, body.radius, body.desired.Length(), &body.velocity.x,
                                 &body.desired.x, &chosen.x, &Caution);
    return chosen;
}

/// Those who share a goal can't all stand on it; they gather around it.
bool Crowd::IsThere(std::size_t i) const {
    const Body& body = bodies[i];
    if (body.crowdRadius > 0 && body.remaining < body.walker->gait.stoppingDistance + body.crowdRadius)
        return true;
    // One that comes no nearer because of them has the best place that is left.
    const auto isInItsWay = [&](std::size_t j) {
        const Body& other = bodies[j];
        const float touch = body.radius + other.radius;
        return other.rests && Distance(other.goal, body.goal) < touch &&
               Distance(other.position, body.position) < touch * 2.5f;
    };
    const std::span neighbours(steps[i].neighbours, steps[i].neighbourCount);
    return body.walker->SecondsWithoutGain() > Patience && std::ranges::any_of(neighbours, isInItsWay);
}

/// Where two overlap, each gives way by half. Those who have come to rest take their time to get elbow room,
/// and the outer ones have to make it first.
void Crowd::Push(std::size_t i) {
    const Body& body = bodies[i];
    Step& step = steps[i];
    step.push = {};
    if (!body.avoids)
        return;
    const bool settles = body.rests && body.walker->standing < Settling;
    bool overlaps = false;
    float all = 0;
    for (std::size_t j = 0; j < step.neighbourCount; ++j) {
        const std::size_t number = step.neighbours[j];
        const Body& other = bodies[number];
        const float touch = body.radius + other.radius;
        const float reach = touch + (settles && other.rests ? body.elbowRoom + other.elbowRoom : 0);
        const Vector3 apart = (step.place - steps[number].place).Flat();
        if (apart.LengthSquared() >= reach * reach)
            continue;
        const float distance = apart.Length();
        overlaps |= distance < touch;
        const float overlap =
            distance < touch ? touch - distance : std::min(reach - distance, Shuffling * seconds);
        // Two on one spot part to different sides.
        const Vector3 away =
            distance > 1e-4f ? apart / distance : Vector3::Right * (i < number ? 1.0f : -1.0f);
        step.push += away * (overlap * 0.5f);
        all += overlap * 0.5f;
    }
    if (!overlaps && step.push.Length() < all * LeastShare)
        step.push = {};
    if (step.neighbourCount > 1)
        step.push *= 0.7f;
}

void Crowd::Move(std::size_t i) {
    const Body& body = bodies[i];
    const Step& step = steps[i];
    Walker& walker = *body.walker;
    if (!walker.Mesh())
        return;
    walker.velocity = step.velocity;
    if (step.arrives)
        walker.Arrive();
    const Vector3 place = MoveToward(step.way, step.place, SteppingAside * seconds);
    if (place != body.position)
        walker.MoveTo(place);

    walker.standing = body.rests ? walker.standing + seconds : 0;
    walker.squeezes = std::max(0.0f, walker.squeezes - seconds);
    const float wanted = body.desired.LengthSquared() * seconds;
    const bool isHeldUp = Dot(walker.Position() - body.position, body.desired) < wanted * 0.25f;
    walker.heldUp = isHeldUp ? walker.heldUp + seconds : std::max(0.0f, walker.heldUp - seconds);
    if (walker.heldUp > Patience) {
        walker.heldUp = 0;
        walker.squeezes = Squeezing;
    }
}
