#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/objects/SceneObject.h"

/// All that a lesson brings into the world, and changes there, goes through its stage, which takes it back at
/// once: when the lesson is over or skipped, and when the player leaves.
///
///     const Ref<SceneObject> bug = stage.Bring("BugModel2AI", place);
///     stage.Show(signpost);
///     stage.Set(*AppSettings::instance, &AppSettings::contextualBasicStructuresEnabled, false);
class Stage {
public:
    Stage() = default;
    Stage(const Stage&) = delete;

    /// From a template. What others would see belongs to the room.
    Ref<SceneObject> Bring(const std::string& name, Vector3 position, Quaternion rotation = {});
    /// Takes away what another has made.
    void Adopt(const Ref<SceneObject>& thing);
    /// Or hides it.
    void Show(const Ref<SceneObject>& thing, bool on = true);
    /// Whoever changes it meanwhile, such as the player in the settings, has the last word.
    template <class C, class B, class T>
    void Set(C& owner, T B::*field, std::type_identity_t<T> value);
    /// How to take back anything else.
    void Afterwards(std::function<void()> undo) { steps.push_back(std::move(undo)); }

    /// The last change is taken back first. What has gone by itself needs nothing.
    void Clear();

private:
    std::vector<std::function<void()>> steps;
};

template <class C, class B, class T>
void Stage::Set(C& owner, T B::*field, std::type_identity_t<T> value) {
    const T before = std::exchange(owner.*field, value);
    Afterwards([owner = Ref<C>(owner), field, value, before] {
        if (owner && (*owner).*field == value)
            (*owner).*field = before;
    });
}
