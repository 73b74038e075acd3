#pragma once

#include <limits>

#include "engine/classes/ClassOf.h"
#include "engine/panels/Atlas.h"
#include "engine/panels/PanelPart.h"

/// Where something stands within the room it has. Fill takes all of it, or the middle if it has a size.
enum class Horizontal { Fill, Left, Centre, Right };
enum class Vertical { Fill, Top, Middle, Bottom };

/// The rectangle of an element. Every graphic and control has one; without any settings it fills its parent.
/// Below a Row, Column or Grid it stands where that puts it, otherwise at a side of its parent, or in the
/// middle.
///
/// Lengths are units of the canvas. What lies below has its place from the middle of this, x right, y up.
/// Code may move and turn elements through their transforms; that holds until the layout gives them another
/// place.
class Box : public PanelPart {
public:
    static void Describe(ClassOf<Box>& it);
    static constexpr float Unlimited = std::numeric_limits<float>::max();

    /// 0 is as large as what is in it.
    void SetSize(Vector2 size);
    Vector2 Size() const { return size; }
    /// Away from where the layout would put it.
    void SetOffset(Vector2 offset);
    Vector2 Offset() const { return offset; }
    /// How large the layout made it.
    Vector2 Extent() const { return extent; }
    Area Inside() const { return {extent * -0.5f, extent * 0.5f}; }
    /// The lower end, for the text of a card.
    Area Foot() const { return {extent * -0.5f, {extent.x / 2, foot - extent.y / 2}}; }
    /// Where pictures and bars go.
    Area PictureRoom() const {
        const Area content = Content();
        return {content.low + Vector2{0, foot}, content.high};
    }
    /// The part that its own text and the children in a row or column have.
    Area Content() const { return {extent * -0.5f + padding, extent * 0.5f - padding}; }

    Horizontal x = Horizontal::Fill;
    Vertical y = Vertical::Fill;
    Vector2 margin;       // free room to both sides, within the parent
    Vector2 padding;      // free room to both sides, around the content
    float foot = 0;       // height of its lower end, which pictures leave to the text
    float grow = 0;       // share of what a row or column has left
    int span = 1;         // columns of a grid
    bool loose = false;   // takes no part in its parent's row, column or grid
    bool onTop = false;   // drawn over all else on the canvas, also beyond masks
    double raisedAt = 0;  // what is on top covers all there that was raised before it

    /// For what is on top and beside its parent: takes the size of its content and goes above or below,
    /// wherever the canvas has room.
    void Float(Vertical side);

    /// The size it would like to have if it may be this wide.
    Vector2 Wanted(float width) const;
    /// Takes a place within this room of its parent, and gives all below it theirs.
    void Place(const Area& room);
    /// Becomes this large where it is, and gives all below it their places.
    void Spread(Vector2 extent);

private:
    std::vector<Box*> Arranged() const;

    Vector2 size, offset;
    Vector2 extent;
    /// Where the layout put it last.
    Vector2 place;
    bool isPlaced = false;
};
