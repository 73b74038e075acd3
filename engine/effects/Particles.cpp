#include "engine/effects/Particles.h"

#include <algorithm>
#include <cmath>

#include "engine/PerGame.h"
#include "engine/maths/Numbers.h"

namespace {

constexpr float Fall = 9.81f;
constexpr float ShortestRound = 0.01f;

PerGame<std::uint64_t> seedsGiven;

Vector3 DirectionAt(Between angle, Random& random) {
    // Even over the surface of a ball; even angles would crowd around the axis.
    const float ahead = random.Float(std::cos(angle.high * ToRadians), std::cos(angle.low * ToRadians));
    const Vector2 aside = random.OnCircle() * std::sqrt(std::max(0.0f, 1 - ahead * ahead));
    return {aside.x, aside.y, ahead};
}

Vector3 PointIn(ParticleSettings::Source source, Random& random) {
    if (source == ParticleSettings::Source::Ball)
        return random.InSphere();
    return {random.Float(-1, 1), random.Float(-1, 1), random.Float(-1, 1)};
}

Vector3 EddyAt(const Particle& particle) {
    const Vector3 at = particle.position * 0.7f;
    const float phase = particle.age + particle.roll;
    return {std::sin(at.y + phase), std::sin(at.z + phase * 1.3f), std::sin(at.x + phase * 0.8f)};
}

}  // namespace

void Particles::Describe(ClassOf<Particles>& it) {
    it.Inherits<ParticleSettings>();
    it.Field("playsWhenEnabled", &Particles::playsWhenEnabled);
    it.Field("ending", &Particles::ending);
    it.Field("seed", &Particles::seed);
    it.Field("watched", &Particles::watched);
    it.Event("Ended", &Particles::Ended);
    it.Method("Play", &Particles::Play);
    it.Method("Stop", &Particles::Stop);
    it.Method("Clear", &Particles::Clear);
    it.Method("Emit", &Particles::Emit);
}

void Particles::Play() {
    for (const Ref<Particles>& kind : object.GetAllBelow<Particles>())
        if (kind->IsOn() && !(kind->loops && kind->isEmitting))
            kind->Begin();
}

void Particles::Stop() {
    for (const Ref<Particles>& kind : object.GetAllBelow<Particles>())
        kind->isEmitting = false;
}

void Particles::Clear() {
    for (const Ref<Particles>& kind : object.GetAllBelow<Particles>())
        kind->alive.clear();
}

void Particles::Emit(int count) {
    if (!IsOn())
        return;
    isRunning = true;
    while (count > 0 && Bear(transform.Position()))
        --count;
}

bool Particles::IsEmitting() const {
    return isEmitting || std::ranges::any_of(object.GetAllBelow<Particles>(),
                                             [](const Ref<Particles>& kind) { return kind->isEmitting; });
}

bool Particles::IsPlaying() const {
    return PlaysItself() || std::ranges::any_of(object.GetAllBelow<Particles>(), &Particles::PlaysItself);
}

bool Particles::GoesOn() {
    if (PlaysItself())
        return true;
    // It mostly plays on, and in a battle hundreds ask in each frame.
    if (lasting && lasting->PlaysItself())
        for (Ref<SceneObject> at = lasting->object; at; at = at->Parent())
            if (at.Get() == &object)
                return true;
    const std::vector<Ref<Particles>> all = object.GetAllBelow<Particles>();
    const auto found = std::ranges::find_if(all, &Particles::PlaysItself);
    lasting = found == all.end() ? nullptr : *found;
    return bool(lasting);
}

void Particles::OnEnabled() {
    layers = meets.empty() ? 0 : LayersNamed(meets);
    if (playsWhenEnabled)
        Begin();
    else
        Reseed();
}

void Particles::OnDisabled() {
    alive.clear();
    isEmitting = isRunning = false;
}

void Particles::Begin() {
    Reseed();
    isEmitting = isRunning = isFresh = true;
    time = owed = 0;
}

void Particles::Reseed() {
    random = Random(seed != 0 ? std::uint32_t(seed) : ++*seedsGiven << 32);
}

void Particles::OnLateFrame() {
    if (!isRunning || FrameTime() == 0)
        return;
    const Ref<Particles> self = *this;
    if (std::exchange(isFresh, false)) {
        lastOrigin = transform.Position();
        constexpr int Steps = 30;
        for (int i = 0; startsFull && self && i < Steps; ++i)
            Advance(lifetime.high / Steps);
    }
    Advance(FrameTime());
    if (!self || !isRunning || GoesOn())
        return;
    isRunning = false;
    Ended.Raise();
    if (self && !isRunning)
        End(object, ending);
}

void Particles::Advance(float seconds) {
    ParticleContacts contacts(*this, layers, watched, ToWorld());
    Move(alive, seconds, contacts);
    if (isEmitting)
        EmitDue(seconds, contacts);
    std::erase_if(alive, [](const Particle& particle) { return particle.age >= particle.lifetime; });
    Tell(contacts);
}

void Particles::Move(std::span<Particle> some, float seconds, ParticleContacts& contacts) const {
    const auto own = [&](Vector3 force) {
        return space == Space::Local ? transform.Rotation().Inverse() * force : force;
    };
    const float scale = Scale(), eddies = swirl * scale;
    const Vector3 pull = own({0, -Fall * gravity * scale * seconds, 0}), air = own(wind) * scale;
    const float kept = std::exp(-drag * seconds), taken = 1 - kept;
    const Vector3 push = pull * kept + air * taken;
    const auto drift = [=](Particle& particle, Vector3 pushed) {
        const Vector3 velocity = particle.velocity * kept + pushed;
        // By the mean of both speeds it comes equally far at every frame rate.
        particle.position += (particle.velocity + velocity) * (seconds / 2);
        particle.velocity = velocity;
        particle.age += seconds;
    };
    const bool isFollowed = layers != 0 || !watched.empty();
    if (!isFollowed && eddies == 0) {
        // Nearly all are so simple, and there are thousands of them.
        for (Particle& particle : some)
            drift(particle, push);
        return;
    }
    for (Particle& particle : some) {
        const Vector3 before = particle.position;
        drift(particle, push + EddyAt(particle) * (eddies * taken));
        if (isFollowed)
            contacts.Follow(particle, before);
    }
}

void Particles::EmitDue(float seconds, ParticleContacts& contacts) {
    const Vector3 origin = transform.Position(), from = std::exchange(lastOrigin, origin);
    // Each is born at its own moment of the frame; else a fast source would leave clumps.
    const auto bearAt = [&](float moment) {
        if (!Bear(Blend(from, origin, moment / seconds)))
            return false;
        Move({&alive.back(), 1}, seconds - moment, contacts);
        return true;
    };

    const float round = std::max(duration, ShortestRound);
    const float open = loops ? seconds : std::clamp(round - time, 0.0f, seconds);
    const float scale = std::max(transform.World().forward.Length(), 1e-6f);
    const float due = (rate + ratePerMetre * Distance(from, origin) / scale / seconds) * open;
    if (due > 0 && std::isfinite(due)) {
        for (float next = 1 - owed; next <= due && bearAt(next / due * open);)
            ++next;
        owed = std::fmod(owed + due, 1.0f);
    }

    const float end = time + seconds;
    for (const Burst& burst : bursts)
        for (float at = burst.time; at < end; at += round) {
            for (int left = burst.count; at >= time && left > 0 && bearAt(at - time);)
                --left;
            if (!loops)
                break;
        }

    time = loops ? std::fmod(end, round) : end;
    isEmitting = time <= round;
}

bool Particles::Bear(Vector3 origin) {
    if (std::ssize(alive) >= most)
        return false;
    Matrix place;
    if (space == Space::World) {
        place = transform.World();
        place.origin = origin;
    }
    alive.push_back({.position = place.Point(PointIn(source, random).Scaled(extent)),
                     .velocity = place.Vector(DirectionAt(angle, random)),
                     .lifetime = lifetime.Draw(random),
                     .size = size.Draw(random) * Scale(),
                     .roll = roll.Draw(random),
                     .spin = spin.Draw(random),
                     .floor = floor.value_or(origin.y)});
    alive.back().velocity *= speed.Draw(random);
    return true;
}

void Particles::Tell(const ParticleContacts& contacts) {
    // A listener may destroy what the next one would hear of.
    for (const ParticleTouch& touch : contacts.touches)
        if (touch.object && IsOn())
            Touched.Raise(touch);
    for (const ParticleEntry& entry : contacts.entries)
        if (entry.collider && IsOn())
            Entered.Raise(entry);
}

float Particles::Scale() const {
    return space == Space::Local ? 1 : transform.World().forward.Length();
}
