#pragma once

#include <map>
#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/look/Batch.h"
#include "engine/look/LampLikeness.h"
#include "engine/look/Layer.h"
#include "engine/look/MeshLikeness.h"

/// Keeps a likeness in the drawn world for each mesh and lamp that is on in the game in which it is made.
class Likenesses : public Visible::Viewer, public Layer {
public:
    explicit Likenesses(Store& store);

    /// Takes over all that has changed in the game. In one frame of many, what stands in a static batch may
    /// wait for its turn.
    void Update(bool isFrame);
    void Prepare(const Sight& sight) override;
    bool IsIn(const Drawn& drawn, const Sight& sight) const;
    /// Of the sight for which it was prepared last.
    std::size_t TrianglesIn(const Sight& sight) const;

    void Appear(Visible& visible) override;
    void Vanish(Visible& visible) override;

private:
    void UpdateBatches();
    /// Those that throw shadows join the purview.
    void ChooseLamps(Purview& purview);

    Store& store;
    std::vector<TransformWatch*> moved;
    std::map<Batch::Key, Batch> batches;
    std::vector<std::unique_ptr<MeshLikeness>> meshes;
    std::unordered_map<const Visible*, std::size_t> numbers;  // into meshes
    std::unordered_map<const Visible*, LampLikeness> lamps;
    /// They may belong into a batch.
    std::vector<Ref<Drawn>> newcomers;
    int materialsVersion = 0;
    int skeletonsMade = 0;
    unsigned moment = 0;
};
