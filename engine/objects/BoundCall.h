#pragma once

#include <span>
#include <vector>

#include "engine/classes/ClassTable.h"
#include "engine/classes/Json.h"
#include "engine/classes/Reader.h"

/// A call that content wires up: a method of an object or component, and a constant to call it with if one is
/// given. In JSON: { "object": "../Gate", "method": "Open", "value": 2 }, with "../Gate:Door#2" where another
/// component than the first that has the method is meant.
class BoundCall {
public:
    /// Reports what is wrong and returns false then. `passed` shows the kinds of values that come with every
    /// call; without a constant, a method that takes them gets them.
    bool Read(const Json& json, Reader& reader, std::span<const Value> passed);

    void Call(std::span<const Value> passed) const;
    const Ref<Referable>& Target() const { return target; }
    /// While a tree is copied: from now on the call goes to the copy of its target, if there is one.
    void FollowCopy();

private:
    Ref<Referable> target;
    const Method* method = nullptr;
    ValueList constant;
    bool takesPassed = false;
};

/// A list of them, without those that are wrong.
std::vector<BoundCall> ReadBoundCalls(const Json& json, Reader& reader, std::span<const Value> passed);

/// A value as content spells it: true, 3, 0.5, "text", a list, or { "object": "../Gate" }.
Value ValueFrom(const Json& json, Reader& reader);
