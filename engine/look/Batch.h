#pragma once

#include <memory>
#include <vector>

#include "engine/look/Figure.h"
#include "engine/look/Purview.h"

class MeshLikeness;

/// Neighbours that stand still, joined into one mesh with a part for each paint. It holds their coarsest
/// levels only, which keeps it small, and stands in for them from where none needs a finer one.
class Batch {
public:
    /// What its members have in common.
    struct Key {
        static Key Of(const MeshLikeness& likeness);

        int column, row;
        int layer;
        bool castsShadows, receivesShadows;
        Outfit::Turn turn;

        auto operator<=>(const Key&) const = default;
    };

    Batch(Store& store, const Key& key) : store(store), key(key) {}

    void Add(MeshLikeness& member);
    void Remove(MeshLikeness& member);
    bool IsEmpty() const { return members.empty(); }
    int Layer() const { return key.layer; }

    /// Once a frame. Joining takes milliseconds, so after a change it waits for more of them, while its
    /// members are drawn one by one.
    void Update();

    /// Before its members do.
    void Face(const Purview& purview);
    bool StandsIn() const { return standsIn; }
    std::size_t TrianglesIn(const Sight& sight) const;

private:
    void Join();
    void Split();

    Store& store;
    Key key;
    std::vector<MeshLikeness*> members;
    std::unique_ptr<Figure> figure;
    filament::Box box;
    float finerReach = 0;
    int framesToWait = 1;  // 0 once it is joined
    bool standsIn = false;
};
