#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "engine/maths/Vector.h"

class Walker;
class Workers;
class dtObstacleAvoidanceQuery;

/// Steers all walkers of a game along their ways and around each other, whatever mesh each of them is on.
class Crowd {
public:
    explicit Crowd(Workers& workers);
    ~Crowd();

    /// Lets them walk for a frame. The same walkers in the same order always walk the same.
    void Steer(std::span<Walker* const> all, float time);

private:
    static constexpr std::size_t MostNeighbours = 6;

    /// What others see of a walker, and what doesn't change while they look.
    struct Body {
        Walker* walker;
        Vector3 position, velocity, desired, goal;
        float radius, height, elbowRoom;
        bool rests, squeezes, avoids;
        /// Along its way.
        float remaining;
        /// Those who are nearer to the same goal leave no room within this distance of it.
        float crowdRadius = 0;
    };
    /// What it makes of that.
    struct Step {
        Vector3 velocity;
        /// Where it would go alone, and where the pushes of others take it from there.
        Vector3 way, place, push;
        bool arrives = false;
        std::size_t neighbourCount = 0;
        std::size_t neighbours[MostNeighbours];
    };
    /// The bodies in the order of the squares of ground on which they stand.
    struct Spot {
        std::int64_t square;
        std::size_t body;

        auto operator<=>(const Spot&) const = default;
    };

    void FindWays();
    void Look();
    void MeasureCrowds();
    /// Looks at others as they were before, so several may choose at once, each with another worker.
    void Choose(std::size_t i, int worker);
    void FindNeighbours(std::size_t i);
    bool IsThere(std::size_t i) const;
    static bool HeedEachOther(const Body& a, const Body& b);
    Vector3 Avoid(std::size_t i, int worker) const;
    void Push(std::size_t i);
    void Move(std::size_t i);

    Workers& workers;
    /// One a worker.
    std::vector<std::unique_ptr<dtObstacleAvoidanceQuery>> avoidance;
    std::vector<Body> bodies;
    std::vector<Step> steps;
    std::vector<Spot> spots;
    float seconds = 0;
    unsigned frame = 0;
    std::size_t firstPlanner = 0;
};
