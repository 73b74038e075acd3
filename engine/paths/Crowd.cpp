#include "engine/paths/Crowd.h"

#include <recastnavigation/DetourObstacleAvoidance.h>

#include <algorithm>
#include <cmath>

#include "engine/paths/Walker.h"
#include "engine/paths/Workers.h"

namespace {

/// Others further away than this don't matter yet. It is also the width of the squares by which they are found.
constexpr float Sight = 5;
constexpr int MostWalls = 8;
/// Every so many frames a way is straightened.
constexpr std::size_t StraighteningTurns = 8;
constexpr int PushRounds = 3;
/// Who gets nowhere for this many seconds walks through others for a while.
constexpr float Patience = 1, Squeezing = 1.5f;
/// Who is held up for so long, next to one that stands at the same goal, is there too.
constexpr float ShortPatience = 0.2f;
/// Walkers that a worker takes at a time.
constexpr std::size_t Share = 8;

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

std::int64_t SquareOf(std::int64_t x, std::int64_t z) { return (x << 32) + z; }

std::int64_t SquareAlong(float place) { return static_cast<std::int64_t>(std::floor(place / Sight)); }

}  // namespace

Crowd::Crowd(Workers& workers) : workers(workers) {
    for (int worker = 0; worker < workers.Count(); ++worker) {
        queries.push_back(std::make_unique<dtObstacleAvoidanceQuery>());
        queries.back()->init(MostNeighbours, MostWalls);
    }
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

    ForAll([this](std::size_t i, int worker) {
        bodies[i].walker->Aim(seconds, (i + frame) % StraighteningTurns == 0, worker);
    });
    Look();
    ForAll([this](std::size_t i, int worker) { Choose(i, worker); });
    for (int round = 0; round < PushRounds; ++round) {
        for (std::size_t i = 0; i < bodies.size(); ++i)
            Push(i);
        for (Step& step : steps)
            step.place += step.push;
    }
    ForAll([this](std::size_t i, int worker) { Move(i, worker); });
}

void Crowd::ForAll(const std::function<void(std::size_t body, int worker)>& work) {
    const std::size_t shares = (bodies.size() + Share - 1) / Share;
    workers.Share(static_cast<int>(shares), [&](int piece, int worker) {
        const std::size_t first = static_cast<std::size_t>(piece) * Share;
        for (std::size_t i = first; i < std::min(first + Share, bodies.size()); ++i)
            work(i, worker);
    });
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
                .goal = walker.Goal(),
                .radius = walker.gait.radius,
                .height = walker.gait.height,
                .hasArrived = walker.HasArrived(),
                .isSolid = walker.Mesh() && walker.squeezes <= 0,
                .avoids = walker.gait.avoids};
        spots.push_back({SquareOf(SquareAlong(body.position.x), SquareAlong(body.position.z)), i});
    }
    std::ranges::sort(spots);
}

void Crowd::Choose(std::size_t i, int worker) {
    const Body& body = bodies[i];
    Step& step = steps[i];
    FindNeighbours(i);
    const Vector3 wanted = body.avoids ? Avoid(i, worker) : body.desired;
    step.velocity = MoveToward(body.velocity, wanted, body.walker->gait.acceleration * seconds);
    step.place = body.position + step.velocity * seconds;
    step.arrives = IsCrowdedOut(i);
}

void Crowd::FindNeighbours(std::size_t i) {
    const Body& body = bodies[i];
    Step& step = steps[i];
    if (!body.isSolid)
        return;
    float distances[MostNeighbours];
    const std::int64_t x = SquareAlong(body.position.x), z = SquareAlong(body.position.z);
    for (std::int64_t column = x - 1; column <= x + 1; ++column) {
        auto spot = std::ranges::lower_bound(spots, Spot{SquareOf(column, z - 1), 0});
        for (; spot != spots.end() && spot->square <= SquareOf(column, z + 1); ++spot) {
            const Body& other = bodies[spot->body];
            const float distance = (other.position - body.position).Flat().LengthSquared();
            if (spot->body == i || !other.isSolid || distance > Sight * Sight ||
                std::abs(other.position.y - body.position.y) > (other.height + body.height) / 2)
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

Vector3 Crowd::Avoid(std::size_t i, int worker) const {
    const Body& body = bodies[i];
    const Step& step = steps[i];
    if (body.desired == Vector3::Zero || step.neighbourCount == 0)
        return body.desired;
    dtObstacleAvoidanceQuery& query = *queries[static_cast<std::size_t>(worker)];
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
bool Crowd::IsCrowdedOut(std::size_t i) const {
    const Body& body = bodies[i];
    if (body.desired == Vector3::Zero || body.walker->heldUp < ShortPatience)
        return false;
    for (std::size_t j = 0; j < steps[i].neighbourCount; ++j) {
        const Body& other = bodies[steps[i].neighbours[j]];
        const float touch = body.radius + other.radius;
        if (other.hasArrived && Distance(other.goal, body.goal) < touch &&
            Distance(other.position, body.position) < touch * 1.25f)
            return true;
    }
    return false;
}

/// Where two overlap, each gives way by half.
void Crowd::Push(std::size_t i) {
    const Body& body = bodies[i];
    Step& step = steps[i];
    step.push = {};
    if (!body.avoids)
        return;
    for (std::size_t j = 0; j < step.neighbourCount; ++j) {
        const std::size_t number = step.neighbours[j];
        const Vector3 apart = (step.place - steps[number].place).Flat();
        const float distance = apart.Length(), overlap = body.radius + bodies[number].radius - distance;
        if (overlap <= 0)
            continue;
        // Two on one spot part to different sides.
        const Vector3 away = distance > 1e-4f ? apart / distance : Vector3::Right * (i < number ? 1.0f : -1.0f);
        step.push += away * (overlap * 0.5f);
    }
    if (step.neighbourCount > 1)
        step.push *= 0.7f;
}

void Crowd::Move(std::size_t i, int worker) {
    const Body& body = bodies[i];
    const Step& step = steps[i];
    Walker& walker = *body.walker;
    if (!walker.Mesh())
        return;
    walker.velocity = step.velocity;
    if (step.arrives)
        walker.Arrive();
    if (step.place != body.position)
        walker.MoveTo(step.place, worker);

    walker.squeezes = std::max(0.0f, walker.squeezes - seconds);
    const float wanted = body.desired.LengthSquared() * seconds;
    const bool isHeldUp = Dot(walker.Position() - body.position, body.desired) < wanted * 0.25f;
    walker.heldUp = isHeldUp ? walker.heldUp + seconds : std::max(0.0f, walker.heldUp - seconds);
    if (walker.heldUp > Patience) {
        walker.heldUp = 0;
        walker.squeezes = Squeezing;
    }
}
