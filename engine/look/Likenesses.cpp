/*
 * Keeps the drawn world in step with the game. Appear and Vanish add and drop likenesses as things
 * go on and off, Update takes over moves and other changes and then fills the static batches, and
 * Prepare readies all of it for one sight. Meshes lie in a dense list, with a map from each
 * component to its number there; both must change together. Newcomers wait in a queue until the
 * store is complete, and only then can they join a batch.
 */
#include "engine/look/Likenesses.h"

#include "engine/animation/Animation.h"
#include "engine/maths/Numbers.h"
#include "engine/objects/Contain.h"
#include "engine/objects/Find.h"
#include "engine/scenery/GameScreen.h"
#include "engine/scenery/Materials.h"
#include "engine/scenery/StaticBatch.h"

namespace {

/// What stands in a static batch hardly ever changes, so only one in so many is looked at in each frame.
constexpr std::size_t BatchTurns = 8;

}  // namespace

Likenesses::Likenesses(Store& store) : store(store) {
    for (const Ref<Visible>& visible : FindAll<Visible>())
        if (visible->IsOn())
            Appear(*visible);
}

void Likenesses::Appear(Visible& visible) {
    if (const Ref<Lamp> lamp = Cast<Lamp>(visible)) {
        lamps.try_emplace(&visible, *lamp, store, moved);
    } else if (Cast<StaticBatch>(visible)) {
        // A batch may be switched on after the things below it, so they are queued again to get
        // their chance to join.
        for (const Ref<Drawn>& below : visible.object.GetAllBelow<Drawn>())
            newcomers.push_back(below);
    } else if (const Ref<Drawn> drawn = Cast<Drawn>(visible); drawn && !numbers.contains(&visible)) {
        std::unique_ptr<MeshLikeness> likeness = MeshLikeness::Of(*drawn, store, moved);
        if (!likeness)
            return;
        // The number is the size before the push, which is the index that the likeness is about to
        // get.
        numbers[&visible] = meshes.size();
        meshes.push_back(std::move(likeness));
        newcomers.push_back(drawn);
    }
}

void Likenesses::Vanish(Visible& visible) {
    lamps.erase(&visible);
    const auto found = numbers.find(&visible);
    if (found == numbers.end())
        return;
    const std::size_t number = found->second;
    // The last mesh fills the gap, so its number must be changed before the swap. If A goes from
    // A, B, C, then C gets number 0 and the list becomes C, B. If the last one itself goes, it is
    // only swapped with itself.
    numbers[&meshes.back()->drawn] = number;
    std::swap(meshes[number], meshes.back());
    meshes.pop_back();
    numbers.erase(found);
}

void Likenesses::Update(bool isFrame) {
    ++moment;
    // Places come first, so that the meshes and batches below work with the new ones. The cast
    // holds because only likenesses are given this list.
    for (TransformWatch* watch : moved) {
        static_cast<Likeness*>(watch)->Follow();
        watch->Reset();
    }
    moved.clear();
    const bool materialsChanged =
        std::exchange(materialsVersion, materials->Version()) != materials->Version();
    const bool skeletonsCame =
        std::exchange(skeletonsMade, animation->SkeletonsMade()) != animation->SkeletonsMade();
    const bool concernsAll = materialsChanged || skeletonsCame;
    for (std::size_t i = 0; i < meshes.size(); ++i) {
        const std::unique_ptr<MeshLikeness>& likeness = meshes[i];
        // With 20 batched meshes at moment 3, numbers 5 and 13 have their turn. New materials or
        // skeletons concern all at once, and so does an update outside a frame.
        if (isFrame && !concernsAll && likeness->batch && (i + moment) % BatchTurns != 0)
            continue;
        likeness->Update(materialsChanged, skeletonsCame);
        if (likeness->batch && likeness->batch->Layer() != likeness->drawn.object.layer)
            likeness->batch->Remove(*likeness);
    }
    UpdateBatches();
}

void Likenesses::UpdateBatches() {
    if (!store.IsComplete())
        return;
    for (const Ref<Drawn>& drawn : std::exchange(newcomers, {})) {
        // It may have vanished while it waited, or be queued twice; the second time it already has
        // a batch and is passed over.
        const auto found = numbers.find(drawn.Get());
        if (found == numbers.end())
            continue;
        MeshLikeness& likeness = *meshes[found->second];
        const Ref<StaticBatch> root = drawn->object.GetAbove<StaticBatch>();
        if (likeness.batch || !root || !root->IsOn() || !likeness.CanJoin())
            continue;
        const Batch::Key key = Batch::Key::Of(likeness);
        batches.try_emplace(key, store, key).first->second.Add(likeness);
    }
    std::erase_if(batches, [](const auto& entry) { return entry.second.IsEmpty(); });
    for (auto& [key, batch] : batches)
        Contain("joining a static batch", [&] { batch.Update(); });
}

void Likenesses::Prepare(const Sight& sight) {
    if (gameScreen->isCovered && !store.IsComplete())
        return;
    // The order matters: choosing lamps adds the shadow-throwing ones to the purview that batches
    // and meshes then consult, and a mesh asks its batch whether that stands in for it.
    Purview purview(sight);
    ChooseLamps(purview);
    for (auto& [key, batch] : batches)
        batch.Face(purview);
    for (const std::unique_ptr<MeshLikeness>& likeness : meshes)
        likeness->Face(purview, moment);
}

void Likenesses::ChooseLamps(Purview& purview) {
    // With about twice as many overlapping, the library's lists run over, and whole slices of the picture go
    // dark.
    constexpr std::size_t MostLit = 48;
    std::vector<std::pair<float, LampLikeness*>> byWeight;
    for (auto& [lamp, likeness] : lamps)
        byWeight.emplace_back(likeness.Weight(purview), &likeness);
    // Heaviest first, so the index below is a lamp's rank. Weight never gives a value that is no
    // number, which would upset the sorting.
    std::ranges::sort(byWeight, std::greater<>());

    // Each of a plain picture's lamps costs time at every corner in it. Those that hardly show fade away, and
    // so do those that must give way to others, for which there is some room left.
    constexpr std::size_t MostLitPlainly = 8;
    constexpr float Faintest = 0.02f;
    std::vector<Paints::PlainLamp> chosen;
    for (std::size_t i = 0; i < byWeight.size(); i++) {
        const auto [weight, likeness] = byWeight[i];
        // Fade runs for every lamp of a plain picture, even once the list is full, so that shares
        // keep moving. The second factor dims faint lamps: weight 0.02 gives 0, 0.03 gives a half,
        // and 0.04 or more gives 1.
        if (!store.isPlain)
            likeness->Face(purview.sight, weight > 0 && i < MostLit);
        else if (const float share =
                     likeness->Fade(weight > 0, i < MostLitPlainly) * Clamp01(weight / Faintest - 1);
                 share > 0 && chosen.size() < Paints::MostLamps)
            chosen.push_back(likeness->Plain(share));
        if (likeness->ThrowsShadows())
            purview.spots.push_back(likeness->Spot());
    }
    if (store.isPlain)
        store.paints.SetLamps(std::move(chosen));
}

bool Likenesses::IsIn(const Drawn& drawn, const Sight& sight) const {
    const auto found = numbers.find(&drawn);
    return found != numbers.end() && meshes[found->second]->IsIn(sight);
}

std::size_t Likenesses::TrianglesIn(const Sight& sight) const {
    std::size_t count = 0;
    for (const auto& [key, batch] : batches)
        count += batch.TrianglesIn(sight);
    for (const std::unique_ptr<MeshLikeness>& likeness : meshes)
        count += likeness->TrianglesIn(sight);
    return count;
}
