#include "engine/effects/Tracer.h"

#include <algorithm>

#include "engine/effects/WorldLine.h"

void Tracer::Describe(ClassOf<Tracer>& it) {
    it.Field("speed", &Tracer::speed);
    it.Field("length", &Tracer::length);
    it.Field("reach", &Tracer::reach);
    it.Field("ending", &Tracer::ending);
    it.Event("Arrived", &Tracer::Arrived);
    it.Method("FlyTo", &Tracer::FlyTo);
}

void Tracer::FlyTo(Vector3 point) {
    transform.LookAt(point);
    reach = Distance(transform.Position(), point);
    flown = 0;
}

void Tracer::OnEnabled() {
    flown = 0;
    // Which one is on may be settled only after this.
    line = nullptr;
}

void Tracer::OnLateFrame() {
    if (!line)
        line = object.GetBelow<WorldLine>();
    if (flown == 0) {
        start = transform.Position();
        ahead = transform.Forward();
    }
    const float before = std::exchange(flown, flown + speed * FrameTime());
    const float tip = std::min(flown, reach), tail = std::clamp(flown - length, 0.0f, tip);
    transform.SetPosition(start + ahead * tip);
    if (line)
        line->points = {start + ahead * tip, start + ahead * tail};

    if (before <= reach && flown > reach)
        Arrived.Raise();
    else if (flown > reach + length)
        End(object, ending);
}
