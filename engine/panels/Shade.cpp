/*
 * Draws one plate over the whole canvas, however small its own box is, and catches pointers there;
 * letting go over it raises `Pressed`.
 */
#include "engine/panels/Shade.h"

#include "engine/panels/Canvas.h"

void Shade::Describe(ClassOf<Shade>& it) {
    it.Field("colour", &Shade::colour);
    it.Field("cut", &Shade::cut);
    it.Event("Pressed", &Shade::Pressed);
}

void Shade::Draw(Painter& painter, const Box&) {
    const Vector2 half = object.GetAbove<Canvas>()->Extent() * 0.5f;
    // Drawing happens in the coordinates of this element, so the corners of the canvas are brought
    // into them by the inverse of its place.
    const Matrix toElement = painter.ground.place.Inverse();
    const Vector3 low = toElement.Point({-half.x, -half.y, 0}), high = toElement.Point({half.x, half.y, 0});
    const Area all{{low.x, low.y}, {high.x, high.y}};
    painter.Plate(all, cut, colour.Or({0, 0, 0, 0}));
    painter.Catch(all);
    // What stands on it is no part of it.
    painter.ground.control = {};
}

void Shade::Release(Vector2, bool isOver) {
    if (isOver)
        Pressed.Raise();
}
