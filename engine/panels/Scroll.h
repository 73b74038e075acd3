#pragma once

#include "engine/panels/Graphic.h"

/// Shows a part of its first child, which may be higher than this: then it is narrower, beside a bar.
/// Pointers move it by dragging or by their wheel.
class Scroll : public Graphic {
public:
    static void Describe(ClassOf<Scroll>& it);

    /// 0 is the top, 1 the end.
    void SetPosition(float share);
    float Position() const;
    /// In units, toward the end.
    void Move(float way);
    /// How far the content can move.
    float Room() const;
    /// The layout calls this once the content has its size.
    void MakeRoomForBar() const;

    void Prepare(Painter& painter, const Box& box) override;
    void Draw(Painter& painter, const Box& box) override;

private:
    Ref<Box> Content() const;
};
