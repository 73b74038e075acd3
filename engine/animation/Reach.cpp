/*
 * Makes a limb reach for the position of a target, then turns the bone at its end by a weight as
 * the target is turned.
 */
#include "engine/animation/Reach.h"

#include "engine/animation/LookAt.h"

void Reach::Describe(ClassOf<Reach>& it) {
    it.Inherits<Solver>();
    it.RunsAfter<LookAt>();
    it.Field("end", &Reach::end);
    it.Field("target", &Reach::target);
    it.Field("turnWeight", &Reach::turnWeight);
    it.Field("bend", &Reach::bend);
}

void Reach::Solve() {
    if (!target)
        return;
    Limb limb(Bones(), end, bend);
    const Transform& place = target->transform;
    const int hand = limb.EndBone();
    limb.Reach(place.Position(), limb.Bend());
    if (hand < 0 || turnWeight <= 0)
        return;
    // Blends from the rotation the hand has after the reach, so the limb must be solved first.
    const Quaternion turn = place.Rotation() * Bones().Model().bones[static_cast<std::size_t>(hand)].madeTurn;
    Bones().SetRotation(hand, Slerp(Bones().Rotation(hand), turn, turnWeight));
}
