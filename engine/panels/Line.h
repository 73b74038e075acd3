#pragma once

#include "engine/panels/Arrangement.h"

/// Children one after the other, as wide as they want to be. What is left goes to those that grow; without
/// any, `pack` says where all stand: Fill spreads them out.
class Row : public Arrangement {
public:
    static void Describe(ClassOf<Row>& it);

    Vector2 Wanted(std::span<Box* const> boxes, float width) const override;
    void Place(std::span<Box* const> boxes, const Area& room) const override;

    Horizontal pack = Horizontal::Left;

private:
    std::vector<float> Widths(std::span<Box* const> boxes, float width) const;
};

/// Children one below the other.
class Column : public Arrangement {
public:
    static void Describe(ClassOf<Column>& it);

    Vector2 Wanted(std::span<Box* const> boxes, float width) const override;
    void Place(std::span<Box* const> boxes, const Area& room) const override;

    Vertical pack = Vertical::Top;
};

/// Children in rows of equal cells.
class Grid : public Arrangement {
public:
    static void Describe(ClassOf<Grid>& it);

    Vector2 Wanted(std::span<Box* const> boxes, float width) const override;
    void Place(std::span<Box* const> boxes, const Area& room) const override;

    int columns = 2;
    float rowHeight = 0;  // 0 shares the whole height

private:
    /// Calls with each child, its row, first column and columns; returns the number of rows.
    template <class Visit>
    int ForCells(std::span<Box* const> boxes, Visit visit) const;
};
