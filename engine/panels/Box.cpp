/*
 * Lays out the tree of elements from the outside in. Spread fixes the extent of a box and hands
 * its children either to its Arrangement or to their own Place, which ends in Spread again. Wanted
 * answers the opposite question, how much room the content asks for, and Place and Float use it
 * where no fixed size is set.
 */
#include "engine/panels/Box.h"

#include <algorithm>
#include <utility>

#include "engine/panels/Arrangement.h"
#include "engine/panels/Canvas.h"
#include "engine/panels/Graphic.h"
#include "engine/panels/Plate.h"
#include "engine/panels/Scroll.h"

namespace {

/// None when it stands on no plate.
Ref<Box> OutermostPlate(const Box& element) {
    // The walk goes on up to the root, so with nested plates the highest one wins.
    Ref<Box> outermost;
    for (Ref<SceneObject> above = element.object.Parent(); above; above = above->Parent())
        if (above->Get<Plate>())
            outermost = above->Get<Box>();
    return outermost;
}

}  // namespace

void Box::Describe(ClassOf<Box>& it) {
    it.Field("size", &Box::size);
    it.Field("offset", &Box::offset);
    it.Field("x", &Box::x);
    it.Field("y", &Box::y);
    it.Field("margin", &Box::margin);
    it.Field("padding", &Box::padding);
    it.Field("foot", &Box::foot);
    it.Field("grow", &Box::grow);
    it.Field("span", &Box::span);
    it.Field("loose", &Box::loose);
    it.Field("onTop", &Box::onTop);
    it.Method("SetSize", &Box::SetSize);
    it.Method("SetOffset", &Box::SetOffset);
}

void Box::SetSize(Vector2 to) {
    size = to;
    Touch();
}

void Box::SetOffset(Vector2 to) {
    if (std::exchange(offset, to) != to)
        Touch();
}

// Needs a parent with a Box and a Canvas further up, as both are used at once. The result is
// stored as size and offset, so the next layout applies it.
void Box::Float(Vertical side) {
    constexpr float Gap = 12, WidestShare = 0.6f;
    const Ref<Box> owner = object.Parent()->Get<Box>();
    const Ref<Canvas> canvas = object.GetAbove<Canvas>();
    const Vector2 half = canvas->Extent() * 0.5f;
    Area sides{half * -1.0f, half};
    float widest = half.x * 2 * WidestShare;
    // On the screen, other panels stand beside this one, perhaps before it.
    if (const Ref<Box> panel = canvas->onScreen ? OutermostPlate(*owner) : nullptr) {
        const float middle = canvas->transform.PointToLocal(panel->transform.Position()).x;
        widest = std::min(panel->Extent().x, half.x * 2);
        sides.low.x = std::max(sides.low.x, middle - widest / 2);
        sides.high.x = std::min(sides.high.x, middle + widest / 2);
    }
    const Vector2 own = Wanted(widest);
    const Vector3 at = canvas->transform.PointToLocal(owner->transform.Position());
    // The distance between both middles: an owner 60 high and a content 100 high give 80 + 12 =
    // 92. With the owner at y 400 and half.y 500, the top would be at 542, so it doesn't fit
    // above.
    const float way = (owner->Extent().y + own.y) / 2 + Gap;
    const bool fitsAbove = at.y + way + own.y / 2 <= half.y, fitsBelow = at.y - way - own.y / 2 >= -half.y;
    // The side asked for wins if it fits, and also if neither does.
    const bool isAbove = side == Vertical::Top ? fitsAbove || !fitsBelow : fitsAbove && !fitsBelow;
    // How far the middle may go without crossing the sides. It is 0 when the content is wider than
    // they are, which centres it between them.
    const float slack = std::max(sides.Size().x - own.x, 0.0f) / 2, middle = (sides.low.x + sides.high.x) / 2;
    SetSize(own);
    SetOffset({std::clamp(at.x, middle - slack, middle + slack) - at.x, isAbove ? way : -way});
}

std::vector<Box*> Box::Arranged() const {
    std::vector<Box*> boxes;
    for (const Ref<SceneObject>& child : object.Children())
        if (child->IsActiveSelf())
            if (const Ref<Box> box = child->Get<Box>(); box && !box->loose && !box->onTop)
                boxes.push_back(box.Get());
    return boxes;
}

// A size that is set wins for its own axis. Graphics and the arrangement share the same room, so
// the largest counts, not the sum. With a padding of 20 and a width of 400 they are asked about
// 360; an answer of 300 by 50 becomes 340 by 90. Children count only through an arrangement.
Vector2 Box::Wanted(float width) const {
    if (size.x > 0 && size.y > 0)
        return size;
    const float room = std::max((size.x > 0 ? size.x : width) - 2 * padding.x, 0.0f);
    Vector2 content;
    const auto include = [&](Vector2 part) {
        content = {std::max(content.x, part.x), std::max(content.y, part.y)};
    };
    for (const Ref<Graphic>& graphic : object.GetAll<Graphic>())
        include(graphic->Wanted(room));
    if (const Ref<Arrangement> arrangement = object.Get<Arrangement>())
        include(arrangement->Wanted(Arranged(), room));
    return {size.x > 0 ? size.x : content.x + 2 * padding.x, size.y > 0 ? size.y : content.y + 2 * padding.y};
}

void Box::Place(const Area& room) {
    const Vector2 low = room.low + margin, high = room.high - margin, free = high - low;
    extent = {size.x > 0 ? size.x : free.x, size.y > 0 ? size.y : free.y};
    // Width comes before height, since the wanted height depends on the final width. Only the
    // width is cut to the free room; the height may go beyond it.
    if (x != Horizontal::Fill && size.x == 0)
        extent.x = std::min(Wanted(free.x).x, free.x);
    if (y != Vertical::Fill && size.y == 0)
        extent.y = Wanted(extent.x).y;

    Vector2 middle = (low + high) * 0.5f;
    if (x == Horizontal::Left)
        middle.x = low.x + extent.x / 2;
    else if (x == Horizontal::Right)
        middle.x = high.x - extent.x / 2;
    if (y == Vertical::Top)
        middle.y = high.y - extent.y / 2;
    else if (y == Vertical::Bottom)
        middle.y = low.y + extent.y / 2;
    middle += offset;
    // Compared with the last place from the layout, not with the transform, so that a move made by
    // other code survives until the layout itself changes its mind. The depth is left alone.
    if (!isPlaced || middle != place)
        transform.SetLocalPosition({middle.x, middle.y, transform.LocalPosition().z});
    place = middle;
    isPlaced = true;
    Spread(extent);
}

void Box::Spread(Vector2 to) {
    extent = to;
    const Ref<Arrangement> arrangement = object.Get<Arrangement>();
    if (arrangement)
        arrangement->Place(Arranged(), Content());
    // With an arrangement, only loose children and those on top are placed here. They get the
    // whole inside, without the padding.
    for (const Ref<SceneObject>& child : object.Children())
        if (child->IsActiveSelf())
            if (const Ref<Box> box = child->Get<Box>(); box && (!arrangement || box->loose || box->onTop))
                box->Place(Inside());
    if (const Ref<Scroll> scroll = object.Get<Scroll>())
        scroll->MakeRoomForBar();
}
