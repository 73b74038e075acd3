#include "engine/effects/Trail.h"

#include "engine/maths/Numbers.h"
#include "engine/objects/Transform.h"

void Trail::Describe(ClassOf<Trail>& it) {
    it.Inherits<LineLook>();
    it.Field("seconds", &Trail::seconds);
    it.Field("step", &Trail::step);
    it.Method("Clear", &Trail::Clear);
}

void Trail::OnLateFrame() {
    for (Mark& mark : marks)
        mark.age += FrameTime();
    if (marks.empty() || Distance(marks.front().position, transform.Position()) >= step)
        marks.push_front({.position = transform.Position(), .travelled = Travelled()});
    // One that is too old stays, for the end to creep away from.
    while (marks.size() > 1 && marks[marks.size() - 2].age >= seconds)
        marks.pop_back();
}

double Trail::Travelled() const {
    return marks.empty() ? 0
                         : marks.front().travelled + Distance(marks.front().position, transform.Position());
}

std::vector<Vector3> Trail::Points() const {
    Mark newer{transform.Position()};
    std::vector<Vector3> points{newer.position};
    for (const Mark& mark : marks) {
        const float share = mark.age > seconds ? InverseBlend(newer.age, mark.age, seconds) : 1;
        const Vector3 point = Blend(newer.position, mark.position, share);
        if (!IsNear(point, points.back()))
            points.push_back(point);
        newer = mark;
    }
    return points;
}
