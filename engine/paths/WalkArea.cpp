/*
 * Gathers the surfaces inside a box, bakes them into ground for one kind of agent and hands that
 * to the shared Paths. A new ground is made apart from the one in use: surveyed, cut into tiles,
 * perhaps filled with tiles from a file or the old ground, then baked. Only after that does it
 * take the old one's place, so an exception on the way leaves the old ground as it was. At the
 * start a file is worked through on another thread, and Receive takes in the result.
 */
#include "engine/paths/WalkArea.h"

#include <chrono>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <stdexcept>

#include "engine/Game.h"
#include "engine/content/Content.h"
#include "engine/data/PendingFile.h"
#include "engine/log/Log.h"
#include "engine/objects/Contain.h"
#include "engine/objects/Find.h"
#include "engine/paths/Paths.h"
#include "engine/paths/SolidSource.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/time/Routine.h"

namespace {

/// On a thread of its own.
MeasuredGround Measure(std::shared_ptr<WalkGround> ground, std::ifstream file, std::vector<Blocker> blockers,
                       Workers& workers) {
    // Cut goes first, as Recall fills only tiles that are already there; Bake then does those that
    // the file did not match. What is thrown here comes out of the future in Receive.
    ground->Cut();
    ground->Recall(std::string(std::istreambuf_iterator<char>(file), {}));
    ground->Bake(workers);
    MeasuredGround measured{ground, nullptr, std::make_unique<std::vector<Blocker>>(std::move(blockers))};
    // The blockers lie on the heap, so they keep their address when `measured` is moved to the
    // caller.
    measured.mesh = std::make_unique<WalkMesh>(ground->kind, *measured.blockers, workers);
    measured.mesh->Replace(nullptr, std::move(ground));
    return measured;
}

}  // namespace

void WalkArea::Describe(ClassOf<WalkArea>& it) {
    it.RunsAfter<Collider>();  // which has no size before it is on
    it.Field("kind", &WalkArea::kind);
    it.Field("centre", &WalkArea::centre);
    it.Field("size", &WalkArea::size);
    it.Field("layers", &WalkArea::layers);
    it.Field("usesColliders", &WalkArea::usesColliders);
    it.Field("baked", &WalkArea::baked);
    it.Field("bakesAtStart", &WalkArea::bakesAtStart);
    it.Method("Bake", &WalkArea::Bake);
}

void WalkArea::Bake() {
    const std::shared_ptr<WalkGround> next = Cut();
    next->Bake(Paths::instance->workers);
    Use(next);
}

// The surroundings are surveyed once, before the first wait, so what moves in later frames is not
// seen.
Routine WalkArea::BakeInTurns() {
    using Clock = std::chrono::steady_clock;
    // Counts only when Paths waits for tiles: 40 due tiles then take three frames, with 16, 16 and
    // 8.
    constexpr std::size_t TilesInAFrame = 16;
    constexpr std::chrono::milliseconds ShareOfFrame(8);
    Paths& paths = *Paths::instance;
    const std::shared_ptr<WalkGround> next = Cut();
    for (bool isDone = false; !isDone;) {
        co_await NextFrame();
        if (paths.waitsForTiles) {
            // Not by the clock: every run is to be the same.
            isDone = next->Bake(paths.workers, TilesInAFrame);
            continue;
        }
        // The clock is read only between rounds, so each frame bakes at least one round and may
        // run past its share.
        const Clock::time_point end = Clock::now() + ShareOfFrame;
        do
            isDone = next->Bake(paths.workers, static_cast<std::size_t>(paths.workers.Count()));
        while (!isDone && Clock::now() < end);
    }
    Use(next);
}

void WalkArea::Mend() {
    // A start from a file sets `ground` only in Receive, so this comes before the look at it.
    Paths::instance->Settle(kind.name);
    if (!ground)
        return;
    const std::shared_ptr<WalkGround> next = Cut();
    next->TakeOver(*ground);
    next->Bake(Paths::instance->workers);
    Use(next);
}

std::string WalkArea::Save() const {
    Paths::instance->Settle(kind.name);
    if (!ground)
        throw std::runtime_error("there is nothing to save before it was baked");
    return ground->Save();
}

std::size_t WalkArea::CountBaked() const {
    Paths::instance->Settle(kind.name);
    return ground ? ground->bakedHere : 0;
}

// Recall throws before Use is reached. Sound bytes for another box or other measures of the kind
// spare nothing, and all tiles are baked.
void WalkArea::Load(std::string_view bytes) {
    const std::shared_ptr<WalkGround> next = Cut();
    next->Recall(bytes);
    next->Bake(Paths::instance->workers);
    Use(next);
}

void WalkArea::BakeFile() {
    if (baked.IsNone())
        throw std::runtime_error("the area has no name for what it bakes");
    Bake();
    const std::filesystem::path file = Game::Current()->content.PathOf(baked.File());
    std::filesystem::create_directories(file.parent_path());
    PendingFile pending(file.string());
    pending.Write(Save());
    pending.Finish();
}

// Ground kept from the last time goes back as it was, with no look at what has changed since.
void WalkArea::OnEnabled() {
    if (ground)
        Paths::instance->Replace(nullptr, ground);
    else if ((baked.IsNone() || !BeginWithFile()) && bakesAtStart)
        Bake();
}

void WalkArea::OnDisabled() {
    Paths::instance->Forget(*this);
    if (ground)
        Paths::instance->Replace(ground, nullptr);
}

std::shared_ptr<WalkGround> WalkArea::Survey() const {
    if (!kind.IsSound())
        throw std::runtime_error("agents can't have such a radius, height, step or slope");
    const std::uint32_t mask = FindLayers();
    return std::make_shared<WalkGround>(kind, FindBox(), mask, Collect(mask));
}

std::shared_ptr<WalkGround> WalkArea::Cut() const {
    Paths::instance->Settle(kind.name);
    std::shared_ptr<WalkGround> next = Survey();
    next->Cut();
    return next;
}

WalkBox WalkArea::FindBox() const {
    // The object's rotation is left out. At the origin, a size of 200, 100, 200 reaches from -100,
    // -50, -100 to 100, 50, 100.
    const Vector3 middle = transform.Position() + centre;
    const WalkBox box{middle - size * 0.5f, middle + size * 0.5f};
    if (!box.IsSound())
        throw std::runtime_error("the area needs a box of a sensible size");
    return box;
}

std::uint32_t WalkArea::FindLayers() const {
    std::uint32_t mask = layers.empty() ? ~0u : 0;
    for (const std::string& name : layers) {
        const int layer = Game::Current()->content.Layer(name);
        if (layer < 0)
            throw std::runtime_error("there is no layer " + name);
        mask |= 1u << layer;
    }
    return mask;
}

WalkTriangles WalkArea::Collect(std::uint32_t mask) const {
    WalkTriangles all;
    std::uint32_t body = 0;
    const auto add = [&](const Component& component, const WalkSource& source) {
        if (!component.IsEnabled() || !(mask >> component.object.layer & 1))
            return;
        // Corners count from the first point of their own source, so they are shifted: after 8
        // points, corner 0 becomes 8. An unsound source is dropped before anything of it gets into
        // `all`.
        const std::size_t first = all.points.size();
        try {
            WalkTriangles own;
            source.AddTriangles(own);
            if (!own.IsSound())
                throw std::runtime_error("a point of it is missing or no number");
            for (const std::uint32_t corner : own.corners)
                all.corners.push_back(static_cast<std::uint32_t>(first) + corner);
            all.points.insert(all.points.end(), own.points.begin(), own.points.end());
            all.walkable.insert(all.walkable.end(), own.walkable.begin(), own.walkable.end());
            // Only the new entries get this source's number: with 12 triangles there and 8 more,
            // those are 12 to 19.
            all.bodies.resize(all.walkable.size(), body++);
        } catch (const std::exception& error) {
            LogError(component.Path() + ": nobody can walk on this: " + error.what());
        }
    };
    for (const Ref<WalkSource>& source : FindAll<WalkSource>())
        add(dynamic_cast<const Component&>(*source), *source);
    // What a body moves would be baked where it happens to stand.
    if (usesColliders)
        for (const Ref<Collider>& collider : FindAll<Collider>())
            if (!collider->IsTrigger() && !collider->object.GetAbove<RigidBody>())
                add(*collider, SolidSource(*collider));
    return all;
}

void WalkArea::Use(std::shared_ptr<const WalkGround> next) {
    // `ground` must still be the old one here, so that Paths learns what is replaced. While the
    // area is off, the new one waits for OnEnabled.
    if (IsOn())
        Paths::instance->Replace(ground, next);
    ground = std::move(next);
}

bool WalkArea::BeginWithFile() {
    try {
        std::ifstream file(Game::Current()->content.PathOf(baked.File()), std::ios::binary);
        if (!file)
            throw std::runtime_error("it is missing");
        Paths& paths = *Paths::instance;
        // Survey runs on the calling thread, as it reads the objects of the scene; the other
        // thread gets its result and a list of blockers of its own. True means only that it has
        // begun: damage in the file shows up in Receive.
        paths.Expect(*this, std::async(std::launch::async, Measure, Survey(), std::move(file),
                                       paths.Blockers(), std::ref(paths.workers)));
        return true;
    } catch (const std::exception& error) {
        LogError(Path() + ": " + baked.File() + " can't be used: " + error.what());
        return false;
    }
}

void WalkArea::Receive(std::future<MeasuredGround> measured) {
    try {
        MeasuredGround next = measured.get();
        ground = next.ground;
        Paths::instance->Add(std::move(next));
    } catch (const std::exception& error) {
        LogError(Path() + ": " + baked.File() + " can't be used: " + error.what());
        if (bakesAtStart)
            Contain(*this, "Bake", [this] { Bake(); });
    }
}
