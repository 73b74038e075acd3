#pragma once

#include <vector>

#include "engine/objects/Create.h"

/// The rows of a list that is as long as what it lists: copies of a hidden one, beside it.
template <class Row>
class RowCopies {
public:
    void Clear() {
        for (const Ref<Row>& row : std::exchange(rows, {}))
            row->object.Destroy();
    }
    Row& Add(const Ref<Row>& pattern) {
        const Ref<Row> row = rows.emplace_back(Create(pattern, {.parent = pattern->object.Parent()}));
        row->object.SetActive(true);
        return *row;
    }

private:
    std::vector<Ref<Row>> rows;
};
