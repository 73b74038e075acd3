/*
 * Enters each solver in the list of its skeleton, ordered by the rank of its class, and blends
 * what a derived Solve does with the pose from before it.
 */
#include "engine/animation/Solver.h"

#include <algorithm>

void Solver::Describe(ClassOf<Solver>& it) {
    it.Field("weight", &Solver::weight);
    it.Event("Solved", &Solver::Solved);
    it.Method("Step", &Solver::Step);
}

void Solver::OnCreated() {
    skeleton = object.GetAbove<Skeleton>(Inactive::Include);
    if (!skeleton)
        throw std::runtime_error("it needs a Skeleton on its object or above");
    std::vector<Ref<Solver>>& solvers = skeleton->solvers;
    // Empty entries must go first, because the search asks every entry for its class.
    std::erase(solvers, nullptr);
    const auto rank = [](const Ref<Solver>& solver) { return solver->Class().Rank(); };
    solvers.insert(std::ranges::upper_bound(solvers, Class().Rank(), {}, rank), *this);
}

void Solver::Step() {
    if (weight > 0) {
        skeleton->Update();
        const std::vector<BonePlace> before = skeleton->pose;
        Solve();
        // At full weight the solved pose stands as it is. Solved is raised after this even with a
        // weight of 0.
        for (std::size_t i = 0; i < before.size() && weight < 1; i++)
            if (const BonePlace& solved = skeleton->pose[i]; solved != before[i])
                skeleton->SetLocal(static_cast<int>(i), Blend(before[i], solved, weight));
    }
    Solved.Raise();
}
