#pragma once

#include <cstdint>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/objects/Cast.h"

class SceneObject;
enum class Inactive;

/// Finds objects and components anywhere in a game's scenes. The order of what is found is the same for all
/// players: first the objects that they share, by the number they share, then the others as they came.
class Index {
public:
    template <class T>
    std::vector<Ref<T>> FindAll(Inactive inactive) const {
        std::vector<Ref<T>> found;
        for (Component* component : FindComponents([](Component& one) { return bool(Cast<T>(one)); }, inactive))
            found.push_back(Cast<T>(*component));
        return found;
    }
    std::vector<Ref<SceneObject>> FindByName(std::string_view name, Inactive inactive) const;
    std::vector<Ref<SceneObject>> FindByTag(std::string_view tag, Inactive inactive) const;

    // For the lifecycle of objects and components.
    void Add(SceneObject& object);
    void Add(Component& component);
    void Remove(const SceneObject& object);
    void Remove(const Component& component);
    /// After the name or tag changed.
    void Update(const SceneObject& object);

private:
    /// Hashes beside the pointers, so that a search for a name reads no objects but those it finds.
    struct Entry {
        std::size_t name;
        std::size_t tag;
        SceneObject* object;
    };

    std::vector<Component*> FindComponents(bool (*suits)(Component&), Inactive inactive) const;

    /// What is removed leaves a gap, and many gaps are closed at once: both are cheap in a long list.
    template <class T>
    struct GapList {
        std::vector<T> entries;
        std::size_t gaps = 0;

        bool HasManyGaps() const { return gaps > 32 && gaps * 4 > entries.size(); }
    };

    GapList<Entry> objects;
    std::vector<GapList<Component*>> componentsByClass;
    /// For each question that was asked, what it said of each class. Asking costs more than finding.
    enum class Answer : std::uint8_t { Unknown, No, Yes };
    mutable std::unordered_map<bool (*)(Component&), std::vector<Answer>> answers;
    std::uint64_t count = 0;
};
