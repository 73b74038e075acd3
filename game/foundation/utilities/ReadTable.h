#pragma once

#include <string>
#include <string_view>

#include "engine/data/Records.h"
#include "engine/log/Log.h"

/// A table of the game from its JSON text. Fields of a wrong type are logged under the table's name and keep
/// their defaults; a malformed text throws.
template <class Table>
Table ReadTable(std::string_view json, const std::string& name) {
    Table table;
    for (const std::string& problem : FromJson(table, json, name))
        LogError(problem);
    return table;
}
