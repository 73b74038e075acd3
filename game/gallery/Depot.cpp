#include "game/gallery/Store.h"

#include "engine/time/Tween.h"

void Store::Describe(ClassOf<Store>& it) { it.Method("Receive", &Store::Receive); }

void Store::OnCreated() {
    for (const Ref<SceneObject>& shelf : object.Children())
        shelf->SetActive(false);
}

void Store::Receive() {
    const std::size_t place = static_cast<std::size_t>(received++) % object.ChildCount();
    if (place == 0)
        OnCreated();
    const Ref<SceneObject> shelf = object.Child(place);
    shelf->SetActive(true);
    const Vector3 size = shelf->transform.LocalScale();
    Tween<float>(*shelf, "appear", 0.2f, 1, 0.4f, Ease::Out,
                 [shelf, size](float share, float) { shelf->transform.SetLocalScale(size * share); });
}
