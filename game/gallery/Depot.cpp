/*
 * Hides all its shelves at first and shows the next one for each delivery, growing it to its own
 * size.
 */
#include "game/gallery/Depot.h"

#include "engine/time/Tween.h"

void Depot::Describe(ClassOf<Depot>& it) {
    it.Method("Receive", &Depot::Receive);
}

void Depot::OnCreated() {
    for (const Ref<SceneObject>& shelf : object.Children())
        shelf->SetActive(false);
}

void Depot::Receive() {
    // With 4 shelves, deliveries 1 to 4 fill places 0 to 3. The fifth gives 0 again, so all are
    // hidden before the first reappears.
    const std::size_t place = static_cast<std::size_t>(received++) % object.ChildCount();
    if (place == 0)
        OnCreated();
    const Ref<SceneObject> shelf = object.Child(place);
    shelf->SetActive(true);
    const Vector3 size = shelf->transform.LocalScale();
    Tween<float>(*shelf, "appear", 0.2f, 1, 0.4f, Ease::Out,
                 [shelf, size](float share, float) { shelf->transform.SetLocalScale(size * share); });
}
