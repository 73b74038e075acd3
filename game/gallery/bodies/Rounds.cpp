/*
 * Each frame compares the object's place, height left out, with the current stop. Within 0.8 it
 * counts an arrival and drops the path; a later frame finds no path and sets out for the next
 * stop.
 */
#include "game/gallery/bodies/Rounds.h"

#include "engine/animation/Animator.h"
#include "engine/paths/Agent.h"

void Rounds::Describe(ClassOf<Rounds>& it) {
    it.Field("stops", &Rounds::stops);
}

void Rounds::OnFrame() {
    constexpr float nearEnough = 0.8f;
    const Ref<Agent> agent = object.Get<Agent>();
    // With two stops, arrivals 0, 1 and 2 lead to stops 0, 1 and 0. The list mustn't be empty, as
    // its size is the divisor.
    const Vector3 goal = stops.at(static_cast<std::size_t>(arrivals) % stops.size());
    if (Distance(transform.Position().Flat(), goal.Flat()) < nearEnough) {
        ++arrivals;
        agent->ResetPath();
    } else if (!agent->HasPath()) {
        agent->SetDestination(goal);
    }
    object.Get<Animator>()->Set("Speed", agent->Velocity().Length());
}
