#pragma once

#include <map>
#include <string>

#include "engine/classes/Value.h"

/// How many bytes a table of properties takes in a message, kept beside it: to pack it anew would make the
/// smallest write cost as much as the largest table.
class TableSize {
public:
    /// What it would be after `ApplyChanges`.
    std::size_t After(const ValueTable& changes) const;
    void Apply(const ValueTable& changes);
    /// Leaves out what has these names.
    void Forget(const ValueTable& names);
    std::size_t Total() const { return total; }
    /// 0 for one that is not there.
    std::size_t Of(const std::string& name) const;

private:
    std::map<std::string, std::size_t> entries;
    std::size_t total = 0;
};
