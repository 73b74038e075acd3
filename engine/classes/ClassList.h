#pragma once

#include <map>
#include <string>
#include <string_view>

#include "engine/classes/ClassOf.h"

/// The components that content can name. Each subsystem adds its own, in its Classes.cpp.
class ClassList {
public:
    template <class T>
    void Add() {
        const ClassTable& table = TableOf<T>();
        classes.emplace(table.Name(), &table);
    }
    /// Null when there is none of this name.
    const ClassTable* Find(std::string_view name) const {
        const auto found = classes.find(name);
        return found == classes.end() ? nullptr : found->second;
    }

private:
    std::map<std::string, const ClassTable*, std::less<>> classes;
};
