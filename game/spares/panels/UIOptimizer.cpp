/*
 * Flattens a panel once, shortly after its first frame. Optimize waits for the layout, fixes the
 * children of a Column, collects the tagged elements at any depth, and moves them in name order
 * under one parent.
 */
#include "game/spares/panels/UIOptimizer.h"

#include <algorithm>

#include "engine/panels/Line.h"
#include "engine/text/Utf8.h"

namespace {

/// From now on it has this size and place, whatever is around it.
void Pin(SceneObject& element) {
    const Ref<Box> box = element.Get<Box>();
    if (!box)
        return;
    // The place is read before the alignment changes, and the present extent becomes a fixed size.
    // An element without a Box is left alone.
    const Vector3 place = element.transform.LocalPosition();
    box->x = Horizontal::Centre;
    box->y = Vertical::Middle;
    box->margin = {};
    box->SetSize(box->Extent());
    box->SetOffset({place.x, place.y});
}

// Names compare as text without regard to case, so "Item10" comes before "item2".
bool SortByNameAscending(const Ref<SceneObject>& a, const Ref<SceneObject>& b) {
    return LowerCase(a->Name()) < LowerCase(b->Name());
}

}  // namespace

void UIOptimizer::Describe(ClassOf<UIOptimizer>& it) {
    it.Field("tagToFind", &UIOptimizer::tagToFind);
    it.Field("newParentTransform", &UIOptimizer::newParentTransform);
    it.Field("waitSeconds", &UIOptimizer::waitSeconds);
}

void UIOptimizer::OnFirstFrame() {
    Start(Optimize());
}

Routine UIOptimizer::Optimize() {
    if (!newParentTransform)
        newParentTransform = object;
    // Even without a set time it waits one frame, so that the sizes and places it fixes are there
    // to read.
    if (waitSeconds > 0)
        co_await Seconds(static_cast<float>(waitSeconds));
    else
        co_await NextFrame();

    // The children are fixed before the column goes, since it is what arranged them until now.
    if (const Ref<Column> column = object.Get<Column>()) {
        for (const Ref<SceneObject>& child : object.Children())
            Pin(*child);
        column->Destroy();
    }
    // All are collected before any is moved, as moving them would change the lists of children
    // being walked. The stable sort keeps equal names in the order found.
    FindUIObjects(object);
    std::ranges::stable_sort(uiElements, SortByNameAscending);
    for (const Ref<SceneObject>& element : uiElements) {
        // Also those that are there already, since the last one to come lies on top.
        element->SetParent(nullptr);
        element->SetParent(newParentTransform);
        Pin(*element);
    }
}

// Goes down first, so a marked element comes after the marked ones inside it; both are taken.
void UIOptimizer::FindUIObjects(const SceneObject& parent) {
    for (const Ref<SceneObject>& child : parent.Children()) {
        FindUIObjects(*child);
        if (child->Tag() == tagToFind)
            uiElements.push_back(child);
    }
}
