/*
 * One routine, started on the first frame, repeats the whole trip: fly to the pad, raise `Landed`,
 * drop `load` copies of the goods half a second apart, fly to the sky and rest there. `FlyTo` does
 * both flights and tells them apart only by whether the goal lies lower than the start. The first
 * flight begins wherever the object stands.
 */
#include "game/gallery/Shuttle.h"

#include "engine/maths/Ease.h"
#include "engine/maths/Numbers.h"
#include "engine/objects/Create.h"

void Shuttle::Describe(ClassOf<Shuttle>& it) {
    it.Field("pad", &Shuttle::pad);
    it.Field("sky", &Shuttle::sky);
    it.Field("goods", &Shuttle::goods);
    it.Field("load", &Shuttle::load);
    it.Field("flightSeconds", &Shuttle::flightSeconds);
    it.Field("restSeconds", &Shuttle::restSeconds);
    it.Event("Landed", &Shuttle::Landed);
}

void Shuttle::OnFirstFrame() {
    Start(Serve());
}

Routine Shuttle::Serve() {
    while (true) {
        co_await FlyTo(pad->transform.Position());
        Landed.Raise();
        for (int i = 0; i < load; ++i) {
            co_await Seconds(0.5f);
            Unload();
        }
        co_await Seconds(1);
        co_await FlyTo(sky->transform.Position());
        co_await Seconds(restSeconds);
    }
}

Routine Shuttle::FlyTo(Vector3 goal) {
    const Vector3 start = transform.Position();
    transform.SetRotation(Quaternion::Look((goal - start).Flat()));
    for (float time = 0; time < flightSeconds; time += FrameTime()) {
        // At an eased share of 0.5 a descent has covered a quarter of its height, a climb three
        // quarters.
        const float share = Eased(Ease::Smoother, time / flightSeconds);
        // It comes down late and climbs early, as whoever unloads below would wish.
        const float height = goal.y < start.y ? share * share : 1 - (1 - share) * (1 - share);
        Vector3 place = Blend(start, goal, share);
        place.y = Blend(start.y, goal.y, height);
        transform.SetPosition(place);
        co_await NextFrame();
    }
    // The loop stops before the share reaches 1, so the last bit is made up here and the next
    // flight starts exactly from the goal.
    transform.SetPosition(goal);
}

void Shuttle::Unload() {
    // The goods come down in a ring, 5 to 7 from the middle in the pad's own space, which leaves
    // the middle free.
    const Vector2 spread = random.OnCircle() * random.Float(5, 7);
    const Vector3 place = pad->transform.PointToWorld({spread.x, 0, spread.y});
    Create(*goods, {.position = place, .rotation = Quaternion::Euler(0, random.Float(0, 360), 0)});
}
