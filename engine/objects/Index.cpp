/*
 * Keeps lists of objects and of components by class, so that searches needn't walk the scene
 * trees. Each object and component remembers its place in its list, which makes removal direct:
 * the slot is emptied, and the list is closed up only once it has many gaps. Searches therefore
 * skip empty slots, and sort what they found before returning it.
 */
#include "engine/objects/Index.h"

#include <algorithm>
#include <functional>
#include <tuple>

#include "engine/objects/SceneObject.h"

namespace {

std::size_t Hash(std::string_view text) {
    return std::hash<std::string_view>()(text);
}

auto OrderOf(const SceneObject& object) {
    // False sorts before true, so objects with a shared number come first, by that number, and the
    // rest follow by their own. Shared numbers 7, 0 and 2 come out as 2, 7, 0.
    return std::tuple(object.sharedNumber == 0, object.sharedNumber, object.Number());
}

bool Counts(const SceneObject& object, Inactive inactive) {
    return inactive == Inactive::Include || object.IsActive();
}

std::vector<Ref<SceneObject>> InOrder(std::vector<SceneObject*>& found) {
    std::ranges::sort(found, {}, [](const SceneObject* object) { return OrderOf(*object); });
    return {found.begin(), found.end()};
}

}  // namespace

std::vector<Ref<SceneObject>> Index::FindByName(std::string_view name, Inactive inactive) const {
    std::vector<SceneObject*> found;
    const std::size_t hash = Hash(name);
    // The hash rules out most entries without touching the object; the name is compared too, since
    // different names can have the same hash. An emptied entry keeps its hash, hence the check for
    // null.
    for (const Entry& entry : objects.entries)
        if (entry.name == hash && entry.object && entry.object->Name() == name &&
            Counts(*entry.object, inactive))
            found.push_back(entry.object);
    return InOrder(found);
}

std::vector<Ref<SceneObject>> Index::FindByTag(std::string_view tag, Inactive inactive) const {
    std::vector<SceneObject*> found;
    const std::size_t hash = Hash(tag);
    for (const Entry& entry : objects.entries)
        if (entry.tag == hash && entry.object && entry.object->Tag() == tag &&
            Counts(*entry.object, inactive))
            found.push_back(entry.object);
    return InOrder(found);
}

std::vector<Component*> Index::FindComponents(bool (*suits)(Component&), Inactive inactive) const {
    std::vector<Component*> found;
    // Answers are kept for each test function and class, so a test must depend on the component's
    // class alone, not on its state.
    std::vector<Answer>& known = answers[suits];
    known.resize(componentsByClass.size());
    for (std::size_t number = 0; number < known.size(); ++number) {
        const std::vector<Component*>& ofClass = componentsByClass[number].entries;
        if (known[number] == Answer::Unknown) {
            // One component stands for its whole class. While a class has none, its answer stays
            // unknown and is sought again at the next search.
            const auto first =
                std::ranges::find_if(ofClass, [](const Component* one) { return one != nullptr; });
            if (first != ofClass.end())
                known[number] = suits(**first) ? Answer::Yes : Answer::No;
        }
        if (known[number] != Answer::Yes)
            continue;
        for (Component* component : ofClass)
            if (component && Counts(component->object, inactive))
                found.push_back(component);
    }
    std::ranges::sort(found, {}, [](const Component* component) {
        return std::tuple(OrderOf(component->object), component->number);
    });
    return found;
}

void Index::Add(SceneObject& object) {
    // Objects and components draw from the same counter, so a later one has the higher number.
    object.number = ++count;
    object.indexPlace = objects.entries.size();
    objects.entries.push_back({Hash(object.Name()), Hash(object.Tag()), &object});
}

void Index::Add(Component& component) {
    const auto number = static_cast<std::size_t>(component.Class().Number());
    if (number >= componentsByClass.size())
        componentsByClass.resize(number + 1);
    auto& ofClass = componentsByClass[number].entries;
    component.number = ++count;
    component.indexPlace = ofClass.size();
    ofClass.push_back(&component);
}

void Index::Remove(const SceneObject& object) {
    // Needs the object still in its scene: without one this returns early, and the entry would go
    // on pointing to it.
    if (!object.GetScene())
        return;
    // Emptied rather than erased, which keeps the places of all other objects valid.
    objects.entries[object.indexPlace].object = nullptr;
    ++objects.gaps;
    if (!objects.HasManyGaps())
        return;
    std::erase_if(objects.entries, [](const Entry& entry) { return !entry.object; });
    objects.gaps = 0;
    // Closing the gaps has moved entries forward, so every place is written again; a wrong one
    // would make Remove or Update hit another object's entry.
    for (std::size_t i = 0; i < objects.entries.size(); ++i)
        objects.entries[i].object->indexPlace = i;
}

void Index::Remove(const Component& component) {
    if (!component.object.GetScene())
        return;
    auto& ofClass = componentsByClass[static_cast<std::size_t>(component.Class().Number())];
    ofClass.entries[component.indexPlace] = nullptr;
    ++ofClass.gaps;
    if (!ofClass.HasManyGaps())
        return;
    // Keeps the order of the others, whose places are then renewed as for objects.
    std::erase(ofClass.entries, nullptr);
    ofClass.gaps = 0;
    for (std::size_t i = 0; i < ofClass.entries.size(); ++i)
        ofClass.entries[i]->indexPlace = i;
}

void Index::Update(const SceneObject& object) {
    if (!object.GetScene())
        return;
    // Has to follow a change of name or tag, or searches would compare with the old hashes and
    // miss the object.
    Entry& entry = objects.entries[object.indexPlace];
    entry.name = Hash(object.Name());
    entry.tag = Hash(object.Tag());
}
