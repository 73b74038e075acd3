#include "engine/panels/Plate.h"

#include <algorithm>

#include "engine/panels/Control.h"

void Plate::Describe(ClassOf<Plate>& it) {
    it.Field("look", &Plate::look);
    it.Field("lamp", &Plate::lamp);
    it.Field("masks", &Plate::masks);
    it.Field("colour", &Plate::colour);
}

void Plate::SetColour(const Tint& to) {
    if (std::exchange(colour, to) != to)
        Touch();
}

Tone Plate::ToneIn(ControlState state, const Theme& theme) const {
    Tone tone = theme.ToneOf(look, state);
    if (state == ControlState::Normal) {
        tone.faceTop = colour.Or(tone.faceTop);
        tone.faceLow = colour.Or(tone.faceLow);
    }
    return tone;
}

void Plate::Draw(Painter& painter, const Box& box) {
    Painter::Ground& ground = painter.ground;
    ground.tone =
        Blend(ToneIn(ground.before, painter.theme), ToneIn(ground.state, painter.theme), ground.change);
    const Area area = box.Inside();
    // Before it shrinks, or else a press on its rim would end beside it.
    painter.Catch(area);
    // Plates on a control come closer with it.
    if (ground.control && &ground.control->object == &object) {
        const float scale = ground.tone.scale;
        ground.place = ground.place * Matrix::Place({0, 0, -ground.tone.lift}, {}, {scale, scale, 1});
    }

    const Tone& tone = painter.ground.tone;
    const float cut = painter.theme.CutOf(look), line = tone.line;
    if (line > 0)
        painter.Plate(area, cut, {tone.edgeTop, tone.edgeLow});
    // The inner corner is cut less, so that the edge is as wide there as elsewhere.
    const Area face{area.low + Vector2{line, line}, area.high - Vector2{line, line}};
    const float innerCut = std::max(cut - line * 0.586f, 0.0f);
    painter.Plate(face, innerCut, {tone.faceTop, tone.faceLow});
    if (const Area foot = box.Foot(); foot.Size().y > 0 && tone.foot.a > 0) {
        // It reaches half over the edge, so that nothing shines through between them.
        const Vector2 rim{line / 2, line / 2};
        const Painter::Ground whole = ground;
        painter.Limit(Painter::PlateCorners({area.low + rim, area.high - rim}, cut - line * 0.293f));
        painter.Rectangle(foot, tone.foot);
        ground = whole;
    }
    if (lamp) {
        const Vector2 middle = area.high - Vector2{cut / 2, cut / 2}, along{cut * 0.3f, -cut * 0.3f},
                      inward{-5, -5};
        const Vector2 corners[] = {middle - along + inward, middle + along + inward, middle + along,
                                   middle - along};
        painter.Shape(corners, painter.theme.ColourOf("own"));
    }
    if (masks)
        painter.Limit(Painter::PlateCorners(face, innerCut));
}
